/*
 * Serves cases and their jobs to the users who have something to do in them. Most handlers start
 * with placeOf, which finds the case, checks that the user is concerned and adds the job if the
 * route names one. Comments and files use the same handlers for both, while changeCase and
 * changeJob have stricter rules on who may act. caseRecord and caseJobRecord build what is sent,
 * with people's names in place of their ids.
 */
import type { Case, CaseJob, WorkStatus } from 'server/company/cases';
import { byId, type Company } from 'server/company/Company';
import type { Comment } from 'server/company/comments';
import { person } from 'server/company/users';
import type { Call } from 'server/http/Call';
import { Refusal } from 'server/http/Refusal';
import type { Route } from 'server/http/Route';
import { changeRecords } from 'server/routes/changes';
import { commentRoutes } from 'server/routes/comments';
import { attach, attachmentRecords } from 'server/routes/files';
import { incidentSet } from 'server/routes/incidents';

/** A case, or one of its jobs. */
interface Place {
  theCase: Case;
  /**
   * Set only on routes below a job. Without it, the case itself is meant.
   */
  job?: CaseJob;
}

/**
 * Cases and jobs get the same routes from this; the handlers tell the two apart by placeOf.
 */
const routesOf = (path: string): Omit<Route, 'module'>[] => [
  ...commentRoutes(path, commentsOf),
  { method: 'GET', path: `${path}/files`, handle: listFiles },
  { method: 'POST', path: `${path}/files`, handle: addFile },
];

const routes: Omit<Route, 'module'>[] = [
  { method: 'GET', path: 'cases', handle: listCases },
  { method: 'GET', path: 'case/:caseId/incidents', handle: listIncidents },
  {
    method: 'GET',
    path: 'case/:caseId/changes',
    // A case has a history, its jobs have none, so there is no such route below a job.
    handle: (call) => changeRecords(call.company, placeOf(call).theCase.history),
  },
  { method: 'POST', path: 'case/:caseId/start', handle: (call) => changeCase(call, 'STARTED') },
  { method: 'POST', path: 'case/:caseId/done', handle: (call) => changeCase(call, 'FINISHED') },
  { method: 'POST', path: 'case/:caseId/job/:jobId/start', handle: (call) => changeJob(call, 'STARTED') },
  { method: 'POST', path: 'case/:caseId/job/:jobId/resume', handle: (call) => changeJob(call, 'STARTED') },
  { method: 'POST', path: 'case/:caseId/job/:jobId/pause', handle: (call) => changeJob(call, 'PAUSED') },
  { method: 'POST', path: 'case/:caseId/job/:jobId/done', handle: (call) => changeJob(call, 'FINISHED') },
  ...routesOf('case/:caseId'),
  ...routesOf('case/:caseId/job/:jobId'),
];

export const caseRoutes: Route[] = routes.map((route) => ({ ...route, module: 'case_system' }));

/** Those in which somebody has something to do. */
function concerns({ editorId, jobs }: Case, userId: number): boolean {
  // One job is enough: its editor sees the whole case, even if somebody else is editor of the
  // case.
  return editorId === userId || jobs.some((job) => job.editorId === userId);
}

function listCases({ company, user }: Call) {
  return company.cases.filter((one) => concerns(one, user.id)).map((one) => caseRecord(company, one));
}

function placeOf(call: Call): Place {
  const theCase = byId(call.company.cases, call.id('caseId'));
  if (!concerns(theCase, call.user.id)) throw new Refusal('NOT_ALLOWED');
  // Only routes below a job have a jobId to read. On the others the spread of `false` adds
  // nothing, and `job` stays undefined.
  return { theCase, ...(call.route.includes('/job/') && { job: byId(theCase.jobs, call.id('jobId')) }) };
}

function commentsOf(call: Call): Comment[] {
  const { theCase, job } = placeOf(call);
  return (job ?? theCase).comments;
}

function listIncidents(call: Call) {
  const { incidentIds } = placeOf(call).theCase;
  // The case holds only the ids; the incidents themselves are kept by the company.
  const incidents = call.company.incidents.filter(({ id }) => incidentIds.includes(id));
  return incidentSet(call.company, call.query, incidents);
}

function listFiles(call: Call) {
  const { theCase, job } = placeOf(call);
  // addFile gives a job's file the id of the job and not that of the case, so it is listed with
  // the job alone.
  return attachmentRecords(call, (file) => (job ? file.caseJobId === job.id : file.caseId === theCase.id));
}

function addFile(call: Call): null {
  const { theCase, job } = placeOf(call);
  return attach(call, job ? { caseJobId: job.id } : { caseId: theCase.id });
}

function changeCase(call: Call, status: WorkStatus): null {
  const { company, user, time } = call;
  const { theCase } = placeOf(call);
  // A paused job counts as open, too. A case without jobs has none open and can be finished right
  // away.
  const isOpen = theCase.jobs.some((job) => job.status !== 'FINISHED');
  // placeOf also lets in those who have just a job here. The status of the case is for its own
  // editor alone.
  if (theCase.editorId !== user.id || (status === 'FINISHED' && isOpen)) throw new Refusal('NOT_ALLOWED');
  // Reads the old status, so it has to come before the assignment.
  const changes = [{ attribute: 'status', prev: theCase.status, new: status }];
  theCase.history.push({ id: company.createId(), userId: user.id, change_at: time, changes });
  Object.assign(theCase, { status, lastChange: time });
  return null;
}

/** Whoever begins a job that nobody has makes it his own. */
function changeJob(call: Call, status: WorkStatus): null {
  const { theCase, job } = placeOf(call);
  // A job without an editor is free to take, but only for somebody concerned with the case, as
  // placeOf has checked that already.
  if (!job || (job.editorId && job.editorId !== call.user.id)) throw new Refusal('NOT_ALLOWED');
  Object.assign(job, { status, editorId: call.user.id, lastChange: call.time });
  // Work on a job counts as a change of its case.
  theCase.lastChange = call.time;
  return null;
}

export function caseRecord(company: Company, theCase: Case) {
  // Comments, incidents and history are taken out here, as they have routes of their own. The
  // zone's id gives way to the groups below.
  const { zoneId, jobs, comments: _comments, incidentIds: _incidents, history: _history, ...rest } = theCase;
  const zone = byId(company.zones, zoneId);
  const customer = byId(company.customers, zone.customerId);
  return {
    ...people(company, rest),
    groups: [
      { id: customer.id, name: customer.name, type: 'customer' },
      { id: zone.id, name: zone.name, type: 'zone' },
    ],
    jobs: jobs.map((job) => caseJobRecord(company, job)),
  };
}

/**
 * Takes out the comments, which have their own route. The office's events use this record, too.
 */
export function caseJobRecord(company: Company, { comments: _comments, ...job }: CaseJob) {
  return people(company, job);
}

/** Names creator and editor in place of their ids. */
function people<T extends { creatorId: number; editorId?: number }>(company: Company, record: T) {
  // The ids are taken out so that they don't go along beside the names. A record without an editor
  // gets no `editor` at all.
  const { creatorId, editorId, ...rest } = record;
  return {
    ...rest,
    creator: person(byId(company.users, creatorId)),
    ...(editorId && { editor: person(byId(company.users, editorId)) }),
  };
}
