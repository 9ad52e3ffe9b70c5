/*
 * Checks delays, waits and locks under fake timers, so that seconds pass at once and limits can be
 * met to the millisecond. The fake clock has to cover performance.now as well as timers and the
 * date, because wait measures its limit with it. The injected screen is called LOGIN, which is the
 * name a lock without a marker falls back on.
 */
import { TestBed } from '@angular/core/testing';
import { SCREENS } from 'core/utils/tokens/SCREENS';
import { Time } from 'core/utils/time/Time';

describe('Time', () => {
  let time: Time;

  beforeEach(() => {
    vi.useFakeTimers();
    TestBed.configureTestingModule({ providers: [{ provide: SCREENS, useValue: { current: { name: 'LOGIN' } } }] });
    time = TestBed.inject(Time);
  });
  afterEach(() => vi.useRealTimers());

  // Makes the state of a promise readable at any moment; awaiting one that is still pending would
  // hang the test. It also handles the rejection, so that none is reported as unhandled.
  const settle = (promise: Promise<unknown>) => {
    const outcome = { is: 'pending' };
    promise.then(
      () => (outcome.is = 'done'),
      (reason: unknown) => (outcome.is = String(reason)),
    );
    return outcome;
  };

  it('ends a wait at once when the condition holds', async () => {
    const outcome = settle(time.wait(() => true));
    await vi.advanceTimersByTimeAsync(1);
    expect(outcome.is).toBe('done');
  });

  it('gives up a wait at its limit, also when the condition answers too late', async () => {
    const condition = vi.fn(() => false);
    const never = settle(time.wait(condition, 1000));
    // The answer would be true, but it comes at 1500 ms, after the limit of 1000.
    const late = settle(time.wait(() => time.delayResolve(1500)(true), 1000));
    const silent = settle(time.wait(() => new Promise(() => undefined), 1000));
    await vi.advanceTimersByTimeAsync(2000);
    expect([never.is, late.is, silent.is]).toEqual(['Timeout', 'Timeout', 'Timeout']);
    // A round takes the interval of 100 ms and a short delay, which makes about ten checks in 1000
    // ms; nine leaves some room.
    expect(condition.mock.calls.length).toBeGreaterThanOrEqual(9);
  });

  it('ends a wait with the failure of its condition', async () => {
    const outcome = settle(time.wait(() => Promise.reject('broken')));
    await vi.advanceTimersByTimeAsync(1);
    expect(outcome.is).toBe('broken');
  });

  it('waits until a nested value is there, zero included', async () => {
    const record: { nested: { count?: number } } = { nested: {} };
    const outcome = settle(time.waitToLoad(record, 'nested.count'));
    await vi.advanceTimersByTimeAsync(500);
    expect(outcome.is).toBe('pending');
    record.nested.count = 0;
    // One interval and a little more, enough for the next check to see the 0.
    await vi.advanceTimersByTimeAsync(150);
    expect(outcome.is).toBe('done');
  });

  it('runs only the last of several calls', () => {
    const calls: number[] = [];
    for (const call of [1, 2, 3]) {
      time.waitForLast('save', () => calls.push(call), 1000);
      vi.advanceTimersByTime(300);
    }
    // Nothing is left of this marker without its non-ASCII characters, so the call is dropped and
    // 4 never appears.
    time.waitForLast('日本', () => calls.push(4));
    // The third call came at 600 ms and is due at 1600. The loop ended at 900, so this stops at
    // 1599, one short.
    vi.advanceTimersByTime(699);
    expect(calls).toEqual([]);
    vi.advanceTimersByTime(5000);
    expect(calls).toEqual([3]);
  });

  it('lets one call pass in each period', () => {
    // The calls come at 0, 300, 500, 501 and 700 ms. At 500 the period is not yet exceeded, at 501
    // it is; refused calls do not prolong it, and 700 is measured from 501.
    const answers = [0, 300, 200, 1, 199].map((pause) => {
      vi.advanceTimersByTime(pause);
      return time.tempLock('start', 500);
    });
    expect(answers).toEqual([false, true, true, false, true]);
    time.resetLock('start');
    expect(time.tempLock('start', 500)).toBe(false);
  });

  it('does not lock for hours when the clock was set back', () => {
    time.tempLock('start');
    vi.setSystemTime(Date.now() - 3_600_000);
    expect(time.tempLock('start')).toBe(false);
  });

  it('locks by the screen when no marker is given, and never by an empty one', () => {
    // The third call names the screen itself and so meets the lock that the first one set.
    expect([time.tempLock(), time.tempLock(), time.tempLock('LOGIN')]).toEqual([false, true, true]);
    // Both markers shrink to an empty name, which is never locked; otherwise all such markers
    // would share one lock.
    expect([time.tempLock('日本'), time.tempLock('日本')]).toEqual([false, false]);
  });

  it('guards a screen against double taps', () => {
    const screen = {};
    expect([time.lockControls(screen), time.lockControls(screen)]).toEqual([false, true]);
    vi.advanceTimersByTime(300);
    expect(time.lockControls(screen)).toBe(false);
  });
});
