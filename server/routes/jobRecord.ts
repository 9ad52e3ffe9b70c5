import type { Company } from 'server/company/Company';
import type { Job } from 'server/company/jobs';
import { ruleOf, windowsOf } from 'server/routes/windows';

/** A job with its form and its next windows. */
export function jobRecord(company: Company, job: Job, now: number) {
  const { id, name, description, always_required, formId, schedule } = job;
  return {
    id,
    name,
    description,
    always_required,
    forms: company.forms.filter((form) => form.id === formId),
    ...(schedule && {
      occurrences: windowsOf(schedule, now, timesDone(company, id)),
      scheduleRules: [ruleOf(schedule)],
    }),
  };
}

/** Also when somebody has told why it could not be done. */
export function timesDone(company: Company, jobId: number): string[] {
  return company.jobCases.filter((one) => one.jobId === jobId && one.status !== 'open').map(({ created }) => created);
}
