import { Injectable, inject } from '@angular/core';
import { TimeTrackDAO } from 'core/module/timetrack/TimeTrackDAO';
import type { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { ZoneTimeTrackBroker } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackBroker';
import type { Zone } from 'core/module/zone/Zone';
import { service } from 'core/utils/service';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';

/** The time that a user works on the current site. */
@Injectable({ providedIn: 'root' })
export class ZoneTimeTrackDAO extends TimeTrackDAO {
  private readonly broker = inject(ZoneTimeTrackBroker);

  /** What the server knows of it. */
  async get({ id }: { id?: number }, canceller?: PromiseLike<unknown>): Promise<WorkTimeTrack | null> {
    return this.mapSingle(await this.broker.get(id, canceller));
  }

  stop(): Promise<RequestTicket> {
    const zones = service(CURRENT_ZONE);
    const zone = zones.getCurrent() as Zone;
    zone.timeTrack = null;
    void zones.update('timeTrack');
    return this.broker.stop(zone.id);
  }
}
