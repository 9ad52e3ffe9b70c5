/*
 * Sends the clock changes of a site to the server and reads its times back. The changes share one
 * private method that posts them as offline requests, so their callers get a ticket of the queue,
 * not a reply. The reads are plain GET requests that a caller can cancel.
 */
import { Injectable } from '@angular/core';
import type { RunningTimeRecord, TimeTrackList } from 'core/module/timetrack/TimeTrackRecord';
import { Broker } from 'core/utils/http/Broker';
import { matter } from 'core/utils/sync/matter';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

type Canceller = PromiseLike<unknown>;
type ZoneId = number | undefined;

@Injectable({ providedIn: 'root' })
export class ZoneTimeTrackBroker extends Broker {
  start(zoneId: ZoneId): Promise<RequestTicket> {
    return this.queue('zonetimetrack/zone/{zoneId}/start', zoneId, 'ZONE_TIME_TRACK_START');
  }

  stop(zoneId: ZoneId): Promise<RequestTicket> {
    return this.queue('zonetimetrack/zone/{zoneId}/stop', zoneId, 'ZONE_TIME_TRACK_STOP');
  }

  pause(zoneId: ZoneId): Promise<RequestTicket> {
    return this.queue('zonetimetrack/{zoneId}/break/start', zoneId, 'ZONE_TIME_TRACK_BREAK_START');
  }

  resume(zoneId: ZoneId): Promise<RequestTicket> {
    return this.queue('zonetimetrack/{zoneId}/break/stop', zoneId, 'ZONE_TIME_TRACK_BREAK_STOP');
  }

  get(zoneId: ZoneId, canceller?: Canceller): Promise<RunningTimeRecord | null> {
    return this.httpGet('zonetimetrack?zoneId={zoneId}', { ids: { zoneId }, canceller });
  }

  list(zoneId: ZoneId, canceller?: Canceller): Promise<TimeTrackList> {
    return this.httpGet('zonetimetracks/result?results=25&query=zone|=|{zoneId}', { ids: { zoneId }, canceller });
  }

  private queue(route: string, zoneId: ZoneId, type: string): Promise<RequestTicket> {
    // ZoneTimeTrackDAO builds the same matter, 'site time' with the zone id, to keep a change and
    // to put it back after a load. Both texts must stay equal, or a loaded record would no longer
    // be matched with the request that waits.
    return this.httpPost(route, {
      ids: { zoneId },
      offline: true,
      matter: matter('site time', zoneId),
      attachLocation: false,
      description: { type },
    });
  }
}
