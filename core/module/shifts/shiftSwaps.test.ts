/*
 * Runs ShiftDAO against a development server whose data the tests change directly, and checks what
 * the shared list holds after loads, swaps and applications. Each test begins with a logged-in
 * guard and a first complete load. Expectations compare three places: the list in memory, the
 * saved session and the server's own records. The last test turns to ShiftCaseMapper and needs no
 * load of its own.
 */
import { endWork, GUARD, PATIENCE, startWork } from 'core/module/testing/guardAtWork';
import type { SwapRecord } from 'core/module/shifts/ShiftBroker';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { ShiftCaseMapper } from 'core/module/shifts/ShiftCaseMapper';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { service } from 'core/utils/service';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import type { DevServer } from 'server/DevServer';

const [TOMORROW, FROM_NOWAK, FROM_YILDIZ, FREE_FOR_TWO, FREE_FOR_ONE] = [2006, 2010, 2011, 2009, 2012];
const NOWAK = { id: 103, firstName: 'Aleksandra', lastName: 'Nowak' };

describe('The shifts of a guard and his colleagues', () => {
  let server: DevServer;
  let shifts: ShiftDAO;
  // Searches anew on each call, since a load refills the list. Despite its type it gives undefined
  // for a shift that is gone, and a test below relies on that.
  const held = (id: number) => shifts.list()!.find((one) => one.id === id)!;
  // Reads the saved session instead of the memory, so it tells what a restart would find.
  const stored = async (id: number) =>
    ((await service(SessionSerializer).load())['shift'] as ShiftCase[]).find((one) => one.id === id);

  beforeEach(async () => {
    server = await startWork();
    shifts = service(ShiftDAO);
    // The others may be over, or not, by the time of day.
    server.company.shiftCases.splice(0, 5);
    // Comes after the splice, so that the list starts with just the seven shifts that remain.
    await shifts.fetchShiftCases();
  });

  afterEach(() => endWork(server));

  it('stand in one list that is filled anew: his own, those to be swapped, and the free ones', async () => {
    const list = shifts.list()!;
    const ids = [TOMORROW, 2007, 2008, FROM_NOWAK, FROM_YILDIZ, FREE_FOR_TWO, FREE_FOR_ONE];
    expect(list.map(({ id }) => id)).toEqual(ids);
    expect(held(FROM_NOWAK).swapRequest).toMatchObject({ status: 'proposed', receiver: { id: GUARD }, user: NOWAK });
    expect(held(FROM_YILDIZ).swapRequest).toMatchObject({ status: 'proposed', receiver: undefined });

    await shifts.requestSwap(held(TOMORROW), 'Umzug');
    // The very same array has to come back, because others hold on to it. The shift with the new
    // request keeps its place and does not appear twice.
    expect(await shifts.fetchShiftCases()).toBe(list);
    expect(list.map(({ id }) => id)).toEqual(ids);
    expect(held(TOMORROW).swapRequest).toMatchObject({ status: 'proposed', reason: 'Umzug' });
  });

  it('keep the newest answer when loads overlap, and the old list when one fails', async () => {
    // Slows down a single request, so the load that starts second is answered first.
    server.fail({ kind: 'delay', ms: 1500, route: 'shiftcases/exchange', times: 1 });
    const first = shifts.fetchShiftCases();
    const marketRequests = () => server.requests.filter(({ route }) => route.startsWith('shiftcases/exchange')).length;
    // The load before each test has made one such request. At two, the slow one has reached the
    // server, and only then may the data change.
    await vi.waitFor(() => expect(marketRequests()).toBe(2), PATIENCE);
    // Takes away shift 2012, the last one. Its absence below tells that the late answer of the
    // first load did not replace the newer one.
    server.company.shiftCases.pop();
    await shifts.fetchShiftCases();
    await first;
    expect(held(FREE_FOR_ONE)).toBeUndefined();

    server.fail({ kind: 'internalError', route: 'shiftcases/exchange' });
    // The other routes now have nothing to deliver either, so a shift that is still in the list
    // stems from before the failure.
    server.company.shiftCases.length = 0;
    await expect(shifts.fetchShiftCases()).rejects.toBeTruthy();
    expect(held(TOMORROW)).toBeTruthy();
  });

  it('show at once what the server has accepted, also after a restart, and nothing that it refused', async () => {
    const offered = held(TOMORROW);
    // Just one POST fails, so the same request can be repeated and succeed.
    server.fail({ kind: 'internalError', method: 'POST', times: 1 });
    await expect(shifts.requestSwap(offered, 'Umzug', NOWAK)).rejects.toBeTruthy();
    expect(offered.swapRequest).toBeUndefined();

    const request = await shifts.requestSwap(offered, 'Umzug', NOWAK);
    expect(server.company.swapRequests.at(-1)).toMatchObject({ id: request.id, toUserId: NOWAK.id, reason: 'Umzug' });
    // The session is written some time after the answer, so it is polled until the request shows
    // up.
    await vi.waitFor(async () => expect((await stored(TOMORROW))?.swapRequest).toMatchObject(request), PATIENCE);
    await shifts.deleteSwap(offered);
    expect(offered.swapRequest).toBeUndefined();
    await vi.waitFor(async () => expect((await stored(TOMORROW))?.swapRequest).toBeUndefined(), PATIENCE);

    await shifts.acceptSwap(held(FROM_NOWAK));
    await shifts.applyToSwap(held(FROM_YILDIZ));
    // Both are pending at once, without a load in between.
    expect([FROM_NOWAK, FROM_YILDIZ].map((id) => held(id).swapRequest?.status)).toEqual(['pending', 'pending']);
    await shifts.fetchShiftCases();
    // The load must confirm this and tell the two apart: shift 2010 was offered to him by name, so
    // he has accepted it and not applied, while 2011 was open to everybody.
    expect(held(FROM_NOWAK).swapRequest).toMatchObject({ status: 'pending', applied: undefined });
    expect(held(FROM_YILDIZ).swapRequest).toMatchObject({ status: 'pending', applied: true });
  });

  it('remember that he has applied, also where his application is not counted', async () => {
    for (const id of [FREE_FOR_ONE, FREE_FOR_TWO]) await shifts.applyForShiftCase(held(id));
    expect(held(FREE_FOR_ONE).applications).toHaveLength(1);
    await shifts.fetchShiftCases();
    // After the load the server's list of applications is empty for 2012 and has one entry for
    // 2009. His own application has to survive in both cases.
    expect([FREE_FOR_ONE, FREE_FOR_TWO].map((id) => held(id).applications!.length)).toEqual([0, 1]);
    for (const id of [FREE_FOR_ONE, FREE_FOR_TWO]) expect(held(id).ownApplication).toMatchObject({ status: 'pending' });
  });

  it('can be given to every colleague, but not to himself', async () => {
    const ids = (await shifts.fetchAvailableUsers()).map(({ id }) => id);
    expect(ids).toContain(NOWAK.id);
    expect(ids).not.toContain(GUARD);
  });

  // Each row adds its fields to the same open swap without a receiver. An application counts only
  // if it is the user's own: one by user 7 leaves the swap proposed.
  it.each<[string, Partial<SwapRecord>, string]>([
    ['for everybody, nobody has applied', {}, 'proposed'],
    ['for everybody, he has applied', { applications: [{ user: { id: GUARD } }] }, 'pending'],
    ['for everybody, another has applied', { applications: [{ user: { id: 7 } }] }, 'proposed'],
    ['taken over by a colleague', { toUser: NOWAK }, 'pending'],
    ['decided', { status: { label: 'ACCEPTED' } }, 'approved'],
  ])('tell how far a swap is: %s', (_case, fields, status) => {
    const time = new Date().toISOString();
    const shiftCase = { id: 1, start: time, end: time, groups: [{ id: 1, name: 'Tor', type: 'zone' }] };
    // The fields come last, so the row with ACCEPTED replaces the status PENDING.
    const mapped = service(ShiftCaseMapper).mapSwap({ id: 1, status: 'PENDING', shiftCase, ...fields });
    expect(mapped.swapRequest?.status).toBe(status);
    // The record does have a group, of the type zone, which must not turn up among the groups of
    // the shift.
    expect(mapped.shift?.groups).toEqual([]);
  });
});
