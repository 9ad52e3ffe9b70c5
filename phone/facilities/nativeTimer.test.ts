/*
 * Measures against the real clock, so times are checked only as lower bounds, while the order and
 * number of ticks are checked exactly.
 */
import { NativeTimer } from 'phone/facilities/nativeTimer';

describe('a native timer', () => {
  it('ticks after the delay, then every interval, until it is stopped', async () => {
    const timer = new NativeTimer();
    const start = Date.now();
    const ticks: { tick: number; ms: number }[] = [];
    await new Promise<void>((resolve, reject) => {
      timer.onTick = (tick) => {
        ticks.push({ tick, ms: Date.now() - start });
        if (tick === 3) timer.stop(resolve, reject);
      };
      timer.start(20, 60, null, reject);
    });
    // Longer than one interval of 60 ms, so a fourth tick that outlived the stop would land in the
    // list.
    await new Promise((resolve) => setTimeout(resolve, 100));
    expect(ticks.map(({ tick }) => tick)).toEqual([1, 2, 3]);
    expect(ticks[0].ms).toBeGreaterThanOrEqual(19);
    // The third tick is due at 20 + 2 × 60 = 140 ms; one less is allowed for rounding.
    expect(ticks[2].ms).toBeGreaterThanOrEqual(139);
  });

  it('refuses a second start while it runs', async () => {
    const timer = new NativeTimer();
    await new Promise<void>((ok) => timer.start(1000, 1000, ok));
    const refused = await new Promise((err) => timer.start(1000, 1000, null, err));
    expect(refused).toBeInstanceOf(Error);
    timer.stop();
  });
});
