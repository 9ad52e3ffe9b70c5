import { CaseDAO } from 'core/module/cases/CaseDAO';
import { CommentDAO } from 'core/module/comments/CommentDAO';
import { Incident } from 'core/module/incident/Incident';
import { IncidentDAO } from 'core/module/incident/IncidentDAO';
import { MemoDAO } from 'core/module/memos/MemoDAO';
import type { Job } from 'core/module/task/job/Job';
import { JobDAO } from 'core/module/task/job/JobDAO';
import { JobForm } from 'core/module/task/job/JobForm';
import type { Zone } from 'core/module/zone/Zone';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { onScreen, type ShiftApp } from 'tests/randomShifts/ShiftApp';

// What a guard does at a site. The words tell each act from all others; false when there is nothing to do.

export const SITE = 11;
const TEXT = 7017;

export async function refuseJob(app: ShiftApp, zone: Zone, words: string): Promise<RequestTicket> {
  const job = (zone.jobs!.tasks as Job[]).find(({ form }) => !form)!;
  return app.get(JobDAO).setToNotDone(job, zone, 'Keine Zeit', words);
}

export async function fillForm(app: ShiftApp, zone: Zone, words: string): Promise<unknown> {
  const job = (zone.jobs!.tasks as Job[]).find(({ form }) => form)!;
  const form = onScreen(app, JobForm);
  form.open({ job }, false);
  form.formCase!.fieldCases!.find(({ field }) => field?.id === TEXT)!.answer(words);
  return form.submit();
}

export async function writeComment(app: ShiftApp, words: string): Promise<unknown> {
  const cases = app.get(CaseDAO);
  const [first] = cases.getCases() ?? [];
  return first ? app.get(CommentDAO).comment(words, cases.threadOf(first)) : false;
}

export async function writeUnderMemo(app: ShiftApp, words: string): Promise<unknown> {
  const memos = app.get(MemoDAO);
  const memo = memos.getMemos()?.memos.find(({ commentsAllowed }) => commentsAllowed);
  return memo ? app.get(CommentDAO).comment(words, memos.threadOf(memo)) : false;
}

export async function reportIncident(
  app: ShiftApp,
  zone: Zone,
  words: string,
  photos: string[] = [],
): Promise<unknown> {
  const incident = new Incident({ zone, type: zone.incidentTypes[0], message: words, attachedPicturePaths: photos });
  return app.get(IncidentDAO).saveIncident(incident);
}
