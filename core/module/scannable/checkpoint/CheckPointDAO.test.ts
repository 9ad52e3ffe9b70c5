/*
 * Checks that a missing checkpoint, and its return, is known wherever the phone shows it and
 * reaches the server in the right order. The first test replaces `Http` and looks only at the
 * requests of one scan. The others work against a test server from `startWork` to `endWork`,
 * change marks through `CheckPointDAO` and `TourPointDAO` in turn, and compare the objects of the
 * site with those of its tours or walks.
 */
import { TestBed } from '@angular/core/testing';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import type { Tour } from 'core/module/task/tour/Tour';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { TourPointDAO } from 'core/module/task/tour/TourPointDAO';
import { endWork, PATIENCE, restart, startWork } from 'core/module/testing/guardAtWork';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { Http } from 'core/utils/http/Http';
import type { RequestOptions } from 'core/utils/http/HTTPReqOptions';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';

/**
 * Ids of two checkpoints at site 11; the first is also reached through tour point 3012.
 */
const [FIRE_PANEL, HIGH_RACK] = [1102, 1104];

it.each([
  { what: 'A tag that is there again', Kind: Tag, isAutomated: undefined },
  { what: 'A beacon that is heard again, which is no sign of life of the guard,', Kind: Beacon, isAutomated: true },
])('$what is reported with its scan', async ({ Kind, isAutomated }) => {
  const sent: string[] = [];
  // Stands in for both `post` and `put`. Of each address only the part after the last slash is
  // kept: 'checkpoint/7' becomes '7'.
  const send = (url: string, _data: object, options: RequestOptions) => {
    sent.push(url.replace(/.*\//, ''));
    // Holds for the report and for the scan: both must say whether the phone acted by itself.
    expect(options.isAutomated).toBe(isAutomated);
    return Promise.resolve({});
  };
  TestBed.configureTestingModule({
    providers: [
      ...testStorage({ user: () => ({ id: 101 }) }),
      { provide: CURRENT_ZONE, useValue: { getCurrent: () => undefined } },
      { provide: Http, useValue: { post: send, put: send } },
    ],
  });
  const checkpoint = new Kind({ id: 7, classifier: 'C4:01', markedForReplacement: { remarks: 'Silent' } });
  await service(CheckPointDAO).scan(checkpoint);
  // The report that it works again goes out before the scan, and the mark is gone from the object
  // itself.
  expect([sent, checkpoint.markedForReplacement]).toEqual([['7', 'checkpointcases'], undefined]);
});

it('A checkpoint is missing, or there again, at its site and on its tours, and the server hears of it once', async () => {
  const server = await startWork();
  // A canceller that never settles, so the load is never cancelled.
  await service(ZoneDAO).get({ id: 11 }, new Promise(() => undefined));
  // Looked up anew at each call, since after a restart the current site may consist of other
  // objects than before.
  const objects = (id: number) => {
    const { checkpoints, tours } = service(ZoneDAO).getCurrent()!;
    const onSite = checkpoints.find((one) => one.id === id)!;
    const point = (tours!.tasks[0] as Tour).tourpoints.find(({ checkpoint }) => checkpoint!.id === id)!;
    return { onSite, point };
  };
  // Remarks of the object on the site first, then of the one on the tour. Both must agree after
  // each step, whichever DAO made the change.
  const marks = (id: number) => {
    const { onSite, point } = objects(id);
    return [onSite, point.checkpoint].map((one) => one!.markedForReplacement?.remarks);
  };
  const [checkpoints, points] = [service(CheckPointDAO), service(TourPointDAO)];

  await checkpoints.markForReplacement(objects(FIRE_PANEL).onSite, 'Torn off');
  expect(marks(FIRE_PANEL)).toEqual(['Torn off', 'Torn off']);
  await points.markAsWorking(objects(FIRE_PANEL).point);
  expect(marks(FIRE_PANEL)).toEqual([undefined, undefined]);
  await points.markForReplacement(objects(FIRE_PANEL).point, 'Again');
  await checkpoints.markForReplacement(objects(HIGH_RACK).onSite, 'Silent');
  // The marks must outlast a restart of the app, not just live in the objects at hand.
  await restart();
  expect([FIRE_PANEL, HIGH_RACK].map(marks)).toEqual([
    ['Again', 'Again'],
    ['Silent', 'Silent'],
  ]);
  await checkpoints.scan(objects(FIRE_PANEL).onSite);
  // This object carries no mark of its own. That the beacon was missing can only be learned from
  // the objects of the site with the same id.
  await checkpoints.scan(new Beacon({ id: HIGH_RACK, classifier: 'C4:7C:8D:1A:20:01' })); // from the list of the user's beacons
  expect([FIRE_PANEL, HIGH_RACK].flatMap(marks)).toEqual([undefined, undefined, undefined, undefined]);

  // Scans are posted, so filtering by PUT leaves just the reports.
  const sent = () => server.requests.filter(({ method }) => method === 'PUT').map(({ route }) => route.split('?')[0]);
  // One report per change, under the route of the DAO that was called: a mark set through the site
  // sends none for the tour point as well. The last two come from the scans.
  const all = [
    'checkpoint/1102',
    'tourpoint/3012',
    'tourpoint/3012',
    'checkpoint/1104',
    'checkpoint/1102',
    'checkpoint/1104',
  ];
  await vi.waitFor(() => expect(sent()).toEqual(all), PATIENCE);
  await endWork(server);
});

it.each(['at its site and there again on tour', 'on tour and there again at its site'])(
  'A checkpoint that was missing %s is there, also when the server had trouble with the first report',
  async (where) => {
    const server = await startWork();
    const { checkpoints, tours } = await service(ZoneDAO).get({ id: 11 }, new Promise(() => undefined));
    const onSite = checkpoints.find(({ id }) => id === FIRE_PANEL)!;
    const onTour = (tours!.tasks[0] as Tour).tourpoints.find(({ checkpoint }) => checkpoint!.id === FIRE_PANEL)!;

    // Fails the first report once, so that it has to be sent again while the second one is already
    // waiting.
    server.fail({ kind: 'internalError', method: 'PUT', times: 1 });
    if (where.startsWith('on tour')) {
      await service(TourPointDAO).markForReplacement(onTour, 'Torn off');
      await service(CheckPointDAO).scan(onSite);
    } else {
      await service(CheckPointDAO).markForReplacement(onSite, 'Torn off');
      await service(TourPointDAO).markAsWorking(onTour);
    }
    // Leaves out the attempt that failed; two requests must remain, one for each report.
    const done = () => server.requests.filter(({ method, status }) => method === 'PUT' && status === 100);
    await vi.waitFor(() => expect(done()).toHaveLength(2), PATIENCE);
    // The order has to survive the second attempt. The other way round, the server would end with
    // a missing checkpoint that is in fact there.
    expect(done().map(({ body }) => body['markedForReplacement'])).toEqual([true, false]);
    await endWork(server);
  },
);

it('A checkpoint is missing, or there again, also on a walk whose tour has left the site', async () => {
  const server = await startWork();
  const created = new Date().toISOString();
  // The walk refers to tour point 3012, whose checkpoint is the fire panel.
  const points = [{ id: 1, tourPointId: 3012, visited: false }];
  const walk = { id: 3999, tourId: 301, zoneId: 11, userId: 101, status: 'paused' as const, created, points };
  // Swaps all walks of the test server for this one, within the same array. Its break has a start
  // but no end, which fits the status 'paused'.
  server.company.tourCases.splice(0, Infinity, { ...walk, breaks: [{ start: created }] });
  // With no site left, the tour is not found through the site's tours; its points can be reached
  // only through the walk.
  server.company.tours.find(({ id }) => id === walk.tourId)!.zoneIds = [];
  await service(ZoneDAO).get({ id: 11 }, new Promise(() => undefined));

  // Takes the point from `cases` instead of `tours`, as the tour itself is no longer at the site.
  const objects = () => {
    const { checkpoints, tours } = service(ZoneDAO).getCurrent()!;
    const point = (tours!.cases[0] as TourCase).tourPointCases![0].tourPoint!;
    return { onSite: checkpoints.find(({ id }) => id === FIRE_PANEL)!, point };
  };
  const marks = () => [objects().onSite, objects().point.checkpoint!].map((one) => one.markedForReplacement?.remarks);
  await service(TourPointDAO).markForReplacement(objects().point, 'Torn off');
  // After the restart the mark must be back on both objects, also on the one inside the walk.
  await restart();
  expect(marks()).toEqual(['Torn off', 'Torn off']);
  // Scanning the object of the site has to clear the mark on the walk too.
  await service(CheckPointDAO).scan(objects().onSite);
  expect(marks()).toEqual([undefined, undefined]);
  await endWork(server);
});
