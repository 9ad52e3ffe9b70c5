import { clearTimer, setTimer } from 'phone/bridge/browser';
import { answer, type Callback } from 'phone/bridge/calls';
import { awake } from 'phone/bridge/page';
import { place } from 'phone/bridge/place';

/**
 * A timer that the operating system keeps running while the app is in the background, whatever somebody does to the
 * phone's clock.
 */
export class NativeTimer {
  onTick: Callback<number>;
  onStop: Callback<boolean>;
  onError: Callback;
  private timer?: ReturnType<typeof setTimer>;
  private ticks = 0;

  /** The first tick comes after the delay, then one every interval. */
  start(delayMs: number, intervalMs: number, ok?: Callback<void>, err?: Callback): void {
    answer('nativeTimer.start', ok, err, () => {
      if (this.timer !== undefined) throw new Error('The timer runs already');
      this.ticks = 0;
      this.tickAt(performance.now() + delayMs, intervalMs);
    });
  }

  stop(ok?: Callback<void>, err?: Callback): void {
    answer('nativeTimer.stop', ok, err, () => {
      clearTimer(this.timer);
      this.timer = undefined;
      this.onStop?.(false);
    });
  }

  /** Counted from the start, so that the ticks of a busy page do not drift. */
  private tickAt(time: number, intervalMs: number): void {
    const ring = () => {
      const isLate = !awake.isFree;
      awake.pass(() => {
        if (this.timer !== timer) return; // stopped meanwhile
        // What a sleeping page has missed is not made up for.
        this.tickAt((isLate ? performance.now() : time) + intervalMs, intervalMs);
        this.onTick?.(++this.ticks);
      });
    };
    const timer = setTimer(ring, Math.max(0, time - performance.now()));
    this.timer = timer;
  }
}

export function nativeTimer() {
  place('nativeTimer', NativeTimer);
}
