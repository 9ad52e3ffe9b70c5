import { answer, tell, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { permissions } from 'phone/permissions/phonePermissions';

type PushMessage = Record<string, unknown>;

const PATH = 'FirebasexMessaging';

/** Push messages from a server. */
export function push(clearNotifications: () => void) {
  const state = { token: 'simulated-push-token', channels: {} as Record<string, string> };
  const waiting: PushMessage[] = [];
  let listener: Callback<PushMessage>;

  place(PATH, {
    getToken: (ok: Callback<string>, err: Callback) => answer(`${PATH}.getToken`, ok, err, () => state.token),
    onMessageReceived: (callback: typeof listener) => {
      listener = callback;
      for (const message of waiting.splice(0)) tell(listener, message);
    },
    grantPermission: (ok: Callback<boolean>, err: Callback) =>
      answer(`${PATH}.grantPermission`, ok, err, async () => {
        await permissions.request('notifications');
        return permissions.isGranted('notifications');
      }),
    setDefaultChannel: ({ id, name }: { id: string; name: string }, ok: Callback<void>, err: Callback) =>
      answer(`${PATH}.setDefaultChannel`, ok, err, () => {
        state.channels[id] = name;
      }),
    deleteChannel: (id: string, ok: Callback<void>, err: Callback) =>
      answer(`${PATH}.deleteChannel`, ok, err, () => {
        delete state.channels[id];
      }),
    clearAllNotifications: (ok: Callback<void>, err: Callback) =>
      answer(`${PATH}.clearAllNotifications`, ok, err, clearNotifications),
  });
  return Object.assign(state, {
    /** A message arrives; before the app listens, the phone keeps it. */
    receive(message: PushMessage): void {
      if (listener) tell(listener, message);
      else waiting.push(message);
    },
  });
}
