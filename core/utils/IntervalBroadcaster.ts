import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { HookService } from 'core/utils/HookService';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';

/** Executes `EVERY_SECOND` and `EVERY_FIVE_SECONDS` while the user sees the app. */
@Injectable({ providedIn: 'root' })
export class IntervalBroadcaster {
  private readonly hooks = inject(HookService);
  private timer?: ReturnType<typeof setInterval>;
  private lastFiveSeconds = -Infinity;

  /** Runs once, when the phone is ready; the app is always in the foreground then. */
  init(): void {
    this.start();
    this.hooks.register(this.hooks.HOOK.APP_RESUMED, () => this.start());
    this.hooks.register(this.hooks.HOOK.APP_PAUSED, () => this.stop());
  }

  private start(): void {
    this.stop();
    this.timer = setInterval(() => this.broadcast(), 1000);
  }

  private stop(): void {
    clearInterval(this.timer);
  }

  private broadcast(): void {
    this.hooks.execute(this.hooks.HOOK.EVERY_SECOND);
    const now = _.unixDate();
    // The absolute distance, so that a clock that was set back never silences it for long.
    if (Math.abs(now - this.lastFiveSeconds) <= 5000) return;
    this.lastFiveSeconds = now;
    this.hooks.execute(this.hooks.HOOK.EVERY_FIVE_SECONDS);
  }
}

export function startIntervalBroadcaster(): void {
  service(Platform).onReady(() => service(IntervalBroadcaster).init());
}
