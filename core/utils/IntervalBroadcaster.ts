import { Injectable, inject } from '@angular/core';
import { unixDate } from 'core/utils/helpers/dates';
import { HookService } from 'core/utils/HookService';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';

/** Executes `EVERY_SECOND` and `EVERY_FIVE_SECONDS` while the user sees the app. */
@Injectable({ providedIn: 'root' })
export class IntervalBroadcaster {
  private readonly hooks = inject(HookService);
  private timer?: ReturnType<typeof setInterval>;
  private lastFiveSeconds?: number;

  /** Runs once, when the phone is ready; the app is always in the foreground then. */
  init(): void {
    this.start();
    this.hooks.register('APP_RESUMED', () => this.start());
    this.hooks.register('APP_PAUSED', () => this.stop());
  }

  private start(): void {
    this.stop();
    this.timer = setInterval(() => this.broadcast(), 1000);
  }

  private stop(): void {
    clearInterval(this.timer);
  }

  private broadcast(): void {
    this.hooks.execute('EVERY_SECOND');
    const now = unixDate();
    if (this.lastFiveSeconds !== undefined && now - this.lastFiveSeconds <= 5000) return;
    this.lastFiveSeconds = now;
    this.hooks.execute('EVERY_FIVE_SECONDS');
  }
}

export function startIntervalBroadcaster(): void {
  service(Platform).onReady(() => service(IntervalBroadcaster).init());
}
