import { Injectable, inject } from '@angular/core';
import type { Place } from 'core/module/scannable/checkpoint/CheckPoint';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BeaconBroker } from 'core/module/scannable/checkpoint/beacon/BeaconBroker';
import { BeaconSessionStorage } from 'core/module/scannable/checkpoint/beacon/BeaconSessionStorage';
import { mapScannable } from 'core/module/scannable/mapScannable';
import type { ScannableRecord } from 'core/module/scannable/ScannableRecord';
import { ScannableType } from 'core/module/scannable/ScannableType';
import { DAO } from 'core/utils/http/DAO';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

/** The beacons that a user may hear on his way. */
@Injectable({ providedIn: 'root' })
export class BeaconDAO extends DAO {
  private readonly broker = inject(BeaconBroker);
  private readonly session = inject(BeaconSessionStorage);

  /** A record of the list of beacons, which only tells whether there are jobs. */
  map(record: ScannableRecord): Beacon {
    const jobs = record.hasJobs ? true : record.jobs;
    return mapScannable({ ...record, type: ScannableType.BEACON, jobs }) as Beacon;
  }

  /** What the last `fetch` has brought. */
  list(): Beacon[] {
    return this.session.get() ?? [];
  }

  async fetch(canceller?: PromiseLike<unknown>): Promise<Beacon[]> {
    const load = () => this.broker.listForUser(canceller);
    await this.loadLatest('beacons', load, (records) => {
      if (Array.isArray(records)) void this.session.set(records.map((record) => this.map(record)));
    });
    return this.list();
  }

  /** Resolves with the server's answer, also with a refusal. */
  async saveBeacon({ id }: Place, { name, description, mac }: Beacon): Promise<unknown> {
    return (await this.broker.saveBeacon({ zoneId: id, name, description, mac })).onSync;
  }

  /** Resolves when the request is safe in the queue. */
  editSignalThreshold({ id, rssiThreshold = null }: Beacon): Promise<RequestTicket> {
    return this.broker.editSignalThreshold(id, rssiThreshold);
  }

  removeSignalThreshold({ id }: Beacon): Promise<RequestTicket> {
    return this.broker.editSignalThreshold(id, null);
  }
}
