import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';

/** Executes `EVERY_SECOND` and `EVERY_FIVE_SECONDS` while the user sees the app. */
@Injectable({ providedIn: 'root' })
export class IntervalBroadcaster {
  private readonly hooks = inject(HookService);
  private readonly time = inject(Time);
  private timer?: ReturnType<typeof setInterval>;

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
    const { EVERY_SECOND, EVERY_FIVE_SECONDS } = this.hooks.HOOK;
    this.hooks.execute(EVERY_SECOND);
    if (!this.time.tempLock(EVERY_FIVE_SECONDS, 5000)) this.hooks.execute(EVERY_FIVE_SECONDS);
  }
}

/** Start-up step. */
export function startIntervalBroadcaster(): void {
  service(Platform).onReady(() => service(IntervalBroadcaster).init());
}
