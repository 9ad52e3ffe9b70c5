/*
 * Does the office's work on cases: opens one for the guard, adds a job to one or comments on one.
 * Each function changes the company's data first and then returns what the event tells the phones.
 * Job and comment go to the first case in the list, so that list mustn't be empty.
 */
import type { Case } from 'server/company/cases';
import { byId, type Company } from 'server/company/Company';
import { person, SUPERVISOR_ID } from 'server/company/users';
import { sites } from 'server/company/zones';
import { caseJobRecord, caseRecord } from 'server/routes/cases';

/**
 * The user who becomes editor of the new case and the new job.
 */
const GUARD = 101;

/** The office finds work for the guard. */
export function assignCase(company: Company, now: number) {
  const time = new Date(now).toISOString();
  const id = company.createId();
  const theCase: Case = {
    id,
    caseNumber: 2300 + company.cases.length + 22,
    title: 'Wasser im Treppenhaus',
    description: 'Der Hausmeister ist verständigt.',
    created: time,
    lastChange: time,
    creatorId: SUPERVISOR_ID,
    editorId: GUARD,
    status: 'NOT_STARTED',
    zoneId: sites.headOffice,
    jobs: [],
    comments: [],
    incidentIds: [],
    history: [],
  };
  company.cases.push(theCase);
  return caseRecord(company, theCase);
}

export function assignCaseJob(company: Company, now: number) {
  const time = new Date(now).toISOString();
  const theCase = company.cases[0];
  theCase.jobs.push({
    id: company.createId(),
    title: 'Zaunbauer einlassen',
    description: 'Er meldet sich an der Pforte.',
    created: time,
    lastChange: time,
    creatorId: SUPERVISOR_ID,
    editorId: GUARD,
    status: 'NOT_STARTED',
    comments: [],
  });
  // The job's record doesn't say where it belongs, so the id of its case goes along.
  return { ...caseJobRecord(company, theCase.jobs.at(-1)!), case: { id: theCase.id } };
}

export function commentOnCase(company: Company, now: number) {
  const theCase = company.cases[0];
  // Stored comment and event share this id, so a phone can match the two.
  const id = company.createId();
  const message = 'Bitte noch ein Foto von außen.';
  theCase.comments.push({ id, authorId: SUPERVISOR_ID, created: new Date(now).toISOString(), message, replies: [] });
  return { id: theCase.id, comment: { id, message, user: person(byId(company.users, SUPERVISOR_ID)) } };
}
