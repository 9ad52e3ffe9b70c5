import type { Schedule } from 'server/company/Schedule';

const MINUTE_MS = 60_000;
const DAY_MINUTES = 24 * 60;
/** So many windows ahead a phone knows. */
const WINDOWS = 4;

/** The next windows of a task, as counted from now. `done` are the times at which it was done. */
export function windowsOf({ everyMinutes, openMinutes, amount }: Schedule, now: number, done: readonly string[]) {
  const every = everyMinutes * MINUTE_MS;
  const sinceMidnight = now - new Date(now).setHours(0, 0, 0, 0);
  const sinceLast = sinceMidnight % every;
  const windows = Array.from({ length: WINDOWS + 1 }, (_, index) => {
    const startDiff = index * every - sinceLast;
    const endDiff = startDiff + openMinutes * MINUTE_MS;
    const isInside = (time: string) => Date.parse(time) - now >= startDiff && Date.parse(time) - now < endDiff;
    return { startDiff, endDiff, amount, actualAmount: done.filter(isInside).length, dueCaseFrameId: index + 1 };
  });
  return windows.filter(({ endDiff }) => endDiff > 0).slice(0, WINDOWS);
}

/** Those that are still to come, with the time of their reminder. */
export function remindersOf(schedule: Schedule, now: number, done: readonly string[]) {
  const { remindMinutes } = schedule;
  if (remindMinutes === undefined) return [];
  return windowsOf(schedule, now, done)
    .filter(({ startDiff }) => startDiff > 0)
    .map((window) => ({
      ...window,
      notification_id: window.dueCaseFrameId,
      notificationDiff: window.startDiff - remindMinutes * MINUTE_MS,
    }));
}

export function ruleOf({ everyMinutes, openMinutes, amount }: Schedule) {
  const times = Array.from({ length: DAY_MINUTES / everyMinutes }, (_, index) => index * everyMinutes);
  const rhythm = {
    months: [],
    weekdays: [],
    days: [],
    hours: times.map((time) => Math.floor(time / 60)),
    minutes: [0],
  };
  return { before_time: 0, after_time: openMinutes, amount, timezone: 'Europe/Berlin', rhythm };
}
