import { answer, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { permissions } from 'phone/permissions/phonePermissions';

interface Notification {
  id: number;
  title: string;
  text?: string;
  /** False once the app or the user has cleared it, or another took its id. */
  isShown: boolean;
}

/** What the app asks for: the shown fields and the options of its platform. */
type Notice = Omit<Notification, 'isShown'> & Record<string, unknown>;

const PATH = 'cordova.plugins.notification.local';

/** The phone's notification area. Gives the list of all notices that were ever there. */
export function notifications() {
  const all: Notification[] = [];
  const defaults: Record<string, unknown> = {};

  function clear(id?: number): void {
    for (const notification of all) {
      if (id === undefined || notification.id === id) notification.isShown = false;
    }
  }

  function post(notification: Notice): boolean {
    if (!permissions.isGranted('notifications')) return false;
    clear(notification.id);
    all.push({ ...defaults, ...notification, isShown: true });
    return true;
  }

  // None of these tells of a failure.
  place(PATH, {
    setDefaults: (options: object) => void Object.assign(defaults, options),
    schedule: (options: Notice, ok: Callback<boolean>) => answer(`${PATH}.schedule`, ok, null, () => post(options)),
    clearAll: (ok: Callback<void>) => answer(`${PATH}.clearAll`, ok, null, () => clear()),
    cancelAll: (ok: Callback<void>) => answer(`${PATH}.cancelAll`, ok, null, () => clear()),
  });
  return { all, clear, post };
}
