/*
 * Sends the changes of the work time to the server and reads the running time and the latest ones.
 * The four changes differ only in route, type and response mapper and share send, which picks the
 * way they travel. The reads do not use the queue.
 */
import { Injectable } from '@angular/core';
import type { RunningTimeRecord, TimeTrackList } from 'core/module/timetrack/TimeTrackRecord';
import { Broker } from 'core/utils/http/Broker';
import { CaseIdResponseMapper } from 'core/utils/sync/CaseIdResponseMapper';
import type { Sent } from 'core/utils/sync/isSafe';
import type { ResponseMapper } from 'core/utils/sync/ResponseMapper';

type Canceller = PromiseLike<unknown>;

/** The matter of its queued steps. */
export const WORK_TIME = 'work time';

/** Each change goes out at once with a canceller, and into the queue without one. */
@Injectable({ providedIn: 'root' })
export class WorkTimeTrackBroker extends Broker {
  /**
   * The mapper is used only if the step is queued; sent at once, the answer goes to the caller
   * without it.
   */
  start(canceller?: Canceller): Promise<Sent> {
    return this.send('start', 'WORK_TIME_TRACK_START', canceller, new CaseIdResponseMapper());
  }

  stop(canceller?: Canceller): Promise<Sent> {
    return this.send('stop', 'WORK_TIME_TRACK_STOP', canceller, new CaseIdResponseMapper());
  }

  /**
   * For the server a pause is a break that starts, and resume is the stop of that break.
   */
  pause(canceller?: Canceller): Promise<Sent> {
    return this.send('break/start', 'WORK_TIME_TRACK_BREAK_START', canceller);
  }

  resume(canceller?: Canceller): Promise<Sent> {
    return this.send('break/stop', 'WORK_TIME_TRACK_BREAK_STOP', canceller);
  }

  get(canceller?: Canceller): Promise<RunningTimeRecord | null> {
    return this.httpGet('worktimetrack', { canceller, attempts: 3 });
  }

  list(canceller?: Canceller): Promise<TimeTrackList> {
    return this.httpGet('worktimetracks/result?results=25', { canceller });
  }

  /**
   * The DAO's test registers a hook under the name WORK_TIME_TRACK_STOP, so these type names can
   * not be changed here alone.
   */
  private send(action: string, type: string, canceller?: Canceller, responseMapper?: ResponseMapper): Promise<Sent> {
    const route = `worktimetrack/${action}`;
    // What counts is that a canceller is given, not whether it ever settles: one that stays
    // pending also takes this way.
    if (canceller) return this.httpPost(route, { data: {}, canceller });
    return this.httpPost(route, {
      data: {},
      offline: true,
      matter: WORK_TIME,
      attachLocation: false,
      description: { type },
      responseMapper,
    });
  }
}
