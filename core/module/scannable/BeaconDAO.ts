/*
 * Loads the beacons of the user, turns the server's records into `Beacon` models and keeps them in
 * the session. `fetch` goes to the server and replaces what is stored; `list` answers from the
 * session alone, without waiting.
 */
import { Injectable, inject } from '@angular/core';
import { Beacon } from 'core/module/scannable/Beacon';
import { BeaconBroker, BeaconRecord } from 'core/module/scannable/BeaconBroker';
import { BeaconSessionStorage } from 'core/module/scannable/BeaconSessionStorage';
import { User } from 'core/module/user/User';
import { DAO } from 'core/utils/http/DAO';
import { Platform } from 'core/utils/platform/Platform';

@Injectable({ providedIn: 'root' })
export class BeaconDAO extends DAO {
  private readonly broker = inject(BeaconBroker);
  private readonly platform = inject(Platform);
  private readonly session = inject(BeaconSessionStorage);

  /** What the last `fetch` has brought. */
  list(): Beacon[] {
    return this.session.get() ?? [];
  }

  async fetch(canceller?: PromiseLike<unknown>): Promise<Beacon[]> {
    const records: unknown = await this.broker.listForUser(canceller);
    // An answer that is no list counts as no beacons, but leaves the session as it was, so `list`
    // still gives the earlier ones.
    if (!Array.isArray(records)) return [];
    const beacons = (records as BeaconRecord[]).map((record) => this.map(record));
    // Not awaited: the caller gets the beacons without waiting for the storage.
    void this.session.set(beacons);
    return beacons;
  }

  /**
   * Absent fields get a meaning here: without `macAddressKnown` a beacon counts as registered, and
   * without `actions` no clock is switched. With both a `mac` and a `serial`, Android takes the
   * first as classifier and other platforms the second; with neither, `identifier` steps in.
   */
  map(record: BeaconRecord): Beacon {
    const { id, name, description, identifier, info, actions, markedForReplacement: marked } = record;
    return new Beacon({
      id,
      name,
      description,
      // What an advertisement tells: an iPhone hides the address.
      classifier: info?.mac || info?.serial ? (this.platform.isAndroid ? info.mac : info.serial) : identifier,
      mac: info?.mac,
      serial: info?.serial,
      registered: record.macAddressKnown !== false,
      rssiThreshold: record.signalThreshold,
      parent: record.zone,
      jobs: record.hasJobs || undefined,
      trackLocation: record.caseWithGPS,
      workTimeTrack: { start: !!actions?.azStart, stop: !!actions?.azEnd },
      zoneTimeTrack: { start: !!actions?.ozStart, stop: !!actions?.ozEnd },
      functions: { logout: !!actions?.logout },
      markedForReplacement: marked && { ...marked, user: new User(marked.user) },
    });
  }
}
