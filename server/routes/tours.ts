/*
 * Lets supervisors set up tours and their points, and lets guards report a checkpoint that cannot
 * be scanned. The helper edit puts the same permission on its routes; only the PUT on a tour point
 * goes without, to let guards in, and checks the permission itself when a point is edited.
 * Handlers for a single tour find it through tourOf and change the stored object or its arrays in
 * place, so lookups must give them the originals and not copies.
 */
import { byId, type Company } from 'server/company/Company';
import type { Tour, TourPoint } from 'server/company/tours';
import type { Call } from 'server/http/Call';
import { Fields } from 'server/http/Fields';
import { Refusal } from 'server/http/Refusal';
import type { Route } from 'server/http/Route';
import { markForReplacement, scannable } from 'server/routes/checkpoints';

const edit = (method: Route['method'], path: string, handle: Route['handle']): Route => {
  return { method, path, permission: 'portal.tours.edit', handle };
};

/** Tours as supervisors set them up. */
export const tourRoutes: Route[] = [
  edit('GET', 'tours', ({ company, user }) => {
    // One shared site is enough, and the record then names all sites of the tour, not only the
    // shared ones.
    const isMine = ({ zoneIds }: Tour) => zoneIds.some((id) => user.zoneIds.includes(id));
    return company.tours.filter(isMine).map((tour) => tourRecord(company, tour));
  }),
  edit('GET', 'tour/:tourId', (call) => tourRecord(call.company, tourOf(call))),
  edit('POST', 'tours', createTour),
  edit('PUT', 'tour/:tourId', (call) => void Object.assign(tourOf(call), tourFields(call))),
  edit('DELETE', 'tour/:tourId', (call) => remove(call.company.tours, tourOf(call))),
  edit('POST', 'tour/:tourId/zone/:zoneId', (call) => {
    const { zoneIds } = tourOf(call);
    const zone = byId(call.company.zones, call.id('zoneId'));
    // Adding a site twice changes nothing, so the list stays without duplicates.
    if (!zoneIds.includes(zone.id)) zoneIds.push(zone.id);
  }),
  edit('DELETE', 'tour/:tourId/zone/:zoneId', (call) => {
    const tour = tourOf(call);
    // A site that the tour does not have is no error; the list then stays the same.
    tour.zoneIds = tour.zoneIds.filter((id) => id !== call.id('zoneId'));
  }),
  edit('GET', 'tourpoints', (call) => {
    // The client gets what is to be scanned in place of the bare checkpointId.
    return tourOf(call).points.map(({ checkpointId, ...point }) => {
      return { ...point, scannable: scannable(call.company, byId(call.company.checkpoints, checkpointId)) };
    });
  }),
  edit('POST', 'tourpoints', createTourPoint),
  edit('PUT', 'tourpoints/reorder', reorder),
  edit('DELETE', 'tourpoint/:tourPointId', (call) => remove(tourOf(call).points, tourPointOf(call))),
  // A guard reports here, too, that a checkpoint cannot be scanned.
  { method: 'PUT', path: 'tourpoint/:tourPointId', handle: changeTourPoint },
];

/** Named in the address, in the query, or in the body of a new point. */
function tourOf(call: Call): Tour {
  // The slash matters: "tour/7" has the id in its path, while "tourpoint/7" and "tourpoints" do
  // not start with "tour/" and take it from the query, or else from the body.
  const id = call.route.startsWith('tour/') ? call.id('tourId') : call.query.number('tourId');
  return byId(call.company.tours, id ?? call.body.number('tourId'));
}

function tourPointOf(call: Call): TourPoint {
  // The search is within the named tour only, so a request for a point must name its tour as well.
  return byId(tourOf(call).points, call.id('tourPointId'));
}

/**
 * The schedule is taken out to keep it from the answer, and of the points only their number is
 * given.
 */
function tourRecord(company: Company, { zoneIds, points, schedule: _schedule, ...tour }: Tour) {
  const parents = zoneIds.map((zoneId) => {
    const { id, name } = byId(company.zones, zoneId);
    return { id, name };
  });
  return { ...tour, amountTourPoints: points.length, parents };
}

function tourFields({ company, body }: Call) {
  // The field holds a list in spite of its name, and anything else counts as an empty one. A
  // change must therefore send all sites, as the result replaces the tour's old list.
  const zoneIds = Array.isArray(body.all['zoneId']) ? (body.all['zoneId'] as number[]) : [];
  // Points and schedule are not among these fields, so assigning them to an existing tour leaves
  // both as they were.
  return {
    name: Fields.needed('name', body.text('name')),
    description: body.text('description') ?? '',
    make_flexible_order_required: body.flag('make_flexible_order_required'),
    zoneIds: zoneIds.map((id) => byId(company.zones, id).id),
  };
}

function createTour(call: Call): { createId: number } {
  const id = call.company.createId();
  call.company.tours.push({ id, ...tourFields(call), points: [] });
  return { createId: id };
}

function tourPointFields({ body }: Call) {
  // The body says prev where the stored point says previous; without directions both texts are
  // blank.
  const { next, prev } = body.record('directions') ?? {};
  const text = (value: unknown) => (typeof value === 'string' ? value : '');
  return {
    name: Fields.needed('name', body.text('name')),
    description: body.text('description') ?? '',
    flexibleOrder: body.flag('flexibleOrder'),
    directions: { next: text(next), previous: text(prev) },
  };
}

function createTourPoint(call: Call): { createId: number } {
  const checkpointId = byId(call.company.checkpoints, call.body.number('checkpointId')).id;
  const id = call.company.createId();
  // A new point goes to the end of the tour; reorder can move it from there.
  tourOf(call).points.push({ id, checkpointId, ...tourPointFields(call) });
  return { createId: id };
}

function changeTourPoint(call: Call): void {
  const { company, user, body } = call;
  const point = tourPointOf(call);
  // The presence of the field decides, not its value: even false leads to markForReplacement. The
  // name and other fields of the point are then left alone.
  if (body.all['markedForReplacement'] === undefined) {
    if (!user.permissions.includes('portal.tours.edit')) throw new Refusal('NOT_ALLOWED');
    Object.assign(point, tourPointFields(call));
    return;
  }
  const checkpoint = byId(company.checkpoints, point.checkpointId);
  // A report needs the site of the checkpoint itself; sharing another site of the tour is not
  // enough.
  if (!user.zoneIds.includes(checkpoint.zoneId)) throw new Refusal('NOT_ALLOWED');
  markForReplacement(call, checkpoint);
}

function reorder(call: Call): void {
  const { points } = tourOf(call);
  const ids = call.body.all['tourpoints'];
  // The list must name as many points as the tour has, and none twice. For points 1, 2 and 3, the
  // list [1, 2, 2] has the right length but only 2 different ids, and is refused.
  const isComplete = Array.isArray(ids) && ids.length === points.length && new Set(ids).size === points.length;
  if (!isComplete) throw new Refusal('INVALID_REQUEST', 'tourpoints');
  // The lookups run before splice empties the array, so they still find the old points, and if one
  // throws, the order is unchanged. The array itself stays the same, only its contents move.
  points.splice(0, points.length, ...ids.map((id) => byId(points, Number(id))));
}

function remove<T>(list: T[], item: T): void {
  // The item must be the very object in the list: for a copy indexOf gives -1, and splice would
  // then remove the last element.
  list.splice(list.indexOf(item), 1);
}
