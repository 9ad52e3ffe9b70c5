import type { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';

/** By the count of one start of the app, which goes on whatever somebody does to the phone's clock. */
export interface SteadyMoment {
  /** Which start. */
  origin: number;
  at: number;
}

export function steadyMoment(timestamp: number): SteadyMoment {
  return { origin: performance.timeOrigin, at: performance.now() - (Date.now() - timestamp) };
}

/** No battery lasts that long. The phone has started with a wrong clock, as many do that have lain empty. */
const LONGEST_SLEEP_MS = 90 * 24 * 60 * 60 * 1000;

type Moment = Pick<HTTPReqOptions, 'firstTryTimestamp' | 'steadyFirstTry'>;

/**
 * How many milliseconds ago the moment was that a request stands for. The clock may have been set back since, and the
 * steady count stands still while the phone sleeps: the longer time is the true one.
 */
export function ageOf({ firstTryTimestamp, steadyFirstTry }: Moment): number {
  const age = Date.now() - (firstTryTimestamp ?? Date.now());
  const counted = steadyAgeOf(steadyFirstTry);
  if (counted > 0 && age - counted > LONGEST_SLEEP_MS) return counted;
  return Math.max(0, Math.round(age), counted);
}

/** 0 when the app has started anew since. */
export function steadyAgeOf(moment: SteadyMoment | undefined): number {
  return moment?.origin === performance.timeOrigin ? Math.floor(performance.now() - moment.at) : 0;
}
