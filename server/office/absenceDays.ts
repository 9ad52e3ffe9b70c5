import type { Absence } from 'server/company/absences';

interface Holiday {
  name: string;
  date: string;
  isHalfDay: boolean;
}

const HOUR_MS = 3_600_000;
const DAY_MS = 24 * HOUR_MS;
/** So long is half a day of work. */
const HALF_DAY_HOURS = 4;

/** Those that fall on the same date every year. */
const HOLIDAYS: Readonly<Record<string, Omit<Holiday, 'date'>>> = {
  '01-01': { name: 'Neujahr', isHalfDay: false },
  '05-01': { name: 'Tag der Arbeit', isHalfDay: false },
  '10-03': { name: 'Tag der Deutschen Einheit', isHalfDay: false },
  '12-24': { name: 'Heiligabend', isHalfDay: true },
  '12-25': { name: '1. Weihnachtstag', isHalfDay: false },
  '12-26': { name: '2. Weihnachtstag', isHalfDay: false },
  '12-31': { name: 'Silvester', isHalfDay: true },
};

/** What an absence costs: no weekends, no holidays. */
export function countDays({ start, end, whole_day }: Pick<Absence, 'start' | 'end' | 'whole_day'>) {
  const [from, to] = [new Date(start), new Date(end)];
  const lasts = to.getTime() - from.getTime();
  // In a phone's own time zone midnight is another: the length tells how many days it means.
  const last = whole_day ? Math.round(lasts / DAY_MS) : calendarDays(from, to);
  const dates = Array.from({ length: last + 1 }, (_, day) => dateAfter(from, day));
  const holidays = dates.flatMap((date) => (HOLIDAYS[date.slice(5)] ? [{ ...HOLIDAYS[date.slice(5)], date }] : []));
  const workdays = dates.reduce((days, date) => days + workOn(date), 0);
  if (whole_day) return { durationDays: workdays, durationHours: workdays * 2 * HALF_DAY_HOURS, holidays };
  const hours = lasts / HOUR_MS;
  return { durationDays: Math.min(workdays, Math.ceil(hours / HALF_DAY_HOURS) / 2), durationHours: hours, holidays };
}

/** How a time reads on the wall of the company, "2026-12-24T08:00:00". */
export function onTheWall(time: string): string {
  const date = new Date(time);
  return new Date(date.getTime() - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 19);
}

function workOn(date: string): number {
  const isWeekend = [0, 6].includes(new Date(date).getUTCDay());
  const holiday = HOLIDAYS[date.slice(5)];
  if (isWeekend || (holiday && !holiday.isHalfDay)) return 0;
  return holiday ? 0.5 : 1;
}

function calendarDays(from: Date, to: Date): number {
  return (Date.parse(dateAfter(to, 0)) - Date.parse(dateAfter(from, 0))) / DAY_MS;
}

/** "2026-12-24", on the wall of the company. */
function dateAfter(date: Date, days: number): string {
  return new Date(Date.UTC(date.getFullYear(), date.getMonth(), date.getDate() + days)).toISOString().slice(0, 10);
}
