/*
 * Passes messages from a server to the app's listener, in the order they came. A new message, a
 * new listener and a change of the connection all lead to `deliver`, which leaves the messages in
 * their memory record until there is both a listener and a connection. The token and the channels
 * are not in that record.
 */
import { answer, tell, type Callback } from 'phone/bridge/calls';
import { memory } from 'phone/bridge/phoneMemory';
import { place } from 'phone/bridge/place';
import { permissions } from 'phone/permissions/phonePermissions';

type PushMessage = Record<string, unknown>;

interface Connection {
  readonly isOnline: boolean;
  onChange(listener: () => void): void;
}

const PATH = 'FirebasexMessaging';

/** Push messages from a server. */
export function push(clearNotifications: () => void, connection: Connection) {
  const state = { token: 'simulated-push-token', channels: {} as Record<string, string> };
  const waiting = memory.record('push', { messages: [] as PushMessage[] });
  let listener: Callback<PushMessage>;

  /** Messages wait for a connection, and for an app that listens. */
  function deliver(): void {
    if (!listener || !connection.isOnline) return;
    const { messages } = waiting;
    // Emptied before the first is told, so that a `deliver` set off by the listener finds only
    // what has come since and tells nothing twice.
    waiting.messages = [];
    for (const message of messages) tell(listener, message);
  }
  connection.onChange(deliver);

  place(PATH, {
    getToken: (ok: Callback<string>, err: Callback) => answer(`${PATH}.getToken`, ok, err, () => state.token),
    onMessageReceived: (callback: typeof listener) => {
      // A later callback replaces the earlier one. Messages that came before the app listened are
      // handed over at once.
      listener = callback;
      deliver();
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
  // Extends `state` itself and not a copy, so a token set by the caller is what `getToken` answers
  // next.
  return Object.assign(state, {
    /** A server has sent a message. */
    receive(message: PushMessage): void {
      waiting.messages = [...waiting.messages, message];
      deliver();
    },
  });
}
