/*
 * Login, zone and language hooks are tied here to two services: one polls the server for events,
 * the other reports zones and the push token. Both exported functions merely register handlers, so
 * nothing is asked or sent until a hook fires.
 */
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { NotificationDAO } from 'core/module/notifications/NotificationDAO';
import { UserDAO } from 'core/module/user/UserDAO';
import { HookService } from 'core/utils/HookService';
import { PollNotificationService } from 'core/utils/realTime/PollNotificationService';
import { service } from 'core/utils/service';
import type { EventType } from 'core/utils/tokens/SERVER_EVENTS';

/** Start-up step: after each login the phone asks for what concerns its user. */
export function startServerEvents(): void {
  const hooks = service(HookService);
  const poll = service(PollNotificationService);
  hooks.register(hooks.HOOK.LOGIN_COMPLETE, () => poll.start(wantedEvents()));
}

/**
 * Computed anew at each login, because both the user's rights and the device settings are read at
 * that moment. Without a current user at most 'alarm' remains, as it depends on the device alone.
 */
function wantedEvents(): EventType[] {
  const user = service(UserDAO).getCurrent();
  const types: EventType[] = [];
  if (user?.permissions?.memos) types.push('memo');
  if (service(DeviceDAO).getSettings()?.alarmprofile) types.push('alarm');
  if (user?.modules.cases) types.push('case');
  return types;
}

interface Site {
  id?: number;
}

/** Start-up step: the server knows where the user is at work, and how a push message reaches him. */
export function startNoticesToServer(): void {
  const hooks = service(HookService);
  const notifications = service(NotificationDAO);
  // A hook that fires without a site is ignored; a site without an id is still reported.
  hooks.register(hooks.HOOK.ZONE_ENTER, (site?: Site) => site && void notifications.broadcastZoneEnter(site));
  hooks.register(hooks.HOOK.ZONE_EXIT, (site?: Site) => site && void notifications.broadcastZoneExit(site));
  hooks.register(hooks.HOOK.LANGUAGE_CHANGED, (name: string) => notifications.setRemoteNotificationToken(name));
  hooks.register(hooks.HOOK.LOGIN_COMPLETE, () => notifications.setRemoteNotificationToken());
}
