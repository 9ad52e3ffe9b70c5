import { later } from 'phone/bridge/browser';
import { awake } from 'phone/bridge/page';

/** Facilities take their callbacks as they come: the app may leave any of them out. */
export type Callback<T = unknown> = ((value: T) => void) | null | undefined;

interface Fault {
  kind: 'failure' | 'silence';
  error?: unknown;
  times: number;
}

const faults = new Map<string, Fault>();

/** The next calls fail with the error. A call is named as the app finds it: `nativeTimer.start`. */
export function fail(call: string, error: unknown = { message: 'Failed on command' }, times = 1): void {
  faults.set(call, { kind: 'failure', error, times });
}

/** The next calls are neither carried out nor answered. */
export function ignore(call: string, times = 1): void {
  faults.set(call, { kind: 'silence', times });
}

/** Takes `fail` and `ignore` back, for one call or for all. */
export function mend(call?: string): void {
  if (call === undefined) faults.clear();
  else faults.delete(call);
}

function takeFault(call: string): Fault | undefined {
  const fault = faults.get(call);
  if (fault && --fault.times <= 0) faults.delete(call);
  return fault;
}

/**
 * Carries out what the app asked for and answers through one of its callbacks: always later, never inside the call,
 * and outside the app's zone.
 */
export function answer<T>(call: string, ok: Callback<T>, err: Callback, work: () => T | Promise<T>): void {
  later(() => void carryOut(call, ok, err, work));
}

async function carryOut<T>(call: string, ok: Callback<T>, err: Callback, work: () => T | Promise<T>): Promise<void> {
  const fault = takeFault(call);
  if (fault?.kind === 'silence') return;
  let result: T;
  try {
    if (fault) throw fault.error;
    result = await work();
  } catch (error) {
    awake.pass(() => err?.(error));
    return;
  }
  awake.pass(() => ok?.(result));
}

/** Tells the app of something that happened on the phone. */
export function tell<T>(callback: Callback<T>, value: T): void {
  if (callback) later(() => awake.pass(() => callback(value)));
}
