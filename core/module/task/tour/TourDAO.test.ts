/*
 * Checks how TourDAO and TourCaseDAO turn server records into tours and walks, without a server.
 * Before each test a site and an answer about its tours are built: tree says which site holds
 * which checkpoints and jobs, checkpoints and jobs carry the details, and entries the tours with
 * their points. A test may change that answer and then call mapped(), which resolves the points
 * against it and the site. Walks are mapped after the tours, since they look up theirs in
 * zone.tours.
 */
import { TestBed } from '@angular/core/testing';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import type { Job } from 'core/module/task/job/Job';
import { JobDAO } from 'core/module/task/job/JobDAO';
import type { JobRecord } from 'core/module/task/job/JobRecord';
import type { TaskBucket } from 'core/module/task/TaskBucket';
import type { Tour } from 'core/module/task/tour/Tour';
import type { TourCaseRecord, TourPointCaseRecord } from 'core/module/task/tour/TourCaseBroker';
import { TourCaseDAO } from 'core/module/task/tour/TourCaseDAO';
import { TourDAO } from 'core/module/task/tour/TourDAO';
import type { TourPointRecord, TourRecord, ToursRecord } from 'core/module/task/tour/TourRecord';
import { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import { Zone } from 'core/module/zone/Zone';
import { Log } from 'core/utils/log/Log';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';
import { TimerState } from 'core/utils/timer/TimerState';

/**
 * The gate belongs to the site itself, the ramp and the cold store to the hall.
 */
const GATE = 1101;
const RAMP = 1201;
const COLD_STORE = 1202;

const tag = (id: number) => ({ id, type: 'object.tag.nfc', identifier: `tag ${id}` });
const job = (id: number): JobRecord => ({ id, name: `Job ${id}` });
/**
 * The additions come last, so a test can override the scannable, for instance with null for a
 * damaged point.
 */
const point = (id: number, checkpointId: number, more?: Partial<TourPointRecord>): TourPointRecord => ({
  id,
  name: `Point ${id}`,
  scannable: { id: checkpointId },
  ...more,
});

let zone: Zone;
let tours: ToursRecord;

/**
 * Reads tours at the time of the call, so changes a test made before it count. Another call maps
 * everything anew.
 */
const mapped = () => service(TourDAO).mapTours(zone, { tours }).tasks as Tour[];
const mapOne = (record: Partial<TourRecord>) => service(TourDAO).mapTour({ id: 1, ...record }, zone);
const ids = (list: readonly { id?: number }[] | undefined) => list?.map(({ id }) => id);

/** A warehouse with its own gate and job; the tours also lead to the transshipment hall of the same customer. */
beforeEach(() => {
  localStorage.clear();
  // Storage and UserDAO are both given this function, so they agree on the user with the id 101.
  const user = () => new User({ id: 101 });
  TestBed.configureTestingModule({
    providers: [...testStorage({ user }), { provide: UserDAO, useValue: { getCurrent: user } }],
  });

  zone = new Zone({ id: 11, name: 'Warehouse' });
  // The site's own jobs and checkpoints must exist before mapTours runs, as the tours are to reuse
  // job 401 and the gate.
  zone.jobs = service(JobDAO).mapJobsOfZone({ jobs: [job(401)] }, zone);
  zone.checkpoints = service(CheckPointDAO).mapCheckPointsOfZone({ checkpoints: [tag(GATE)] }, zone);
  const leaf = (type: string) => (id: number) => ({ type, id });
  // The ramp is listed twice, the second time without site or jobs, and its jobs must survive
  // that. The gate is missing from the checkpoints, so point 2 has to fall back on the site's own
  // one. Job 405 occurs just in the ramp's record.
  tours = {
    tree: [
      {
        type: 'customer',
        id: 10,
        name: 'Hasselbach',
        children: [
          { type: 'zone', id: 11, children: [leaf('job')(401), leaf('tag.blb')(GATE)] },
          {
            type: 'zone',
            id: 12,
            name: 'Hall',
            gpsSettings: { scan: true },
            children: [leaf('job')(401), leaf('job')(403), leaf('checkpoint')(RAMP), leaf('checkpoint')(COLD_STORE)],
          },
        ],
      },
    ],
    checkpoints: [
      { ...tag(RAMP), zone: { id: 12, name: 'Hall' }, jobs: [job(401), job(405)] },
      { ...tag(COLD_STORE), jobs: [] },
      tag(RAMP),
    ],
    jobs: [job(401), job(403)],
    entries: [{ id: 301, name: 'Night', routepoints: [point(1, RAMP), point(2, GATE), point(3, COLD_STORE)] }],
  };
});

describe('The tours of a site', () => {
  it('lead through other sites of the customer', () => {
    const [{ tourpoints }] = mapped();
    const [ramp, gate, coldStore] = tourpoints.map(({ checkpoint }) => checkpoint!);
    const hall = ramp.parent as Zone;
    expect(hall).toMatchObject({ id: 12, name: 'Hall', parent: { id: 10, name: 'Hasselbach' } });
    // The record of the cold store names no site, so its parent can come from the tree alone, and
    // it must be the same object as the ramp's.
    expect(coldStore.parent).toBe(hall);
    // The ramp's record says nothing of this; the one setting in the data that can cause it is
    // scan: true at the hall.
    expect(ramp.trackLocation).toBe(true);
    expect(gate).toBe(zone.checkpoints[0]);
    expect(gate.parent).toBe(zone);
  });

  it('have checkpoints of their own also in the site itself', () => {
    // Now the answer describes the gate too, and the tour gets an object of its own instead of the
    // site's.
    tours.checkpoints!.push(tag(GATE));
    const [{ tourpoints }] = mapped();
    const gate = tourpoints[1].checkpoint!;
    expect(gate).not.toBe(zone.checkpoints[0]);
    expect(gate).toMatchObject({ id: GATE, classifier: `tag ${GATE}` });
    // On the way back the jobs of the site are there again.
    expect(gate.parent).toBe(zone);
  });

  it('share their jobs with the site', () => {
    // The job and its bucket are taken before the mapping to compare identity afterwards: the
    // tours may add places to the job but replace neither of the two.
    const own = zone.jobs!.tasks[0] as Job;
    const bucket = zone.jobs;
    const [{ tourpoints }] = mapped();
    const [ramp, , coldStore] = tourpoints.map(({ checkpoint }) => checkpoint!);
    const atRamp = ramp.jobs as TaskBucket;
    expect(atRamp.tasks[0]).toBe(own);
    expect(ids(atRamp.tasks)).toEqual([401, 405]);
    expect(atRamp.disabled).toBe(false);
    expect(coldStore.jobs).toMatchObject({ tasks: [] });
    const { jobs } = ramp.parent as Zone;
    // Job 405 is absent, as it hangs on the ramp; the tree gives the hall 401 and 403.
    expect(ids(jobs!.tasks)).toEqual([401, 403]);
    expect(jobs!.tasks[0]).toBe(own);
    expect(zone.jobs).toBe(bucket);
    // Job 401 is one object that gathers its places: the hall joins the site, and the ramp is
    // entered once in spite of its two records.
    expect([ids(own.assignment.zones), ids(own.assignment.checkpoints)]).toEqual([[11, 12], [RAMP]]);
  });

  it('go without a point whose checkpoint nobody knows', () => {
    const error = vi.spyOn(service(Log), 'error');
    tours.entries[0].routepoints!.push(point(4, 999));
    expect(ids(mapped()[0].tourpoints)).toEqual([1, 2, 3]);
    // A single message, naming checkpoint 999 and tour 301; the other three points resolve without
    // one.
    expect(error.mock.calls).toEqual([['Can not find TourPoint CheckPoint in zone: 999 of tour 301']]);
  });

  it('stay when one of them, or a point of it, is damaged', () => {
    vi.spyOn(service(Log), 'error').mockReturnValue(undefined as never);
    tours.entries[0].routepoints!.push(point(4, 0, { scannable: null }));
    // A point that is null costs tour 302 its place altogether, whereas 301 loses just the point
    // whose scannable is null.
    tours.entries.unshift({ id: 302, routepoints: [null as never] });
    expect(mapped().map(({ id, tourpoints }) => [id, ids(tourpoints)])).toEqual([[301, [1, 2, 3]]]);
  });

  it('never keep the site from opening', () => {
    const error = vi.spyOn(service(Log), 'error').mockReturnValue(undefined as never);
    expect(service(TourDAO).mapTours(zone, {}).tasks).toEqual([]);
    tours = { tree: null, entries: null } as never;
    expect(mapped()).toEqual([]);
    // Counts both calls of mapTours together: the site opens with an empty list of tours, but the
    // failures are logged.
    expect(error).toHaveBeenCalledTimes(2);
  });
});

describe('A tour', () => {
  // Durations come in minutes, as a number or as text, and become seconds: 15 gives 15 * 60 = 900.
  // With 0, with text that is no number or without a duration the flags are dropped too, so nobody
  // is held to a time that does not exist. A flag of false stays false where there is a duration.
  it.each<[Partial<TourRecord>, object]>([
    [
      { minDuration: 15, forceMinDuration: true },
      { min: { sec: 900, forceUser: true }, max: {} },
    ],
    [{ minDuration: '15', informMinDuration: true }, { min: { sec: 900, informUser: true } }],
    [{ minDuration: 0, forceMinDuration: true }, { min: { sec: undefined, forceUser: undefined } }],
    [{ minDuration: 'soon', informMinDuration: true }, { min: { sec: undefined, informUser: undefined } }],
    [{ maxDuration: 10, informMaxDuration: false }, { max: { sec: 600, informUser: false } }],
    [{ informMaxDuration: true }, { max: { sec: undefined, informUser: undefined } }],
  ])('with %j may take %j', (record, targetTime) => {
    expect(mapOne(record).targetTime).toMatchObject(targetTime);
  });

  it('counts its windows from when it was told of, now or earlier', () => {
    expect(mapOne({ timestamp: '2026-03-02T10:00:00Z' }).timestamp).toBe('2026-03-02T10:00:00Z');
    // Without a timestamp the present is taken. The window then opened 60 seconds ago and is
    // running, and an endDiff of 600,000 ms puts its end at 600 seconds.
    const tour = mapOne({ occurrences: [{ startDiff: -60_000, endDiff: 600_000, amount: 1 }] });
    expect(Date.now() - Date.parse(tour.timestamp)).toBeLessThan(60_000);
    expect(tour.occurrence?.timer).toMatchObject({ state: TimerState.STARTED, end: { sec: 600 } });
  });

  it('shows the way as plain text, and is flexible unless it says otherwise', () => {
    // The tag that is broken over two lines must go as well, while the line break outside a tag
    // stays. 'a < b' has a bracket but no tag and is kept whole.
    const directions = { next: '<b>Left</b>\nthen <br\n/>up', previous: 'a < b' };
    tours.entries[0].routepoints = [point(1, RAMP, { directions, flexibleOrder: false }), point(2, GATE)];
    const [first, second] = mapped()[0].tourpoints;
    expect(first).toMatchObject({ flexibleOrder: false, directions: { next: 'Left\nthen up', previous: 'a < b' } });
    expect(second.flexibleOrder).toBe(true);
  });
});

describe('The walks of a site', () => {
  // A stop given no time counts as not visited.
  const visit = (id: number, tourPointId: number, created?: string): TourPointCaseRecord => ({
    id,
    tourPoint: { id: tourPointId },
    scannable: tag(RAMP),
    visited: !!created,
    created,
  });
  const walk = (id: number, created: string, more?: Partial<TourCaseRecord>): TourCaseRecord => ({
    id,
    tour_id: 301,
    name: 'Night',
    created,
    user: { id: 101 },
    ...more,
  });
  const at = (hour: number) => `2026-03-02T${String(hour).padStart(2, '0')}:00:00.000Z`;
  // The result is sorted from the newest to the oldest, whatever the order of the arguments.
  const mapCases = (...tourcases: TourCaseRecord[]) => service(TourCaseDAO).mapTourCases(zone, { tourcases });

  beforeEach(() => {
    // Runs after the outer beforeEach, which has built the site and the answer; without this step
    // the walks would find no tour.
    zone.tours = service(TourDAO).mapTours(zone, { tours });
  });

  it('are the ten newest', () => {
    // The index becomes the id. Of these 12 walks those of the hours 1 and 2, which have the ids 1
    // and 2, are dropped. Ids 10 and 11 share hour 11, and the later one in the list comes first.
    const hours = [3, 1, 2, 4, 5, 6, 7, 8, 9, 10, 11, 11];
    const cases = mapCases(...hours.map((hour, index) => walk(index, at(hour))));
    expect(ids(cases)).toEqual([11, 10, 9, 8, 7, 6, 5, 4, 3, 0]);
    expect(service(TourCaseDAO).mapTourCases(zone, {})).toEqual([]);
  });

  it('go on where they were', () => {
    const tourPointCases = [visit(91, 1, at(4)), visit(92, 2, at(5)), visit(93, 3)];
    const breaks = [{ start: at(5), end: at(6) }, { start: at(7) }];
    const [one] = mapCases(walk(9, at(3), { tourPointCases, breaks }));
    const [first, second, third] = one.tourPointCases!;
    expect(one.task).toBe(zone.tours!.tasks[0]);
    expect([first.tourPoint, third.tourPoint]).toEqual([one.task!.tourpoints[0], one.task!.tourpoints[2]]);
    // The current stop is the one visited last, not the next to come.
    expect(one.currentTourPointCase).toBe(second);
    // Just the break that has ended counts: 05:00 to 06:00 is 3,600,000 ms, while the one since
    // 07:00 adds nothing.
    expect(one).toMatchObject({ visitedTourPointCasesLength: 2, breakDuration: 3_600_000, editTimestamp: at(3) });
    expect(one.user).toBeInstanceOf(User);
  });

  it('can be ended also when their tour, or a point of it, was deleted', () => {
    const warn = vi.spyOn(service(Log), 'warn');
    // Tour 301 has the points 1 to 3, so it knows neither 71 nor 72; the first walk below lacks
    // its whole tour.
    const tourPointCases = [visit(91, 71, at(4)), visit(92, 72)];
    const [deleted, changed] = mapCases(
      walk(9, at(4), { tour_id: 777, tourPointCases }),
      walk(8, at(3), { tourPointCases }),
    );
    expect(deleted.task).toMatchObject({ id: 777, name: 'Night' });
    for (const { task, tourPointCases } of [deleted, changed]) {
      expect(ids(tourPointCases)).toEqual([91, 92]);
      expect(tourPointCases!.map(({ tourPoint }) => tourPoint!.id)).toEqual([71, 72]);
      // The checkpoint can come just from the scannable sent with the stop, as no tour describes
      // this point any more.
      expect(tourPointCases![0].tourPoint).toMatchObject({ tour: task, checkpoint: { id: RAMP } });
    }
    expect(warn.mock.calls[0]).toEqual(['Tour deleted?', { tourId: 777, tourCaseId: 9 }]);
    // One warning for the missing tour leaves two, as many as the points that tour 301 lacks. The
    // replaced tour is built from the stops themselves, so it already has their points.
    expect(warn).toHaveBeenCalledTimes(3);
  });
});
