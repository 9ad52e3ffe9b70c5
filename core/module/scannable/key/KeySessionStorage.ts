import { Injectable } from '@angular/core';
import type { KeyTree } from 'core/module/scannable/key/KeyRecord';
import { service } from 'core/utils/service';
import { SessionManager } from 'core/utils/storage/session/SessionManager';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';

const GROUP = 'group';

/** The keys of the user's branch, and those of each site that he has opened. */
@Injectable({ providedIn: 'root' })
export class KeySessionStorage extends SessionManager {
  constructor() {
    super('key');
  }

  setKeys(tree: KeyTree): Promise<void> {
    return this.set(tree, GROUP);
  }

  getKeys(): KeyTree | undefined {
    return this.get(GROUP);
  }

  setZoneKeys(zoneId: number, tree: KeyTree): Promise<void> {
    return this.set(tree, `zone.${zoneId}`);
  }

  /** Of one site, or of all by id. */
  getZoneKeys(zoneId: number): KeyTree | undefined;
  getZoneKeys(): Record<string, KeyTree | undefined> | undefined;
  getZoneKeys(zoneId?: number): unknown {
    return this.get(zoneId === undefined ? 'zone' : `zone.${zoneId}`);
  }

  /** Persists what was changed in place: the keys of the current site, else those of the branch. */
  async updateKeys(): Promise<void> {
    const zoneId = service(CURRENT_ZONE).getCurrent()?.id;
    const ofZone = zoneId === undefined ? undefined : this.getZoneKeys(zoneId);
    if (ofZone) return this.setZoneKeys(zoneId!, ofZone);
    const ofGroup = this.getKeys();
    if (ofGroup) return this.setKeys(ofGroup);
  }
}
