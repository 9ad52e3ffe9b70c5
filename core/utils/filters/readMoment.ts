import { Dayjs, dayjs } from 'core/utils/helpers/dayjs';
import type { Instant } from 'core/utils/helpers/dates';

/** A date from the server or the app, in UTC; nothing when there is none or nobody can read it. */
export function readMoment(date: Instant): Dayjs | undefined {
  if (date === null || date === undefined || date === '') return undefined;
  const moment = dayjs.utc(date);
  return moment.isValid() ? moment : undefined;
}

/** The same for values that only a text gives a date. */
export function readText(text: unknown): Dayjs | undefined {
  return typeof text === 'string' ? readMoment(text) : undefined;
}
