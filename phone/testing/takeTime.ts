import type { TestClock } from 'phone/testing/TestClock';

type Work = (...args: unknown[]) => void;
interface Zones {
  current: { wrap(work: Work, source: string): Work };
}

/** Puts the clock in the place of all that tells the time or waits for it; not for callers with a time of their own. */
export function takeTime(clock: TestClock, hasOwnTime = () => false): void {
  takeDate(clock);
  takeTimers(clock, hasOwnTime);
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

function takeTimers(clock: TestClock, hasOwnTime: () => boolean): void {
  const { setTimeout: start, clearTimeout: stop } = globalThis;
  // In a page the libraries wrap these functions later. In a test without one they have done so already.
  const zones = (globalThis as { Zone?: Zones }).Zone;
  const bind = (work: Work, args: unknown[]) => {
    const inZone = zones?.current.wrap(work, 'timer') ?? work;
    return () => inZone(...args);
  };
  const clear = (timer: unknown) => {
    if (typeof timer === 'number') clock.clearTimer(timer);
    else stop(timer as undefined);
  };
  Object.assign(globalThis, {
    setTimeout: (work: Work, ms?: number, ...args: unknown[]) =>
      hasOwnTime() ? start(work, ms, ...args) : clock.setTimer(bind(work, args), ms),
    setInterval: (work: Work, ms?: number, ...args: unknown[]) =>
      clock.setTimer(bind(work, args), ms, { repeats: true }),
    clearTimeout: clear,
    clearInterval: clear,
  });
}
