/*
 * Answers with the sites that a user is assigned to, or with one of them in full. For the full
 * one, visibleZone first refuses a site that is not the user's; then the company's records with
 * that zoneId are gathered and handed to the record builders of the other route modules. Tours
 * reach further: their points may lead to checkpoints at other sites, and toursOf adds those sites
 * too.
 */
import { byId, type Company } from 'server/company/Company';
import type { Call } from 'server/http/Call';
import type { Route } from 'server/http/Route';
import { scannable } from 'server/routes/checkpoints';
import { fileRecord } from 'server/routes/files';
import { openJobCase } from 'server/routes/jobCases';
import { jobRecord } from 'server/routes/jobRecord';
import { keyRecords } from 'server/routes/keys';
import { siteClock } from 'server/routes/siteTime';
import { resumableTourCase, timesWalked } from 'server/routes/tourCases';
import { visibleZone } from 'server/routes/visibleZone';
import { ruleOf, windowsOf } from 'server/routes/windows';

export const zoneRoutes: Route[] = [
  { method: 'GET', path: 'zones', handle: listZones },
  { method: 'GET', path: 'zone/:zoneId', handle: openZone },
];

function listZones({ company, user }: Call) {
  return company.zones
    .filter(({ id }) => user.zoneIds.includes(id))
    .map(({ id, name, street, zip, city, customerId }) => {
      return { id, name, street, zip, city, customerName: byId(company.customers, customerId).name };
    });
}

/** A site with everything that a guard does there. */
function openZone(call: Call) {
  const { company, server } = call;
  const zone = visibleZone(call, call.id('zoneId'));
  // Takes the position out of the answer, and customerId as well, since the whole customer goes in
  // instead.
  const { customerId, latitude: _latitude, longitude: _longitude, ...site } = zone;
  const here = <T extends { zoneId: number }>(records: T[]) => records.filter(({ zoneId }) => zoneId === zone.id);
  // Job and record stay paired: the record goes out, but the jobs are sorted below by the
  // checkpointId of the job.
  const jobs = here(company.jobs).map((job) => ({ job, record: jobRecord(company, job, server.now()) }));
  const checkpoints = here(company.checkpoints).map((checkpoint) => {
    // Jobs of a checkpoint are told here; the site's own list takes those without one, so none is
    // told twice.
    return {
      ...withoutPlace(scannable(company, checkpoint)),
      jobs: jobs.filter(({ job }) => job.checkpointId === checkpoint.id).map(({ record }) => record),
    };
  });
  return {
    ...site,
    customer: byId(company.customers, customerId),
    jobs: jobs.filter(({ job }) => !job.checkpointId).map(({ record }) => record),
    checkpoints,
    tours: toursOf(company, zone.id, server.now()),
    jobcases: here(company.jobCases)
      .filter(({ status, formCase }) => status === 'open' && formCase)
      .map((jobCase) => openJobCase(company, jobCase)),
    tourcases: here(company.tourCases)
      .filter(({ status }) => status === 'started' || status === 'paused')
      .map((tourCase) => resumableTourCase(company, tourCase)),
    keys: keyRecords(company, here(company.keys)),
    files: company.files.filter((file) => file.zoneId === zone.id).map(fileRecord),
    timetrack: siteClock(call, zone.id).runningRecord(),
    occurrencetypes: company.incidentTypes.map(({ formId, ...type }) => {
      // A type whose formId matches no form goes out without form_id and form_name, as spreading
      // undefined adds nothing.
      const form = company.forms.find(({ id }) => id === formId);
      return { ...type, ...(form && { form_id: form.id, form_name: form.name }) };
    }),
  };
}

/** The tours of a site, and the places that they lead to. */
function toursOf(company: Company, zoneId: number, now: number) {
  const tours = company.tours.filter(({ zoneIds }) => zoneIds.includes(zoneId));
  // Tours may share a checkpoint. Filtering the company's checkpoints by this Set gives each of
  // them once, however many points name it.
  const checkpointIds = new Set(tours.flatMap(({ points }) => points.map(({ checkpointId }) => checkpointId)));
  const checkpoints = company.checkpoints.filter(({ id }) => checkpointIds.has(id));
  // The opened site is among them even when no tour point lies there; others come in through a
  // checkpoint. If site 11 is opened and its tour has a point at site 12, both are kept.
  const zones = company.zones.filter(({ id }) => id === zoneId || checkpoints.some((one) => one.zoneId === id));
  const jobsOf = (id: number) => company.jobs.filter((job) => job.zoneId === id && !job.checkpointId);
  // Three levels: the customers of these sites, their sites, and below each site its own jobs
  // beside the checkpoints that tours lead to.
  const tree = company.customers
    .filter(({ id }) => zones.some(({ customerId }) => customerId === id))
    .map((customer) => ({
      type: 'customer',
      ...customer,
      children: zones
        .filter(({ customerId }) => customerId === customer.id)
        .map(({ id, name, gpsSettings }) => ({
          type: 'zone',
          id,
          name,
          gpsSettings,
          children: [
            ...jobsOf(id).map((job) => ({ type: 'job', id: job.id, name: job.name })),
            ...checkpoints.filter((one) => one.zoneId === id).map(({ id, name, type }) => ({ type, id, name })),
          ],
        })),
    }));
  // The routepoints of an entry name a checkpoint by its id alone; its details stand once in
  // checkpoints, for all tours together.
  return {
    tree,
    checkpoints: checkpoints.map((checkpoint) => {
      // Searched by checkpoint and not by site, so the jobs at checkpoints of other sites come
      // along.
      const jobs = company.jobs.filter((job) => job.checkpointId === checkpoint.id);
      return { ...withoutPlace(scannable(company, checkpoint)), jobs: jobs.map((job) => jobRecord(company, job, now)) };
    }),
    jobs: zones.flatMap(({ id }) => jobsOf(id)).map((job) => jobRecord(company, job, now)),
    entries: tours.map(({ zoneIds: _zoneIds, points, schedule, ...tour }) => ({
      ...tour,
      ...(schedule && {
        occurrences: windowsOf(schedule, now, timesWalked(company, tour.id)),
        scheduleRules: [ruleOf(schedule)],
      }),
      amountTourPoints: points.length,
      routepoints: points.map(({ checkpointId, ...point }) => ({ ...point, scannable: { id: checkpointId } })),
    })),
  };
}

/** Where a checkpoint is, the site or the tree tells already. */
function withoutPlace({ zone: _zone, customer: _customer, ...record }: ReturnType<typeof scannable>) {
  return record;
}
