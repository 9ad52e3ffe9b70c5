import { Failure, Success } from 'core/utils/plugin/callbacks';

/** A timer that the phone keeps running while the app is in the background. */
export interface PhoneTimer {
  onTick?: (count: number) => void;
  onStop?: (hasError?: boolean) => void;
  onError?: Failure;
  /** The first tick comes after the delay, then one every interval. */
  start(delayMs: number, intervalMs: number, success: Success, failure: Failure): void;
  stop(success: Success, failure: Failure): void;
}

export type PhoneTimerClass = new () => PhoneTimer;
