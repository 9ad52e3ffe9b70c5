import { Dayjs, dayjs } from 'core/utils/helpers/dayjs';
import type { Instant } from 'core/utils/helpers/dates';

const PLAIN_DAY = /^\d{4}-\d\d-\d\d$/;

/**
 * A date from the server or the app, in UTC; nothing when there is none or nobody can read it. A plain day is no moment:
 * it is the same in every time zone.
 */
export function readMoment(date: Instant): Dayjs | undefined {
  if (date === null || date === undefined || date === '') return undefined;
  const isPlainDay = typeof date === 'string' && PLAIN_DAY.test(date);
  const moment = isPlainDay ? dayjs(date) : dayjs.utc(date);
  return moment.isValid() ? moment : undefined;
}

/** The same for values that only a text gives a date. */
export function readText(text: unknown): Dayjs | undefined {
  return typeof text === 'string' ? readMoment(text) : undefined;
}
