/*
 * Runs the tour and tour point editors against a development server that is started anew for each
 * test, with a supervisor's session open. The tests compare the requests that arrived, the
 * server's own records and the objects the editors were given. Several let one request fail on
 * purpose and then repeat the same call, to show what the objects keep between two tries.
 */
import { TestBed } from '@angular/core/testing';
import { TourEditor } from 'core/module/admin/tours/TourEditor';
import { TourPointEditor } from 'core/module/admin/tours/TourPointEditor';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { Tour } from 'core/module/task/tour/Tour';
import { TourDAO } from 'core/module/task/tour/TourDAO';
import { TourPoint } from 'core/module/task/tour/TourPoint';
import { TourPointDAO } from 'core/module/task/tour/TourPointDAO';
import { User } from 'core/module/user/User';
import { registerDataClasses } from 'core/start/models';
import { Config } from 'core/utils/config/Config';
import { Position } from 'core/utils/geolocation/Position';
import { service } from 'core/utils/service';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { testStorage } from 'core/utils/storage/testing/storage';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';

const SUPERVISOR = 102;
const [WAREHOUSE, HALL, HEAD_OFFICE] = [11, 12, 21];
const NIGHT_TOUR = 301;

describe('What a supervisor decides about tours', () => {
  let server: DevServer;
  // Gives the changing requests since the last call, leaving out each GET, and empties the
  // server's list. A bare call therefore serves to forget what came before.
  const sent = () =>
    server.requests.splice(0).flatMap(({ method, route }) => (method === 'GET' ? [] : [`${method} ${route}`]));

  beforeEach(async () => {
    registerDataClasses();
    TestBed.configureTestingModule({ providers: testStorage({ user: () => new User({ id: SUPERVISOR }) }) });
    server = await createServer();
    // The address is known only once the server listens, so it is set here before a test sends
    // anything. The token has to come from the sessions of this same server.
    service(Config).stage.api = `${await server.listen()}/api/`;
    service(TokenSessionStorage).setToken(server.sessions.open(SUPERVISOR));
  });
  afterEach(() => server.close());

  it('a site enters or leaves the tour with its own request, and another try sends the rest', async () => {
    const stored = server.company.tours.find(({ id }) => id === NIGHT_TOUR)!;
    stored.zoneIds = [WAREHOUSE, HALL];
    const tour = await service(TourDAO).get(new Tour({ id: NIGHT_TOUR }));
    const sites = () => tour.assignment.zones.map(({ id }) => id);
    // Against the stored zones 11 and 12 this draft keeps 12, adds 21 and drops 11.
    const draft = { name: 'Doors', zones: [{ id: HALL }, { id: HEAD_OFFICE }] };
    sent();

    // The PUT and the POST for zone 21 get through; the DELETE for zone 11 breaks off, once.
    server.failures.add({ kind: 'disconnect', method: 'DELETE', times: 1 });
    await expect(service(TourEditor).change(tour, draft)).rejects.toBeDefined();
    // The name and the added zone have been taken over, while zone 11 still stands in the tour
    // because its removal failed.
    expect([tour.name, sites()]).toEqual(['Doors', [WAREHOUSE, HALL, HEAD_OFFICE]]);
    sent();
    await service(TourEditor).change(tour, draft);
    // The PUT is repeated, as it carries the fields on each call. No POST follows: zone 21 is in
    // the tour already, so comparing the zones leaves just 11 to remove.
    expect(sent()).toEqual([`PUT tour/${NIGHT_TOUR}`, `DELETE tour/${NIGHT_TOUR}/zone/${WAREHOUSE}`]);
    expect([sites(), stored.zoneIds]).toEqual([
      [HALL, HEAD_OFFICE],
      [HALL, HEAD_OFFICE],
    ]);
  });

  // The last column is the id expected. The registered tag comes back as the checkpoint 1101; the
  // other three give a new tag without an id, since a card or a key is found but is no checkpoint.
  it.each([
    ['an unknown tag', '04D10A99', undefined],
    ['a tag', '04D10A01', 1101],
    ["somebody's card", '04A2B3C4', undefined],
    ['the tag of a key', '04E70001', undefined],
  ])('%s becomes the checkpoint of a new tour point', async (_kind, tagId, id) => {
    // Gives a key the identifier of the last row, so that this lookup finds something other than a
    // checkpoint.
    server.company.keys[0].identifier = '04E70001';
    const checkpoint = await service(TourPointEditor).checkPointOf(tagId, { id: WAREHOUSE });
    expect(checkpoint).toMatchObject({ id, classifier: tagId, parent: { id: WAREHOUSE } });
  });

  it('a tag that could not be looked up is not taken for a new one', async () => {
    server.failures.add({ kind: 'disconnect', times: 1 });
    // Were a lost connection treated like an unknown tag, the checkpoint 1101 would come back as a
    // new one without an id and be registered a second time.
    await expect(service(TourPointEditor).checkPointOf('04D10A01', { id: WAREHOUSE })).rejects.toBeDefined();
  });

  it('a tag is registered once, under the name of its tour point', async () => {
    const checkpoint = new Tag({ classifier: '04D10A99', parent: { id: WAREHOUSE } });
    const point = new TourPoint({ name: 'Cellar', checkpoint, tour: new Tour({ id: NIGHT_TOUR }) });
    // The checkpoint is registered and gets its id; the tour point after it fails once.
    server.failures.add({ kind: 'disconnect', route: 'tourpoints', times: 1 });
    await expect(service(TourPointEditor).create(point)).rejects.toBeDefined();
    await service(TourPointEditor).create(point);
    // One registration for two tries: the second finds the id in the checkpoint and goes on to the
    // point at once.
    expect(sent()).toEqual(['POST checkpoints', 'POST tourpoints', 'POST tourpoints']);
    expect(server.company.checkpoints.at(-1)).toMatchObject({ name: 'Cellar', identifier: '04D10A99' });
    expect(server.company.tours[0].points.at(-1)).toMatchObject({ name: 'Cellar', checkpointId: checkpoint.id });
  });

  it('a tour point shows its new name and its old place, until the place has arrived', async () => {
    const tour = new Tour({ id: NIGHT_TOUR });
    const points = await service(TourPointDAO).list(tour);
    const point = Object.assign(
      points.find(({ checkpoint }) => checkpoint instanceof CircularGeoFence)!,
      { tour },
    );
    // A copy with another name, so the point itself keeps the old one until the editor writes it.
    const draft = new TourPoint({ ...point, name: 'Lorries' });
    const place = new Position({ latitude: 51, longitude: 9, accuracy: 90 });
    // Hits the request for the place, which comes second; the edit of the name before it gets
    // through.
    server.failures.add({ kind: 'disconnect', route: 'checkpoint/*', times: 1 });
    await expect(service(TourPointEditor).change(point, draft, place)).rejects.toBeDefined();
    expect(point).toMatchObject({ name: 'Lorries', checkpoint: { latitude: 51.3069, radius: 40 } });
    await service(TourPointEditor).change(point, draft, place);
    // The accuracy of 90 has become the radius, here and on the server.
    expect(point.checkpoint).toMatchObject({ latitude: 51, longitude: 9, radius: 90 });
    expect(server.company.checkpoints.find(({ id }) => id === point.checkpoint!.id)).toMatchObject({ radius: 90 });
  });
});
