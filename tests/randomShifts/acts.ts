import { CaseDAO } from 'core/module/cases/CaseDAO';
import { CommentDAO } from 'core/module/comments/CommentDAO';
import { Incident } from 'core/module/incident/Incident';
import { IncidentDAO } from 'core/module/incident/IncidentDAO';
import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import { KeyHandOver } from 'core/module/scannable/key/KeyHandOver';
import type { Job } from 'core/module/task/job/Job';
import { JobDAO } from 'core/module/task/job/JobDAO';
import { JobForm } from 'core/module/task/job/JobForm';
import type { Tour } from 'core/module/task/tour/Tour';
import { TourCaseDAO } from 'core/module/task/tour/TourCaseDAO';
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

export async function giveKeyAway(app: ShiftApp, words: string): Promise<unknown> {
  const key = app.get(KeyDAO).getKeyTreeForZone(SITE)?.keys[0];
  if (!key) return false;
  return app.get(KeyHandOver).handToThirdPerson(key, { name: words, signature: 'data:image/png;base64,AA==' }, []);
}

export async function writeComment(app: ShiftApp, words: string): Promise<unknown> {
  const cases = app.get(CaseDAO);
  const [first] = cases.getCases() ?? [];
  return first ? app.get(CommentDAO).comment(words, cases.threadOf(first)) : false;
}

export async function abortTour(app: ShiftApp, zone: Zone, words: string): Promise<unknown> {
  const tours = app.get(TourCaseDAO);
  const tourCase = await tours.createCase(zone.tours!.tasks[0] as Tour, zone);
  return tours.abortCase(tourCase, 'Keine Zeit', words);
}

export async function reportIncident(app: ShiftApp, zone: Zone, words: string): Promise<unknown> {
  const incident = new Incident({ zone, type: zone.incidentTypes[0], message: words });
  return app.get(IncidentDAO).saveIncident(incident);
}
