import { Injectable } from '@angular/core';
import type { RunningTimeRecord } from 'core/module/timetrack/TimeTrackRecord';
import { Broker } from 'core/utils/http/Broker';

@Injectable({ providedIn: 'root' })
export class WorkTimeTrackBroker extends Broker {
  get(canceller?: PromiseLike<unknown>): Promise<RunningTimeRecord | null> {
    return this.httpGet('worktimetrack', { canceller, attempts: 3 });
  }
}
