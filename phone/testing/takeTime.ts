import type { Gate } from 'phone/bridge/Gate';
import type { TestClock } from 'phone/testing/TestClock';

type Work = (...args: unknown[]) => void;
interface Zones {
  current: { wrap(work: Work, source: string): Work };
}

/**
 * Puts the clock in the place of all that tells the time or waits for it; not for callers with a time of their own.
 * What rings goes through the gate.
 */
export function takeTime(clock: TestClock, hasOwnTime = () => false, gate?: Gate): void {
  takeDate(clock);
  takeTimers(clock, hasOwnTime, gate);
  const start = Math.round(clock.time - performance.now());
  performance.now = () => clock.time - start;
}

function takeDate(clock: TestClock): void {
  const now = () => clock.shown();
  const PhoneDate = new Proxy(Date, {
    construct: (date, args, maker) => Reflect.construct(date, args.length ? args : [now()], maker) as Date,
    apply: (date) => new date(now()).toString(),
    get: (date, name) => (name === 'now' ? now : (Reflect.get(date, name) as unknown)),
  });
  Date.prototype.constructor = PhoneDate;
  globalThis.Date = PhoneDate;
}

function takeTimers(clock: TestClock, hasOwnTime: () => boolean, gate?: Gate): void {
  const { setTimeout: start, clearTimeout: stop } = globalThis;
  // In a page the libraries wrap these functions later. In a test without one they have done so already.
  const zones = (globalThis as { Zone?: Zones }).Zone;
  const bind = (work: Work, args: unknown[]) => {
    const inZone = zones?.current.wrap(work, 'timer') ?? work;
    return () => inZone(...args);
  };
  const set = (work: () => void, ms?: number, options?: { repeats: boolean }) => {
    const timer = clock.setTimer(() => (gate ? gate.pass(work, timer) : work()), ms, options);
    return timer;
  };
  const clear = (timer: unknown) => {
    if (typeof timer !== 'number') return stop(timer as undefined);
    clock.clearTimer(timer);
    gate?.forget(timer);
  };
  Object.assign(globalThis, {
    setTimeout: (work: Work, ms?: number, ...args: unknown[]) =>
      hasOwnTime() ? start(work, ms, ...args) : set(bind(work, args), ms),
    setInterval: (work: Work, ms?: number, ...args: unknown[]) => set(bind(work, args), ms, { repeats: true }),
    clearTimeout: clear,
    clearInterval: clear,
  });
}
