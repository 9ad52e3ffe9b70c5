/*
 * Runs a user's clock at a site: start, stop, breaks and the list of times. Each request makes a
 * new Clock over the company's siteTimes, bound to the user and one zone. The handlers differ in
 * where the zone comes from, which is the path, a number in the query or a filter text, but all of
 * them pass visibleZone before the clock is made.
 */
import type { Call } from 'server/http/Call';
import { Fields } from 'server/http/Fields';
import { Refusal } from 'server/http/Refusal';
import type { Route } from 'server/http/Route';
import { Clock } from 'server/routes/clock';
import { visibleZone } from 'server/routes/visibleZone';

export const siteTimeRoutes: Route[] = [
  {
    method: 'GET',
    path: 'zonetimetrack',
    handle: (call) => siteClock(call, call.query.number('zoneId')).runningRecord(),
  },
  { method: 'GET', path: 'zonetimetracks/result', handle: (call) => siteClock(call, zoneInQuery(call)).list() },
  { method: 'POST', path: 'zonetimetrack/zone/:zoneId/start', handle: (call) => named(call).start() },
  { method: 'POST', path: 'zonetimetrack/zone/:zoneId/stop', handle: (call) => named(call).stop() },
  { method: 'POST', path: 'zonetimetrack/:zoneId/break/start', handle: (call) => named(call).startBreak() },
  { method: 'POST', path: 'zonetimetrack/:zoneId/break/stop', handle: (call) => named(call).endBreak() },
];

/**
 * The zone may be undefined, since the query can lack it; visibleZone decides what becomes of
 * that, and the clock gets the id of the zone it returns.
 */
export function siteClock(call: Call, zoneId: number | undefined) {
  const { company, user } = call;
  return new Clock(call, company.siteTimes, { userId: user.id, zoneId: visibleZone(call, zoneId).id });
}

function named(call: Call) {
  return siteClock(call, call.id('zoneId'));
}

/** "zone|=|11" */
function zoneInQuery({ query }: Call): number {
  // The example splits into zone, = and 11; the middle part is skipped unread.
  const [field, , value] = Fields.needed('query', query.text('query')).split('|');
  if (field !== 'zone') throw new Refusal('INVALID_REQUEST', 'query');
  return Number(value);
}
