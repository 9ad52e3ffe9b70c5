import type { Company } from 'server/company/Company';
import { assignCase, assignCaseJob, commentOnCase } from 'server/office/caseHappenings';
import { approveSwap } from 'server/office/approveSwap';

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
  'SHIFT::SWAP::APPROVED': approveSwap,
};

function writeMemo(company: Company, now: number): { id: number } {
  const id = company.createId();
  company.memos.unshift({
    id,
    version_id: company.createId(),
    title: 'Nachricht aus der Zentrale',
    message: '<p>Bitte beim nächsten Rundgang das <b>Nordtor</b> prüfen.</p>',
    requires_confirmation: true,
    comments_allowed: true,
    authorId: 102,
    zoneIds: [],
    publishDate: new Date(now).toISOString(),
    opened: {},
    confirmed: {},
    comments: [],
  });
  return { id };
}
