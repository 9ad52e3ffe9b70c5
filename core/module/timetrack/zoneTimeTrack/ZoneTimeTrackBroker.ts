import { Injectable } from '@angular/core';
import type { RunningTimeRecord } from 'core/module/timetrack/TimeTrackRecord';
import { Broker } from 'core/utils/http/Broker';
import { matter } from 'core/utils/sync/matter';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

@Injectable({ providedIn: 'root' })
export class ZoneTimeTrackBroker extends Broker {
  get(zoneId: number | undefined, canceller?: PromiseLike<unknown>): Promise<RunningTimeRecord | null> {
    return this.httpGet('zonetimetrack?zoneId={zoneId}', { ids: { zoneId }, canceller });
  }

  stop(zoneId: number | undefined): Promise<RequestTicket> {
    return this.httpPost('zonetimetrack/zone/{zoneId}/stop', {
      ids: { zoneId },
      offline: true,
      matter: matter('site time', zoneId),
      attachLocation: false,
      description: { type: 'ZONE_TIME_TRACK_STOP' },
    });
  }
}
