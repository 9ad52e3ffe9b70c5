import type { Absence, AbsenceTime } from 'core/module/absences/Absence';
import { dateAndTimeCommaSeperated } from 'core/utils/filters/DateAndTimeCommaSeperatedPipe';
import { dayjs } from 'core/utils/helpers/dayjs';
import { counted } from 'core/utils/translation/translate';

/** "24.12.2026": a day on the calendar is the same in every time zone. */
export function calendarDay(date: string | undefined): string {
  return date ? dayjs(date).format('DD.MM.YYYY') : '';
}

export function momentText({ wholeDay }: Absence, { date, iso }: AbsenceTime): string {
  return wholeDay ? calendarDay(date) : dateAndTimeCommaSeperated(iso);
}

export function periodText(absence: Absence): string {
  const { start, end, wholeDay } = absence;
  const isOneDay = wholeDay && start.date === end.date;
  return [start, ...(isOneDay ? [] : [end])].map((moment) => momentText(absence, moment)).join(' – ');
}

/** What it costs. */
export function durationText({ duration: { days } }: Absence): string {
  return days === undefined ? '' : countText(days);
}

/** A number of days, which may be below zero: "0.5 days", "-1 day". */
export function countText(days: number): string {
  return counted(round(days), 'DAY', 'DAYS');
}

/** Parts of days leave a trace behind the point when they are added up. */
export function round(days: number): number {
  return Math.round(days * 100) / 100;
}
