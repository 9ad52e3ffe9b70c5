import { Injectable, inject } from '@angular/core';
import type { KeyNode, KeyRecord } from 'core/module/scannable/key/KeyRecord';
import { KeySessionStorage } from 'core/module/scannable/key/KeySessionStorage';
import type { Zone } from 'core/module/zone/Zone';
import * as _ from 'core/utils/_';
import { DAO } from 'core/utils/http/DAO';

@Injectable({ providedIn: 'root' })
export class KeyDAO extends DAO {
  private readonly session = inject(KeySessionStorage);

  /** Keeps the keys of a site that was just loaded, so that their tags are known without a connection. */
  mapKeysOfZone({ id, name, keys, caseLocationTrack }: Zone): void {
    if (!keys) return;
    for (const key of keys) {
      _.rename(key, 'deliverable_to_everyone', 'transferable');
      if (caseLocationTrack.key) trackLocation(key);
    }
    void this.session.setZoneKeys(id!, { keys, client: { id: id!, type: 'building', name, children: keys } });
  }

  /** Among the keys that this phone knows, first those of the branch. */
  findKeyByTagId(tagId: string): KeyRecord | undefined {
    const ofZones = Object.values(this.session.getZoneKeys() ?? {}).flatMap((tree) => tree?.keys ?? []);
    const ofBranch = this.session.getKeys()?.client;
    return find([...(ofBranch ? [ofBranch] : []), ...ofZones], tagId);
  }
}

function find(nodes: readonly (KeyNode | KeyRecord)[], tagId: string): KeyRecord | undefined {
  for (const node of nodes) {
    if ('identifier' in node && node.identifier === tagId) return node;
    const below = find(node.children ?? [], tagId);
    if (below) return below;
  }
  return undefined;
}

function trackLocation(key: KeyRecord): void {
  for (const one of [key, ...(key.children ?? [])]) one.trackLocation = true;
}
