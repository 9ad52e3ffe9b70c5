import { Injectable } from '@angular/core';
import { Broker } from 'core/utils/http/Broker';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { resultOf } from 'core/utils/http/resultOf';
import { Priority } from 'core/utils/Priority';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import type { EventType, ServerEvent } from 'core/utils/tokens/SERVER_EVENTS';

const POLL_TIMEOUT_MS = 60_000;

/** The server's side of notifications: events for this phone, and the signs of life that it expects. */
@Injectable({ providedIn: 'root' })
export class NotificationBroker extends Broker {
  /** What has no name is left out: nobody who waits for "alarm:confirmed" may stumble over it. */
  async poll(types: EventType[], canceller?: PromiseLike<unknown>): Promise<ServerEvent[]> {
    const reply = await this.httpPut<(Partial<ServerEvent> | null)[] | null>(
      `notification/poll?type=[${types.join(',')}]`,
      {
        data: {},
        canceller,
        timeoutTime: POLL_TIMEOUT_MS,
        isPoll: true,
        isAutomated: true,
      },
    );
    return (resultOf(reply) ?? []).filter((one): one is ServerEvent => typeof one?.event === 'string');
  }

  /** Proves the connection, not that anybody is at work. */
  ping(canceller?: PromiseLike<unknown>): Promise<HTTPResponse<unknown>> {
    return this.httpPut('notifications/app', { isAutomated: true, isNotificationPing: true, canceller });
  }

  /** Through the queue: at most one waits there. */
  queueActivity(firstTryTimestamp?: number): Promise<RequestTicket> {
    return this.httpPut('notifications/app', { ...activity, offline: true, matter: null, firstTryTimestamp });
  }

  sendActivity(timeoutTime: number): Promise<HTTPResponse<unknown>> {
    return this.httpPut('notifications/app', { ...activity, timeoutTime });
  }

  notifyOnZoneActivity(zoneId: number | undefined, isEntering: boolean): Promise<RequestTicket> {
    return this.httpPut('notifications/app', {
      data: { type: isEntering ? 'USER::ZONE::ENTER' : 'USER::ZONE::LEAVE', zoneId },
      offline: true,
      matter: 'presence',
      description: null,
      isNotification: true,
    });
  }

  setRemoteNotificationToken(token: string, language?: string): Promise<RequestTicket> {
    return this.httpPost('user/messageToken', {
      data: { token, ...(language && { language }) },
      offline: true,
      matter: 'push token',
      description: null,
      isAutomated: true,
    });
  }
}

const activity = {
  data: { type: 'USER::ACTIVITY' },
  isSessionBound: true,
  isNotification: true,
  isInsistent: true, // the server counts on, whatever it has failed at
  priority: Priority.HIGH,
  uniqueMarker: 'ACTIVITY',
  description: { type: 'RESET_ALARM' },
};
