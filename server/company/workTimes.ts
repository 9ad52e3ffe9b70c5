/*
 * Builds three finished work times of user 101, oldest first, each from 5:56 to 18:04 with a
 * 45-minute break at noon; every call makes new objects.
 */
import type { Calendar } from 'server/company/Calendar';

export interface WorkTime {
  id: number;
  userId: number;
  start: string;
  /** Null while it runs. */
  end: string | null;
  breaks: { start: string; end: string | null }[];
}

export function workTimes(calendar: Calendar): WorkTime[] {
  const day = (id: number, days: number): WorkTime => ({
    id,
    userId: 101,
    start: calendar.at(days, 5, 56),
    end: calendar.at(days, 18, 4),
    breaks: [{ start: calendar.at(days, 12), end: calendar.at(days, 12, 45) }],
  });
  return [day(951, -3), day(952, -2), day(953, -1)];
}
