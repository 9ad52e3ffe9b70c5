import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { Platform } from 'core/utils/platform/Platform';
import { Time } from 'core/utils/time/Time';

declare global {
  interface Window {
    /** iPhones only. */
    TapticEngine?: { impact(options: { style: 'heavy' }, success?: () => void, failure?: () => void): void };
  }
}

/** Milliseconds, or a pattern of them: on, off, on, … */
export type Vibration = number | readonly number[];

const HINT_MS = 50;
const SHORT_MS = 100;
/** An iPhone cannot vibrate for less; a tap of its haptic engine takes the place. */
const SHORTEST_ON_IPHONE_MS = 500;
const ALARM = Array.from({ length: 18 }, () => [3000, 500]).flat();
const ALARM_MS = ALARM.reduce((sum, ms) => sum + ms);

@Injectable({ providedIn: 'root' })
export class VibrationService {
  private readonly platform = inject(Platform);
  private readonly time = inject(Time);
  /** On Android a new vibration ends the last one: a message must not silence an alarm. */
  private alarmUntil = 0;
  private readonly disabled = inject(Config).stage.dev.disable.vibration || this.platform.isBrowser;

  vibrate(vibration: Vibration = HINT_MS): void {
    if (this.disabled || performance.now() < this.alarmUntil) return;
    if (!this.platform.isIOS) navigator.vibrate?.(vibration as number | number[]);
    else if (typeof vibration === 'number') this.vibrateIPhone(vibration);
    else void this.playStepByStep(vibration);
  }

  short(): void {
    this.vibrate(SHORT_MS);
  }

  alarm(): void {
    this.alarmUntil = 0;
    this.vibrate(ALARM);
    if (this.platform.isAndroid) this.alarmUntil = performance.now() + ALARM_MS;
  }

  /** Android only. */
  cancel(): void {
    this.alarmUntil = 0;
    if (this.platform.isAndroid) this.vibrate(0);
  }

  private vibrateIPhone(ms: number): void {
    if (ms < SHORTEST_ON_IPHONE_MS) window.TapticEngine?.impact({ style: 'heavy' });
    else navigator.vibrate?.(ms);
  }

  /** An iPhone knows no patterns. */
  private async playStepByStep(pattern: readonly number[]): Promise<void> {
    for (let step = 0; step < pattern.length; step += 2) {
      this.vibrateIPhone(pattern[step]);
      await this.time.delay(pattern[step] + (pattern[step + 1] ?? 0));
    }
  }
}
