import { Injectable, inject } from '@angular/core';
import { NotificationBroker } from 'core/module/notifications/NotificationBroker';
import { UserDAO } from 'core/module/user/UserDAO';
import { DAO } from 'core/utils/http/DAO';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { isLanguage, twoLetterCode } from 'core/utils/language/languages';
import { Log } from 'core/utils/log/Log';
import { NotificationService } from 'core/utils/notifications/NotificationService';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { Time } from 'core/utils/time/Time';
import type { EventType, ServerEvent } from 'core/utils/tokens/SERVER_EVENTS';

const DIRECT_TRIES_MS = [5000, 10_000, 10_000];
const PAUSE_MS = 2000;

/** What the phone tells the server by itself: that its user is at work and where, and how to reach him. */
@Injectable({ providedIn: 'root' })
export class NotificationDAO extends DAO {
  private readonly broker = inject(NotificationBroker);
  private readonly log = inject(Log);
  private readonly notifications = inject(NotificationService);
  private readonly time = inject(Time);
  private readonly users = inject(UserDAO);

  /** One request at a time; `cancel('poll')` ends it. */
  poll(types: EventType[]): Promise<ServerEvent[]> {
    return this.makeCancellable(this.broker, 'poll', null, types);
  }

  ping(canceller?: PromiseLike<unknown>): Promise<HTTPResponse<unknown>> {
    return this.broker.ping(canceller);
  }

  /**
   * The sign of life that restarts the server's time alarm, given just now unless a moment is named, in ms since 1970.
   * With `aggressive` it also goes past the queue.
   */
  broadcastActivity(aggressive?: boolean, givenAt?: number): Promise<RequestTicket> {
    if (aggressive) void this.sendActivity();
    return this.broker.queueActivity(givenAt);
  }

  broadcastZoneEnter({ id }: { id?: number }): Promise<RequestTicket> {
    return this.broker.notifyOnZoneActivity(id, true);
  }

  broadcastZoneExit({ id }: { id?: number }): Promise<RequestTicket> {
    return this.broker.notifyOnZoneActivity(id, false);
  }

  /** Only shifts and absences come as push messages. */
  async setRemoteNotificationToken(language?: string): Promise<void> {
    if (!this.users.getCurrent()?.modules.roster) return;
    const code = isLanguage(language) ? twoLetterCode(language).toUpperCase() : undefined;
    try {
      await this.broker.setRemoteNotificationToken(await this.notifications.getToken(), code);
    } catch (error) {
      this.log.warn('Failed to set notification token', error);
    }
  }

  /** Several reports do no harm, as long as one gets through. */
  private async sendActivity(): Promise<void> {
    for (const [index, timeoutMs] of DIRECT_TRIES_MS.entries()) {
      if (index) await this.time.delay(PAUSE_MS);
      this.log.file.info('Sending notification');
      try {
        await this.broker.sendActivity(timeoutMs);
        this.log.file.info('Notification received');
        return;
      } catch (error) {
        this.log.warn('Notification failed', error);
      }
    }
  }
}
