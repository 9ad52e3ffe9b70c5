/*
 * Runs the walks of a tour: a guard starts one at a site, visits its points, and may pause, resume
 * or abort it. Starting makes an entry for each point of the tour, with an id of its own, and
 * later calls change the stored walk in place. Names and checkpoints are not copied but looked up
 * whenever a record is made. A walk finishes by itself with the visit to its last open point, as
 * changeTourCase has no operation for that.
 */
import { byId, type Company } from 'server/company/Company';
import type { TourCase } from 'server/company/tours';
import { person } from 'server/company/users';
import type { Call } from 'server/http/Call';
import { Fields } from 'server/http/Fields';
import { Refusal } from 'server/http/Refusal';
import type { Route } from 'server/http/Route';
import { scannable } from 'server/routes/checkpoints';

/** How the portal numbers a walk that goes on. */
const STARTED = 50;

export const tourCaseRoutes: Route[] = [
  { method: 'GET', path: 'tourcases', handle: listTourCases },
  { method: 'POST', path: 'tourcases', handle: startTour },
  { method: 'PUT', path: 'tourcase/:tourCaseId', handle: changeTourCase },
  { method: 'POST', path: 'tourcase/:tourCaseId/tourpointcase/:tourPointCaseId', handle: visit },
  { method: 'POST', path: 'tourcase/:tourCaseId/tourpointcase/:tourPointCaseId/image', handle: visitWithPhoto },
];

function tourCaseRecord(company: Company, tourCase: TourCase) {
  const tour = byId(company.tours, tourCase.tourId);
  const zone = byId(company.zones, tourCase.zoneId);
  return {
    id: tourCase.id,
    tour_id: tour.id,
    name: tour.name,
    created: tourCase.created,
    zone: { id: zone.id, name: zone.name },
    tourPointCases: tourCase.points.map(({ id, tourPointId, visited, created }) => {
      // Two ids are in play: the outer one belongs to the point in this walk and is used for
      // visits, the one in tourPoint to the plan.
      const point = byId(tour.points, tourPointId);
      const checkpoint = byId(company.checkpoints, point.checkpointId);
      return { id, visited, created, tourPoint: { id: point.id }, scannable: scannable(company, checkpoint) };
    }),
  };
}

/** When a tour was begun. */
export function timesWalked(company: Company, tourId: number): string[] {
  // The status is not looked at, so an aborted walk counts as well. The schedule takes these times
  // as the ones when the tour was done.
  return company.tourCases.filter((one) => one.tourId === tourId).map(({ created }) => created);
}

/** A walk as its site lists it: with who walks it, and his breaks. */
export function resumableTourCase(company: Company, tourCase: TourCase) {
  // Taking the zone out under an unused name only serves to leave it out of the record.
  const { zone: _zone, ...record } = tourCaseRecord(company, tourCase);
  return { ...record, user: person(byId(company.users, tourCase.userId)), breaks: tourCase.breaks };
}

/** The user's own walks: those that go on, or all. Those of others are for the portal. */
function listTourCases({ company, user, query }: Call) {
  // A request without a userId is refused too, since undefined is not the user's id.
  if (query.number('userId') !== user.id) throw new Refusal('NOT_ALLOWED');
  // Status 50 leaves out paused, finished and aborted walks; another number, or none, gives them
  // all.
  const onlyStarted = query.number('status') === STARTED;
  return company.tourCases
    .filter((one) => one.userId === user.id && (!onlyStarted || one.status === 'started'))
    .map((one) => tourCaseRecord(company, one));
}

function startTour({ company, user, body, time }: Call) {
  const tour = byId(company.tours, body.number('tourId'));
  const zoneId = Fields.needed('zoneId', body.number('zoneId'));
  // Both the user and the tour must have the site: with a tour at 11 and 12 and a user with 12 and
  // 13, only 12 will do.
  if (!user.zoneIds.includes(zoneId) || !tour.zoneIds.includes(zoneId)) throw new Refusal('NOT_ALLOWED');
  // The points are those the tour has now; one that is added to it later does not become part of
  // this walk.
  const tourCase: TourCase = {
    id: company.createId(),
    tourId: tour.id,
    zoneId,
    userId: user.id,
    status: 'started',
    created: time,
    breaks: [],
    points: tour.points.map((point) => ({ id: company.createId(), tourPointId: point.id, visited: false })),
  };
  company.tourCases.push(tourCase);
  // The whole record goes back with the id, because visits need the new ids of the points.
  return { createId: tourCase.id, ...tourCaseRecord(company, tourCase) };
}

/** Also a colleague at the site may go on with a walk: the site offers it to him. */
function sharedTourCase(call: Call): TourCase {
  const tourCase = byId(call.company.tourCases, call.id('tourCaseId'));
  const { id, zoneIds } = call.user;
  // Either is enough: having started the walk, or having its site.
  if (tourCase.userId !== id && !zoneIds.includes(tourCase.zoneId)) throw new Refusal('NOT_ALLOWED');
  return tourCase;
}

/** The first visit counts; a phone that missed the answer sends it again. */
function visit(call: Call): null {
  const tourCase = sharedTourCase(call);
  const point = byId(tourCase.points, call.id('tourPointCaseId'));
  if (point.visited) return null;
  Object.assign(point, { visited: true, created: call.time, position: call.body.record('position') });
  // This comes after the point is marked, so that it counts itself: with two of three points
  // visited before, the third makes the walk finished, even if it was paused.
  if (tourCase.points.every(({ visited }) => visited)) tourCase.status = 'finished';
  return null;
}

function visitWithPhoto(call: Call): null {
  // This stands before the visit so that, if it throws for want of a file, the point is not yet
  // marked as visited.
  const photo = Fields.needed('file', call.files.at(0));
  visit(call);
  // visit returns early for a point that was visited before, but a photo is still added if there
  // is none. The first photo stays.
  byId(sharedTourCase(call).points, call.id('tourPointCaseId')).photo ??= photo;
  return null;
}

function changeTourCase(call: Call): null {
  const { body, time } = call;
  const tourCase = sharedTourCase(call);
  // A break without an end is the running one. There is at most one, since a pause adds none while
  // another runs.
  const runningBreak = tourCase.breaks.find((one) => !one.end);
  switch (body.text('operation')) {
    case 'pause':
      tourCase.status = 'paused';
      // A repeated pause keeps the start of the first.
      if (!runningBreak) tourCase.breaks.push({ start: time });
      return null;
    case 'resume':
      tourCase.status = 'started';
      // Without a running break, resuming only sets the status.
      if (runningBreak) runningBreak.end = time;
      return null;
    case 'abort':
      tourCase.status = 'aborted';
      tourCase.reason = body.text('reason');
      tourCase.notes = body.text('notes');
      return null;
    default:
      // An unknown or absent operation ends here before anything has been changed.
      throw new Refusal('INVALID_REQUEST', 'operation');
  }
}
