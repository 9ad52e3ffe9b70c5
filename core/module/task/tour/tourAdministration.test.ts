/*
 * Runs the administration of tours through the real DAOs and the sync service against a server
 * started in the test. A supervisor creates a tour, changes its zones and name, fills it with
 * points, reorders, edits and deletes them, and at last deletes the tour. Checks look either at
 * what the DAOs read back or straight into the server's company data. The steps build on each
 * other, so their order can't be changed.
 */
import { TestBed } from '@angular/core/testing';
import { Tour } from 'core/module/task/tour/Tour';
import { TourDAO } from 'core/module/task/tour/TourDAO';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import { TourPointDAO } from 'core/module/task/tour/TourPointDAO';
import { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import { registerDataClasses } from 'core/start/models';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { testStorage } from 'core/utils/storage/testing/storage';
import { startSyncService } from 'core/utils/sync/SyncService';
import { registerSyncStores } from 'core/utils/sync/syncStores';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';
import { createServer } from 'server/createServer';

const SUPERVISOR = 102;
const [WAREHOUSE, HALL] = [11, 12];

it('a supervisor sets up a tour with its points, and guards tell which of them are gone', async () => {
  localStorage.clear();
  registerDataClasses();
  registerSyncStores();
  const user = () => new User({ id: SUPERVISOR });
  // There is no current zone here: the tour's zones come from the draft and the calls below, not
  // from where the user is.
  const zone = { getCurrent: () => null, update: () => Promise.resolve() };
  TestBed.configureTestingModule({
    providers: [
      ...testStorage({ user }),
      { provide: CURRENT_ZONE, useValue: zone },
      { provide: UserDAO, useValue: { getCurrent: user } },
    ],
  });
  const server = await createServer();
  // The stage has to point to the test server before the token is set and syncing starts. The
  // short resyncTime keeps the waiting for synced changes brief.
  Object.assign(service(Config).stage, { api: `${await server.listen()}/api/`, resyncTime: 50 });
  service(TokenSessionStorage).setToken(server.sessions.open(SUPERVISOR));
  startSyncService();
  service(HookService).execute('LOGIN_VALID');
  const [tours, points] = [service(TourDAO), service(TourPointDAO)];

  const draft = new Tour({
    name: 'Doors',
    requiredFlexibleOrder: true,
    assignment: { zones: [{ id: HALL }], checkpoints: [] },
  });
  const { createId: id } = (await tours.create(draft)).data.result;
  // A function, not a value, because it has to search the server's tours anew at each check. After
  // the deletion it finds nothing and gives undefined.
  const stored = () => server.company.tours.find((tour) => tour.id === id)!;
  const tour = await tours.get(new Tour({ id }));
  expect(tour).toMatchObject({ name: 'Doors', amountTourPoints: 0, assignment: { zones: [{ id: HALL }] } });
  await tours.addZone(tour, { id: WAREHOUSE });
  await tours.deleteZone(tour, { id: HALL });
  // The tour began with zone 12; adding 11 and deleting 12 leaves [11]. The flag set as
  // requiredFlexibleOrder in the draft is stored on the server under another name.
  expect(stored()).toMatchObject({ zoneIds: [WAREHOUSE], make_flexible_order_required: true });
  tour.name = 'All doors';
  await tours.edit(tour);
  expect((await tours.list()).map(({ name }) => name)).toContain('All doors');

  const night = await points.list(new Tour({ id: 301 }));
  // Takes the first two points of tour 301 as templates: each gets the new tour as its owner and
  // is then created there. One at a time, so that their order in the new tour is certain.
  for (const point of night.slice(0, 2)) await points.create(Object.assign(point, { tour }));
  const list = async () => (await points.list(tour)).map((point) => Object.assign(point, { tour }));
  // The list comes in order of creation, so gate is the first template and panel the second. The
  // list helper sets the tour on each point again, as the later calls work on these objects.
  let [gate, panel] = await list();
  expect(gate).toMatchObject({
    name: 'Haupttor',
    checkpoint: { id: 1101 },
    directions: { next: night[0].directions.next },
  });
  await points.reorder(tour, [panel, gate]);
  await points.edit(Object.assign(gate, { name: 'Gate', directions: { previous: 'Stairs' } }));
  // Read again from the server with the names swapped: after the reorder panel is first and gate
  // second. This shows that the edit of gate did not undo the new order.
  [panel, gate] = await list();
  expect([panel.name, gate.name, gate.directions.previous]).toEqual(['Brandmeldezentrale', 'Gate', 'Stairs']);
  await points.delete(panel);
  expect(await list()).toHaveLength(1);

  const checkpoint = server.company.checkpoints.find((one) => one.id === 1101)!;
  // The mark is not on the server at once when the DAO call resolves, so the check is repeated
  // until it passes or the time is up. Called without remarks, it waits until no remarks are left.
  const isMarked = (remarks?: string) =>
    vi.waitFor(() => expect(checkpoint.markedForReplacement?.remarks).toBe(remarks), { timeout: 60_000 });
  await points.markForReplacement(gate, 'Torn off');
  await isMarked('Torn off');
  await points.markAsWorking(gate);
  await isMarked();
  // A copy of the point without its tour. Nothing is checked afterwards; the step passes as long
  // as the call does not reject.
  await points.markAsWorking({ ...gate, tour: undefined } as TourPoint); // nobody could be told

  await tours.delete(tour);
  expect(stored()).toBeUndefined();
  // Resets the app before the server closes, so that the server is still there while the app shuts
  // down its work.
  service(HookService).execute('RESET_APP');
  await server.close();
});
