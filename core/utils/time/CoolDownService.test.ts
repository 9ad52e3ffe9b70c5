/*
 * Checks the limits under fake timers, mostly with one of 50 calls in 5 seconds and a pause of 60.
 * The helper refused really makes its calls, and they count, so each expectation builds on those
 * before it.
 */
import { TestBed } from '@angular/core/testing';
import { CoolDownService } from 'core/utils/time/CoolDownService';

describe('A cool-down', () => {
  let coolDown: CoolDownService;

  beforeEach(() => {
    vi.useFakeTimers();
    coolDown = TestBed.inject(CoolDownService);
    coolDown.addCoolDownConfig('log', 60_000, 50, 5000);
    // Must have no effect: if it replaced the limit above, 50 calls in a row would not pass.
    coolDown.addCoolDownConfig('log', 1, 1, 1);
  });
  afterEach(() => vi.useRealTimers());

  const refused = (calls: number) =>
    Array.from({ length: calls }, () => coolDown.isCooling('log')).filter(Boolean).length;

  it('closes with one call too many, until the pause since the window began is over', () => {
    expect(refused(50)).toBe(0);
    vi.advanceTimersByTime(1000);
    expect(refused(1)).toBe(1);
    vi.advanceTimersByTime(59_000);
    // 60 000 ms are not more than the pause, so this call is still refused. At 61 000 the next one
    // opens a window and counts as its first.
    expect(refused(1)).toBe(1);
    vi.advanceTimersByTime(1000);
    expect(refused(50)).toBe(0);
    expect(refused(1)).toBe(1);
  });

  it('opens a new window for a call that comes later', () => {
    refused(50);
    vi.advanceTimersByTime(6000);
    // The first of these is call 51, not yet above 50 + 1, so the 6000 ms that have passed let it
    // open a new window.
    expect(refused(50)).toBe(0);
  });

  it('refuses work, or runs it after the pause', async () => {
    coolDown.addCoolDownConfig('poll', 20_000, 1, 1000, { singleChain: true });
    const work = vi.fn(() => 'done');
    expect(coolDown.executeIfPossible('poll', work)).toBe('done');
    const later = coolDown.executeIfPossible('poll', work);
    await vi.advanceTimersByTimeAsync(19_999);
    expect(work).toHaveBeenCalledTimes(1);
    await vi.advanceTimersByTimeAsync(1);
    await expect(later).resolves.toBe('done');

    // After 20 seconds the first of these calls opens a new window and the last one closes it.
    // This limit has no singleChain, so the work is rejected and not put off.
    refused(51);
    await expect(coolDown.executeIfPossible('log', work)).rejects.toThrow('Cooldown active');
    expect(work).toHaveBeenCalledTimes(2);
  });
});
