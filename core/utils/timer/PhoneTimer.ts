/** A timer that the phone keeps running while the app is in the background. */
export interface PhoneTimer {
  onTick?: (count: number) => void;
  onStop?: (hasError?: boolean) => void;
  onError?: (error: unknown) => void;
  /** The first tick comes after the delay, then one every interval. */
  start(delayMs: number, intervalMs: number, success: () => void, failure: (error: unknown) => void): void;
  stop(success: () => void, failure: (error: unknown) => void): void;
}

export type PhoneTimerClass = new () => PhoneTimer;
