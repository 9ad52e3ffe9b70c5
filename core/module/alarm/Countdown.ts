import { inject } from '@angular/core';
import type { NativeTimer } from 'core/utils/timer/NativeTimer';
import { NativeTimerService, type TimeoutOptions } from 'core/utils/timer/NativeTimerService';

/** A timeout of the phone that can be started anew at any time. Only the latest start counts. */
export class Countdown {
  isRunning = false;
  /** What screens show of it; nothing while it does not run. */
  timer?: NativeTimer;
  private readonly timers = inject(NativeTimerService);
  private latest = 0;

  constructor(private readonly name: string) {}

  start(ms: number, onEnd: () => unknown, options?: TimeoutOptions): void {
    const start = ++this.latest;
    this.isRunning = true;
    const end = () => {
      if (start !== this.latest) return;
      this.forget();
      onEnd();
    };
    void this.timers.timeout(end, ms, this.name, options).then((timer) => {
      // One that was due already has ended before its handle came.
      if (start === this.latest) this.timer = timer;
    });
  }

  stop(): void {
    this.forget();
    void this.timers.cancel(this.name);
  }

  private forget(): void {
    this.latest++;
    this.isRunning = false;
    this.timer = undefined;
  }
}
