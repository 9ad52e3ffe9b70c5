import type { Company } from 'server/company/Company';
import type { Job } from 'server/company/jobs';

const MINUTE_MS = 60_000;
const DAY_MINUTES = 24 * 60;
/** So many windows ahead a phone knows. */
const WINDOWS = 4;

/** A job with its form and its next windows, as counted from now. */
export function jobRecord(company: Company, job: Job, now: number) {
  const { id, name, description, always_required, formId, schedule } = job;
  return {
    id,
    name,
    description,
    always_required,
    forms: company.forms.filter((form) => form.id === formId),
    ...(schedule && { occurrences: windowsOf(schedule, now), scheduleRules: [ruleOf(schedule)] }),
  };
}

function windowsOf({ everyMinutes, openMinutes, amount }: NonNullable<Job['schedule']>, now: number) {
  const every = everyMinutes * MINUTE_MS;
  const sinceMidnight = now - new Date(now).setHours(0, 0, 0, 0);
  const sinceLast = sinceMidnight % every;
  const windows = Array.from({ length: WINDOWS + 1 }, (_, index) => {
    const startDiff = index * every - sinceLast;
    return { startDiff, endDiff: startDiff + openMinutes * MINUTE_MS, amount, dueCaseFrameId: index + 1 };
  });
  return windows.filter(({ endDiff }) => endDiff > 0).slice(0, WINDOWS);
}

function ruleOf({ everyMinutes, openMinutes, amount }: NonNullable<Job['schedule']>) {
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
