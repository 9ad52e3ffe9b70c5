import { Dayjs, dayjs } from 'core/utils/helpers/dayjs';

const DATE = {
  TIME_FORMAT: 'HH:mm:ss',
  TIME_FORMAT_NO_SECONDS: 'HH:mm',
  ISO_FORMAT: 'YYYY-MM-DDTHH:mm:ss',
  HUMAN_READABLE_DATE_FORMAT: 'DD.MM.YYYY',
  HUMAN_READABLE_DATE_TIME_FORMAT: 'DD.MM.YYYY - HH:mm',
} as const;

/** An instant: a date value, a `Date`, milliseconds since 1970, or an ISO text, which means UTC when it has no offset. */
export type Instant = Dayjs | Date | number | string | null | undefined;

/** Now, "YYYY-MM-DDTHH:mm:ss.SSSZ". */
export function isoDate(): string {
  return new Date().toISOString();
}

/** Now, in milliseconds since 1970. */
export function unixDate(): number {
  return Date.now();
}

export function isValidMoment(value: unknown): value is Dayjs {
  return dayjs.isDayjs(value) && value.isValid();
}

/** Writes an instant in the phone's time zone, or in UTC; to the nearest minute when the pattern has no seconds. */
export function formatMoment(date: Instant, pattern: string, utc = false): string | undefined {
  if (date === null || date === undefined || date === '') return undefined;
  let moment = dayjs.isDayjs(date) ? date : dayjs.utc(date);
  if (!moment.isValid()) return typeof date === 'string' ? moment.format(pattern) : undefined;

  if (!pattern.includes('ss')) moment = moment.add(moment.second() > 30 ? 1 : 0, 'minute').startOf('minute');
  return (utc ? moment.utc() : moment.local()).format(pattern);
}

/** The instant in UTC, without offset and milliseconds. */
export function dateISOString(date: Instant): string | undefined {
  return formatMoment(date, DATE.ISO_FORMAT, true);
}

/** What the date value reads in its own zone. */
export function toISOString(date: Dayjs): string {
  return date.format(DATE.ISO_FORMAT);
}

export function dateString(date: Instant): string | undefined {
  return formatMoment(date, DATE.HUMAN_READABLE_DATE_FORMAT);
}

export function dateTimeString(date: Instant): string | undefined {
  return formatMoment(date, DATE.HUMAN_READABLE_DATE_TIME_FORMAT);
}

export function timeString(date: Instant): string | undefined {
  return formatMoment(date, DATE.TIME_FORMAT);
}

export function timeWithoutSecondsString(date: Instant): string | undefined {
  return formatMoment(date, DATE.TIME_FORMAT_NO_SECONDS);
}

/** The UTC value that reads the same: groups instants by the day on which they fall for the user. */
export function removeTimeZoneInfo(date: Dayjs): Dayjs {
  return dayjs.utc(date.format('YYYY-MM-DDTHH:mm:ss.SSS'));
}

export function milliSecondsToSeconds(milliseconds: number): number {
  return Math.round(milliseconds / 1000);
}

/** A duration as "HH:mm:ss", the hours without limit. */
export function hours(milliseconds: unknown): string {
  const seconds = Math.floor(Number(milliseconds) / 1000) || 0;
  return `${hoursWithoutSeconds(milliseconds)}:${padTime(seconds % 60)}`;
}

/** A duration as "HH:mm"; seconds are dropped. */
export function hoursWithoutSeconds(milliseconds: unknown): string {
  const minutes = Math.floor(Number(milliseconds) / 60_000) || 0;
  return `${padTime(Math.floor(minutes / 60))}:${padTime(minutes % 60)}`;
}

export function padTime(value: number | string): string {
  return String(value).padStart(2, '0');
}
