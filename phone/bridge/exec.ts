/*
 * Keeps each piece of work under a key of service and action joined by a dot, and runs it when
 * exec is called with the same two names.
 */
import { answer, type Callback } from 'phone/bridge/calls';

type Action = (args: unknown[]) => unknown;
const actions = new Map<string, Action>();

/** A service that the app reaches only through the bridge's own call. */
export function provide(service: string, action: string, work: Action): void {
  actions.set(`${service}.${action}`, work);
}

export function exec(ok: Callback, err: Callback, service: string, action: string, args: unknown[] = []): void {
  const name = `${service}.${action}`;
  answer(`cordova.exec.${name}`, ok, err, () => {
    const work = actions.get(name);
    // Thrown inside the work, so answer handles an unknown name like any other failure.
    if (!work) throw new Error('Class not found');
    return work(args);
  });
}
