import { takeTimers } from 'phone/bridge/browser';
import { awake } from 'phone/bridge/page';
import { takeTime } from 'phone/testing/takeTime';
import { TestClock } from 'phone/testing/TestClock';
import { watchFetch } from 'phone/testing/UnderWay';

/**
 * The time of a test without a browser: of the app, of the phone's native timers, and of each server that is made with
 * `createServer({ clock })`. It goes by itself until the test says `await clock.pass('1 h')`; `clock.turn('-1 h')` sets
 * only the clock that the phone shows.
 */
export const clock = new TestClock();

takeTime(clock, isNetworkCode, awake);
takeTimers();
watchFetch(clock.underWay);

/** The machine's own network code, which runs beside the app, waits for real connections. */
function isNetworkCode(): boolean {
  const settings = Object.assign({ prepareStackTrace: undefined }, Error);
  try {
    Error.stackTraceLimit = 3;
    Error.prepareStackTrace = (_error, calls) => calls;
    const calls = new Error().stack as unknown as NodeJS.CallSite[];
    return !!calls[2]?.getFileName()?.startsWith('node:');
  } finally {
    Object.assign(Error, settings);
  }
}
