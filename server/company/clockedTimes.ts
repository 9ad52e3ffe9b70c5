/*
 * Makes past times of user 101: whole working days, and rounds at the warehouse that lie within
 * two of them. Every entry has an end, so nothing is running at the start.
 */
import type { Calendar } from 'server/company/Calendar';
import { sites } from 'server/company/zones';

export interface ClockedTime {
  id: number;
  userId: number;
  start: string;
  /** Null while it runs. */
  end: string | null;
  breaks: { start: string; end: string | null }[];
}

/** Clocked apart from the work time: what the customer pays for. */
export interface SiteTime extends ClockedTime {
  zoneId: number;
}

export function workTimes(calendar: Calendar): ClockedTime[] {
  // From 5:56 to 18:04 is 12 h 8 min, or 11 h 23 min without the break.
  const day = (id: number, days: number): ClockedTime => ({
    id,
    userId: 101,
    start: calendar.at(days, 5, 56),
    end: calendar.at(days, 18, 4),
    breaks: [{ start: calendar.at(days, 12), end: calendar.at(days, 12, 45) }],
  });
  return [day(951, -3), day(952, -2), day(953, -1)];
}

export function siteTimes(calendar: Calendar): SiteTime[] {
  // With hours 8 the round lasts from 8:10 to 10:35, clear of the break at noon.
  const round = (id: number, days: number, hours: number): SiteTime => ({
    id,
    userId: 101,
    zoneId: sites.warehouse,
    start: calendar.at(days, hours, 10),
    end: calendar.at(days, hours + 2, 35),
    breaks: [],
  });
  return [round(971, -2, 8), round(972, -1, 8), round(973, -1, 14)];
}
