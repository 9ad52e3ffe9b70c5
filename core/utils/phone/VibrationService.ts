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

@Injectable({ providedIn: 'root' })
export class VibrationService {
  private readonly platform = inject(Platform);
  private readonly time = inject(Time);
  private readonly disabled = inject(Config).stage.dev.disable.vibration || this.platform.isBrowser;

  vibrate(vibration: Vibration = HINT_MS): void {
    if (this.disabled) return;
    if (!this.platform.isIOS) navigator.vibrate?.(vibration as number | number[]);
    else if (typeof vibration === 'number') this.vibrateIPhone(vibration);
    else void this.playStepByStep(vibration);
  }

  short(): void {
    this.vibrate(SHORT_MS);
  }

  alarm(): void {
    this.vibrate(ALARM);
  }

  /** Android only. */
  cancel(): void {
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
