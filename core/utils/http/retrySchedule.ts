const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** When a queued request that keeps failing is tried again, counted from its first failure. */
export const FAILED_REQUEST_RETRY_INTERVAL_IN_MS = [
  10 * SECOND,
  MINUTE,
  10 * MINUTE,
  HOUR,
  10 * HOUR,
  DAY,
  2 * DAY,
  3 * DAY,
  4 * DAY,
  5 * DAY,
];

/** For an alarm: nobody can wait while the pauses grow to hours. */
export const INSISTENT_RETRY_MS = 5 * SECOND;

/** An instant further ahead than this comes from a clock that was changed, and must not hold a request back. */
export const LOCAL_TIME_DIFF_SAFEGUARD_IN_MS = MINUTE;

/** What decides whether a queued request may be sent now. */
export interface Attempts {
  lastTry?: string | null;
  resyncOnce?: boolean | null;
  options?: {
    failCount?: number | null;
    firstTryTimestamp?: number | null;
    heldUntil?: number | null;
    isInsistent?: boolean;
  } | null;
}

export function isExhausted({ options }: Attempts): boolean {
  return !options?.isInsistent && (options?.failCount ?? 0) > FAILED_REQUEST_RETRY_INTERVAL_IN_MS.length;
}

/** Failed lately: it waits longer after each failure. */
export function isBlocked(request: Attempts): boolean {
  const failures = request.options?.failCount;
  if (!failures || request.resyncOnce) return false;
  if (isExhausted(request)) return true;
  const lastTry = request.lastTry ? Date.parse(request.lastTry) : Date.now();
  // The distance, so that a clock that was set back does not hold the request for longer than that.
  return Math.abs(Date.now() - lastTry) < pauseAfter(failures, request);
}

function pauseAfter(failures: number, { options }: Attempts): number {
  if (options?.isInsistent) return INSISTENT_RETRY_MS;
  const schedule = FAILED_REQUEST_RETRY_INTERVAL_IN_MS;
  return schedule[failures - 1] - (schedule[failures - 2] ?? 0);
}

/** Stands for a moment that is still to come, or waits for its position. */
export function isDelayed({ options }: Attempts): boolean {
  return isAhead(options?.firstTryTimestamp) || isAhead(options?.heldUntil);
}

export function isAhead(instant: number | null | undefined): boolean {
  const ahead = (instant ?? 0) - Date.now();
  return ahead > 0 && ahead < LOCAL_TIME_DIFF_SAFEGUARD_IN_MS;
}
