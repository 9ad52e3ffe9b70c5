import { setTimer } from 'phone/bridge/browser';
import { answer, type Callback } from 'phone/bridge/calls';
import { memory } from 'phone/bridge/phoneMemory';
import { place } from 'phone/bridge/place';
import { permissions } from 'phone/permissions/phonePermissions';
import { drawNotices } from 'phone/screen/drawNotices';
import { returnToApp } from 'phone/screen/front';
import type { Start } from 'phone/screen/homeScreen';

export interface Notification {
  id: number;
  title: string;
  text?: string;
  /** False once the app or the user has cleared it, its time is over, or another took its id. */
  isShown: boolean;
  /** In ms since 1970. */
  until?: number;
}

/** What the app asks for: the shown fields and the options of its platform. */
type Notice = Pick<Notification, 'id' | 'title' | 'text'> & { androidTimeoutAfter?: number };

const PATH = 'cordova.plugins.notification.local';

/** The phone's notification area. Notices stay there when the app has ended. */
export function notifications({ notice: tapped }: Start) {
  const area = memory.record('notifications', { shown: [] as Notification[] });
  /** All that were ever there. */
  const all: Notification[] = [];
  const defaults: Record<string, unknown> = {};
  const shown = () => all.filter(({ isShown }) => isShown);
  const tap = (notification: Notification) => {
    clear(notification.id);
    returnToApp();
  };
  const draw = drawNotices(shown, tap);

  function clear(id?: number): void {
    for (const notification of all) {
      if (id === undefined || notification.id === id) notification.isShown = false;
    }
    keep();
  }
  function keep(): void {
    area.shown = shown();
    draw();
  }

  function add(notification: Notification): void {
    all.push(notification);
    keep();
    if (notification.until === undefined) return;
    const end = () => {
      notification.isShown = false;
      keep();
    };
    setTimer(end, Math.max(0, notification.until - Date.now()));
  }

  function post({ id = 0, androidTimeoutAfter: ms, ...notice }: Notice): boolean {
    if (!permissions.isGranted('notifications')) return false;
    clear(id);
    add({ ...defaults, ...notice, id, isShown: true, ...(ms && { until: Date.now() + ms }) });
    return true;
  }

  // None of these tells of a failure.
  place(PATH, {
    setDefaults: (options: object) => void Object.assign(defaults, options),
    schedule: (notice: Notice, ok: Callback<boolean>, _scope?: unknown, options: { skipPermission?: boolean } = {}) =>
      answer(`${PATH}.schedule`, ok, null, async () => {
        if (!options.skipPermission) await permissions.request('notifications');
        return post(notice);
      }),
    clearAll: (ok: Callback<void>) => answer(`${PATH}.clearAll`, ok, null, () => clear()),
    cancelAll: (ok: Callback<void>) => answer(`${PATH}.cancelAll`, ok, null, () => clear()),
  });
  memory.onLoad(() => {
    for (const notification of area.shown) if (!all.includes(notification)) add(notification);
    if (tapped) clear(Number(tapped));
  });
  return {
    all,
    clear,
    /** The user taps on the last one, or on the last with this title: it goes, and the app comes to the front. */
    tap(title?: string): void {
      const notification = shown()
        .filter((one) => title === undefined || one.title === title)
        .at(-1);
      if (!notification) throw new Error('There is no such notification');
      tap(notification);
    },
  };
}
