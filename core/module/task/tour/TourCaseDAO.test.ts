/*
 * Runs a guard's walks against a development server that can be made to fail, and compares what
 * the phone shows with what the server finally holds. In the first group the warehouse is opened
 * before each test, which then acts through TourCaseDAO and TourPointCaseDAO and waits until the
 * queued requests have changed the server's records. Just the date is faked, so timers and the
 * polling of vi.waitFor run in real time while a test sets the hour of its steps. The last test
 * goes without a server and resolves queued visits by hand.
 */
import { TestBed } from '@angular/core/testing';
import { endWork, GUARD, PATIENCE, startWork } from 'core/module/testing/guardAtWork';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { MarkTourPointCaseTicketLineSpot } from 'core/module/task/tour/MarkTourPointCaseTicketLineSpot';
import { Tour } from 'core/module/task/tour/Tour';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { TourCaseDAO } from 'core/module/task/tour/TourCaseDAO';
import { TourPoint } from 'core/module/task/tour/TourPoint';
import { TourPointCaseBroker } from 'core/module/task/tour/TourPointCaseBroker';
import { TourPointCaseDAO } from 'core/module/task/tour/TourPointCaseDAO';
import type { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { ZoneSyncService } from 'core/module/zone/ZoneSyncService';
import { Position } from 'core/utils/geolocation/Position';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';
import { SyncService } from 'core/utils/sync/SyncService';
import type { DevServer } from 'server/DevServer';

const WAREHOUSE = 11;
/**
 * Has no zone letter: clock() appends the Z, and minute() in the first test cuts its result to the
 * same 19 characters, so at(5) is '2026-03-02T22:05:00' on both sides.
 */
const at = (minute: number) => `2026-03-02T22:${String(minute).padStart(2, '0')}:00`;
/**
 * Stays pending, so nothing that waits for it goes off during a test.
 */
const never = new Promise<never>(() => undefined);

describe('A walk', () => {
  let server: DevServer;
  let zone: Zone;

  // Evaluated anew at each call, since the records change while the queue is sent. The walk the
  // server starts with belongs to someone else and is not counted until a test gives it to the
  // guard.
  const walks = () => server.company.tourCases.filter(({ userId }) => userId === GUARD);
  const visit = (tourCase: TourCase, index: number) =>
    service(TourPointCaseDAO).markCaseAsVisited(tourCase, tourCase.tourPointCases![index]);
  const clock = (minute: number) => vi.setSystemTime(new Date(`${at(minute)}Z`));

  beforeEach(async () => {
    // Comes before startWork, so that whatever is dated while the site opens falls on minute 0.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${at(0)}Z`) });
    server = await startWork();
    zone = await service(ZoneDAO).get({ id: WAREHOUSE }, never);
  });

  afterEach(async () => {
    await endWork(server);
    vi.useRealTimers();
  });

  it('that was begun, paused and given up without a connection arrives with the time of each step', async () => {
    server.fail({ kind: 'disconnect' });
    const tourCases = service(TourCaseDAO);
    const tourCase = await tourCases.createCase(zone.tours!.tasks[0] as Tour, zone);
    // The list and the current walk hold the very object that was returned, not a copy; the steps
    // below change it in place.
    expect(zone.tours!.cases[0]).toBe(tourCase);
    expect(tourCases.getCurrent()).toBe(tourCase);

    clock(5);
    await visit(tourCase, 1);
    clock(10);
    await tourCases.pauseCase(tourCase);
    clock(20);
    await tourCases.resumeCase(tourCase);
    clock(25);
    const truckPark = tourCase.tourPointCases![4];
    truckPark.visitedPosition = new Position({ latitude: 51.3, longitude: 9.5, accuracy: 12 });
    await visit(tourCase, 4);
    clock(30);
    await tourCases.abortCase(tourCase, 'Emergency', '');
    expect(tourCases.getCurrent()).toBeUndefined();
    // Nothing has arrived although the calls above resolved: they wait for the queue, not for the
    // server.
    expect(walks()).toEqual([]);

    clock(59);
    // One that was on its way while the clock jumped is not to get through.
    const tries = server.requests.length;
    await vi.waitFor(() => expect(server.requests.length).toBeGreaterThan(tries + 1), PATIENCE);
    server.recover();
    service(SyncService).startSyncing(true);
    await vi.waitFor(() => expect(walks()[0]?.status).toBe('aborted'), PATIENCE);
    const [{ created, breaks, reason, notes, points }] = walks();
    // The date stands still in between, while the phone's steady clock goes on.
    const minute = (time?: string) =>
      time && new Date(Math.round(Date.parse(time) / 60_000) * 60_000).toISOString().slice(0, 19);
    // Sent at minute 59, yet dated 0, 10 and 20. Dated on arrival, all three would read 59.
    expect([created, breaks[0].start, breaks[0].end].map(minute)).toEqual([at(0), at(10), at(20)]);
    expect(points.map((point) => minute(point.created))).toEqual([undefined, at(5), undefined, undefined, at(25)]);
    expect(points[4].position).toEqual({ latitude: 51.3, longitude: 9.5, accuracy: 12, offset: 0 });
    // The empty notes given to abortCase are left out rather than sent as ''.
    expect([reason, notes]).toEqual(['Emergency', undefined]);
    // Two visits, pause, resume and abort make 5. The start goes to 'tourcases', which lacks the
    // slash of the prefix, and tries that failed are sorted out by their error.
    const ids = server.requests.filter(({ route, error }) => route.startsWith('tourcase/') && !error);
    expect(ids).toHaveLength(5);
  });

  it('that the server knows goes on without waiting for anything', async () => {
    const mine = server.company.tourCases[0];
    mine.userId = GUARD;
    // This walk came with the site, so it has the server's id and no ticket, and its requests need
    // not wait for a start.
    const tourCase = zone.tours!.cases[0] as TourCase;
    await service(TourCaseDAO).resumeCase(tourCase);
    await visit(tourCase, 2);
    await vi.waitFor(() => expect(mine.points[2].visited).toBe(true), PATIENCE);
    await service(TourCaseDAO).pauseCase(tourCase);
    await vi.waitFor(() => expect(mine.status).toBe('paused'), PATIENCE);
  });

  it('is as the guard left it when he comes back to its site before the server has heard of his steps', async () => {
    vi.spyOn(service(ZoneSyncService), 'sync').mockResolvedValue(); // it would wait for the start
    // Returns the function that ends just this failure, so the start can be let through while the
    // visits still fail.
    const stumble = (route: string) => server.fail({ kind: 'internalError', method: 'POST', route });
    // Replaces zone as well; the test has to go on with the walks returned here, not with those it
    // held before.
    const comeBack = async () => {
      await service(ZoneDAO).unsetCurrent();
      zone = await service(ZoneDAO).get({ id: WAREHOUSE }, never);
      return zone.tours!.cases as TourCase[];
    };
    // One digit for each stop in the order of the tour: '11010' has the stops 0, 1 and 3 visited.
    const visited = ({ tourPointCases }: TourCase) => tourPointCases!.map((one) => (one.visited ? 1 : 0)).join('');

    const endStumble = stumble('tourcases');
    stumble('tourcase/*/tourpointcase/*');
    await visit(zone.tours!.cases[0] as TourCase, 3);
    clock(1);
    await visit(await service(TourCaseDAO).createCase(zone.tours!.tasks[0] as Tour, zone), 0);
    // The new walk comes first, with stop 0. The earlier one had 0 and 1 from the server and gains
    // 3, which the server has not accepted yet.
    expect((await comeBack()).map(visited)).toEqual(['10000', '11010']);

    endStumble();
    clock(5);
    await vi.waitFor(() => expect(walks()).toHaveLength(1), PATIENCE);
    const [begun, earlier] = await comeBack();
    // The start has been answered but its visit has not. If the walk showed up twice, once from
    // the server and once from the phone, the second entry would not be '11010'.
    expect([begun, earlier].map(visited)).toEqual(['10000', '11010']);
    await visit(begun, 2);
    await service(TourCaseDAO).abortCase(begun);
    // Stops 2 and 4 are the ones '11010' lacks, so these visits complete the earlier walk.
    for (const point of [2, 4]) await visit(earlier, point);
    expect(await comeBack()).toEqual([]); // one is over, the other complete

    server.recover();
    clock(59);
    await vi.waitFor(() => expect(walks()[0].status).toBe('aborted'), PATIENCE);
    // Stops 0 and 2 must be there as soon as the status is 'aborted': the abort was queued last
    // and must not overtake the visits.
    expect(walks()[0].points.map((point) => point.visited)).toEqual([true, false, true, false, false]);
  });

  it('is in the list of its site although the server heard of it only after it had told what is there', async () => {
    vi.spyOn(service(ZoneSyncService), 'sync').mockResolvedValue();
    const recover = server.fail({ kind: 'internalError', method: 'POST', route: 'tourcases' });
    await service(TourCaseDAO).createCase(zone.tours!.tasks[0] as Tour, zone);
    await service(ZoneDAO).unsetCurrent();
    // Lets isAsked() ignore the requests for the site that were made before this point.
    const seen = server.requests.length;
    // Holds the site's answer back for two seconds, once, which leaves time for the start to get
    // through in between.
    server.fail({ kind: 'delay', ms: 2000, route: 'zone/*', times: 1 });
    const opening = service(ZoneDAO).get({ id: WAREHOUSE }, never);
    const isAsked = () => server.requests.slice(seen).some(({ route }) => route.startsWith('zone/'));
    await vi.waitFor(() => expect(isAsked()).toBe(true), PATIENCE);
    recover();
    clock(5);
    await vi.waitFor(() => expect(walks()).toHaveLength(1), PATIENCE);
    // The walk the server began with and the new one.
    expect((await opening).tours!.cases).toHaveLength(2);
  });
});

describe('A visit that waits for the server', () => {
  const send = vi.fn(() => Promise.resolve());
  const ids = () =>
    (send.mock.calls as unknown as [{ tourPointCaseId?: number }][]).map(([one]) => one.tourPointCaseId);

  it('finds its stop also when the tour was set up anew meanwhile, and never that of another', () => {
    const broker = { markCaseAsVisited: send };
    TestBed.configureTestingModule({
      providers: [...testStorage(), { provide: TourPointCaseBroker, useValue: broker }],
    });
    // The gate is at both ends of the tour, so the checkpoint alone does not tell stop 1 from stop
    // 3.
    const [gate, park] = [new Tag({ id: 7, trackLocation: true }), new CircularGeoFence({ id: 8 })];
    const tour = new Tour({ id: 1 });
    tour.tourpoints = [gate, park, gate].map((checkpoint, index) => new TourPoint({ id: index + 1, checkpoint, tour }));
    const stop = (id: number, pointId: number, checkpointId: number) => {
      return { id, tourPoint: { id: pointId, checkPoint: { id: checkpointId } } };
    };
    // Points 1 and 3 have become 11 and 13, while 2 kept its id. Those two can be found just by
    // their checkpoint and by which of its occurrences is meant: the third spot belongs to 93, not
    // to 91.
    const created = { id: 90, tourPointCases: [stop(91, 11, 7), stop(92, 2, 8), stop(93, 13, 7)] };

    const spots = tour.tourpoints.map((tourPoint) => new MarkTourPointCaseTicketLineSpot({ tourPoint }));
    // The third spot is resolved twice and must give 93 both times, so the answer may not depend
    // on what was resolved before.
    for (const spot of [...spots, spots[2]]) void spot.resolve(created);
    expect(ids()).toEqual([91, 92, 93, 93]);
    // What is stored holds no more than what is sent.
    expect(JSON.stringify(spots[0])).not.toContain('tourpoints');
  });
});
