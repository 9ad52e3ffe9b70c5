/*
 * Keeps two flags that hooks switch on and off, and tells from them whether a request is of a kind
 * that is suspended right now. Both start as false, and suspensions are not counted: one resume
 * ends however many came before it.
 */
import { Injectable, inject } from '@angular/core';
import type { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';

/** While an alarm is up, the signs of life that would end it on the server are held back. */
@Injectable({ providedIn: 'root' })
export class SuspendedNotifications {
  private notifications = false;
  private pings = false;

  constructor() {
    const hooks = inject(HookService);
    const log = inject(Log);
    hooks.register(hooks.HOOK.SUSPEND_NOTIFICATIONS, () => {
      this.notifications = true;
      log.info('Notifications suspended');
    });
    hooks.register(hooks.HOOK.RESUME_NOTIFICATIONS, () => {
      this.notifications = false;
      log.debug('Notifications resumed');
    });
    hooks.register(hooks.HOOK.SUSPEND_PING_NOTIFICATIONS, () => {
      this.pings = true;
      log.info('Notification Pings suspended');
    });
    hooks.register(hooks.HOOK.RESUME_PING_NOTIFICATIONS, () => {
      this.pings = false;
      log.debug('Notification Pings resumed');
    });
  }

  /**
   * A request marked as both kinds is included as soon as one of them is suspended; one without
   * either mark never is.
   */
  includes({ isNotification, isNotificationPing }: HTTPReqOptions): boolean {
    return (!!isNotification && this.notifications) || (!!isNotificationPing && this.pings);
  }
}
