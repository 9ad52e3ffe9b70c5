import { Injectable } from '@angular/core';
import { Broker } from 'core/utils/http/Broker';
import { Priority } from 'core/utils/Priority';

const ROUTE = 'alarms';
/** An alarm does not wait for a connection that has died. */
const PATIENCE_MS = 30_000;
const shared = { priority: Priority.VERY_HIGH, description: { type: 'ALARM' }, timeoutTime: PATIENCE_MS };

@Injectable({ providedIn: 'root' })
export class AlarmBroker extends Broker {
  /** A real alarm waits in the queue for the first chance to get out; a test has to show that the way is free now. */
  async reportAlarm(isTest: boolean, isAutomated = false): Promise<unknown> {
    const call = { ...shared, data: { isTest }, isAutomated };
    if (isTest) return void (await this.httpPost(ROUTE, call));
    const ticket = await this.httpPost(ROUTE, { ...call, offline: true, matter: null, isInsistent: true });
    return ticket.onSync;
  }
}
