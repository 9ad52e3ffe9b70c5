import type { Company } from 'server/company/Company';
import { approveSwap } from 'server/office/approveSwap';
import { assignCase, assignCaseJob, commentOnCase } from 'server/office/caseHappenings';
import { commentOnMemo, writeMemo } from 'server/office/memoHappenings';

/**
 * What happens in the office or the control centre, by the event that tells the phones of it. Each does it for real and
 * gives the event's data.
 */
export const happenings: Partial<Record<string, (company: Company, now: number) => unknown>> = {
  'alarm:confirmed': () => ({}),
  'CASE::ASSIGNED': assignCase,
  'CASE::JOB::ASSIGNED': assignCaseJob,
  'CASE::COMMENT::NEW': commentOnCase,
  'MEMO::NEW': writeMemo,
  'MEMO::COMMENT::NEW': commentOnMemo,
  'SHIFT::SWAP::APPROVED': approveSwap,
};
