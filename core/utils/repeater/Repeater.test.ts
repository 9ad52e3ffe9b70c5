/*
 * Runs a `Repeater` on a fake clock and checks when attempts start, how a run ends and what its
 * caller hears. Each attempt is a function whose promise succeeds, fails, hangs or obeys the
 * canceller. A failed attempt is followed by a pause of 1 s, one that hangs by up to 2 s to give
 * up.
 */
import { Repeater } from 'core/utils/repeater/Repeater';

describe('A repeater', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  it('tries about once a second until an attempt succeeds', async () => {
    const attempt = vi
      .fn(() => Promise.resolve(7))
      .mockRejectedValueOnce('offline')
      .mockRejectedValueOnce('offline');
    const repeater = new Repeater(attempt);
    const result = repeater.repeat();
    // Attempts start at 0 s and 1 s and fail at once, so 1.5 s lies in the pause before the third:
    // the run is active, but nothing is pending.
    await vi.advanceTimersByTimeAsync(1500);
    expect(repeater).toMatchObject({ active: true, attempts: 2, resolving: false });
    await vi.advanceTimersByTimeAsync(1000);
    await expect(result).resolves.toBe(7);
    expect(repeater).toMatchObject({ active: false, attempts: 3 });
  });

  it('tells an attempt that hangs to give up, and starts the next as soon as it has ended', async () => {
    const attempt = vi.fn((canceller: Promise<void>) => canceller.then(() => Promise.reject<number>('cancelled')));
    const repeater = new Repeater(attempt);
    void repeater.repeat({ timeout: 3000 });
    await vi.advanceTimersByTimeAsync(2999);
    expect(attempt).toHaveBeenCalledTimes(1);
    // At 3 s the canceller makes the attempt reject. An attempt ended by the timeout is followed
    // by the next without the 1 s pause.
    await vi.advanceTimersByTimeAsync(2);
    expect(attempt).toHaveBeenCalledTimes(2);
    repeater.cancel();
  });

  it('fails when an attempt never gives up, or is none', async () => {
    const hanging = new Repeater(() => new Promise<never>(() => undefined)).repeat({ timeout: 3000 });
    // The expectation is attached before the clock moves, or the rejection at 3000 + 2000 ms would
    // find no handler.
    const failure = expect(hanging).rejects.toBe('Timeout');
    await vi.advanceTimersByTimeAsync(5000);
    await failure;
    const none = new Repeater((() => 5) as never);
    await expect(none.repeat()).rejects.toBe('Function does not return a promise!');
    expect(none.active).toBe(false);
  });

  it('counts anew when it is started again, and only the newest run answers', async () => {
    let succeed = (_value: string): void => undefined;
    const repeater = new Repeater(
      (canceller) =>
        new Promise<string>((resolve, reject) => {
          // Overwritten by each attempt, so it settles the newest one.
          succeed = resolve;
          void canceller.then(reject);
        }),
    );
    const first = vi.fn();
    void repeater.repeat().then(first, first);
    await vi.advanceTimersByTimeAsync(500);
    // This resolves the canceller of the first attempt; the new run waits until that has settled
    // and then starts its own.
    const second = repeater.repeat();
    await vi.advanceTimersByTimeAsync(500);
    expect(repeater).toMatchObject({ active: true, attempts: 1, resolving: true });
    succeed('5 days');
    await expect(second).resolves.toBe('5 days');
    await vi.advanceTimersByTimeAsync(30_000);
    // The promise of a replaced run stays pending for good, so neither handler is called.
    expect(first).not.toHaveBeenCalled();
    expect(repeater.attempts).toBe(1);
  });

  it('starts no further attempt once it is cancelled', async () => {
    const attempt = vi.fn(() => Promise.reject<number>('offline'));
    const repeater = new Repeater(attempt);
    void repeater.repeat();
    await vi.advanceTimersByTimeAsync(500);
    // Falls into the pause after the first failure; when that ends at 1 s, the loop finds its run
    // gone.
    repeater.cancel();
    await vi.advanceTimersByTimeAsync(30_000);
    expect(attempt).toHaveBeenCalledTimes(1);
    expect(repeater.active).toBe(false);
  });
});
