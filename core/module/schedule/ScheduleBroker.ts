/*
 * Fetches the agenda and the reminders from the server as plain records. Turning them into tasks
 * is left to ScheduleDAO; only the agenda request takes a canceller.
 */
import { Injectable } from '@angular/core';
import type { ReminderRecord, ScheduleRecord } from 'core/module/schedule/ScheduleRecord';
import { Broker } from 'core/utils/http/Broker';

@Injectable({ providedIn: 'root' })
export class ScheduleBroker extends Broker {
  getSchedules(canceller?: PromiseLike<unknown>): Promise<ScheduleRecord> {
    return this.httpGet('app/schedule', { canceller });
  }

  getNotifications(): Promise<ReminderRecord> {
    return this.httpGet('app/schedule/notifications', { isAutomated: true });
  }
}
