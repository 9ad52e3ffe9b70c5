export const TimerState = {
  NOT_STARTED: 'not_started',
  STARTED: 'started',
  /** Over, or taken out before its end. */
  EXPIRED: 'expired',
} as const;

export type TimerState = (typeof TimerState)[keyof typeof TimerState];
