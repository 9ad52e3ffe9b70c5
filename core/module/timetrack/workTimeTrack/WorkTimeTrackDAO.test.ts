/*
 * Runs WorkTimeTrackDAO against a development server that is started anew for each test, with a
 * login, a shift and the sync queue in place. The tests make chosen requests fail and then compare
 * what the phone believes, in the user's timeTrack and the shift's started flag, with what the
 * server has clocked. Calls with a canceller reject when they fail, while calls without one take
 * effect on the phone and arrive later. Requests take real time here, so results are waited for
 * and not stepped to with fake timers.
 */
import { TestBed } from '@angular/core/testing';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { ShiftCaseMapper } from 'core/module/shifts/ShiftCaseMapper';
import { ShiftSessionStorage } from 'core/module/shifts/ShiftSessionStorage';
import { WorkTimeTrackDAO } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackDAO';
import type { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import { UserSessionStorage } from 'core/module/user/UserSessionStorage';
import { registerDataClasses } from 'core/start/models';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { testStorage } from 'core/utils/storage/testing/storage';
import { registerSyncStores } from 'core/utils/sync/syncStores';
import { startSyncService, SyncService } from 'core/utils/sync/SyncService';
import { CURRENT_USER } from 'core/utils/tokens/CURRENT_USER';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import type { Failure } from 'server/http/Failures';

const HOUR = 3_600_000;
/**
 * An upper limit only: a wait ends as soon as its check passes.
 */
const PATIENCE = { timeout: 60_000 };

let server: DevServer;
let user: User;
let shift: ShiftCase;
let times: WorkTimeTrackDAO;

/**
 * As a canceller it makes the request go out at once and never calls it off.
 */
const never = () => new Promise<void>(() => undefined);
/**
 * Leaves out entries with ids up to 100000; the tests count on an empty list until their first
 * start arrives.
 */
const clocked = () => server.company.workTimes.filter(({ id }) => id > 100_000);

beforeEach(async () => {
  registerDataClasses();
  registerSyncStores();
  // useExisting makes the token give the same UserDAO that logs in below, not a second one.
  TestBed.configureTestingModule({ providers: [...testStorage(), { provide: CURRENT_USER, useExisting: UserDAO }] });
  server = await createServer();
  // The address is known only once the server listens, so it is set here, ahead of the login.
  Object.assign(service(Config).stage, { api: `${await server.listen()}/api/`, resyncTime: 50 });
  startSyncService();

  const credentials = { username: 'guard', password: 'guard' };
  await service(UserDAO).login(credentials);
  user = await service(UserDAO).get(credentials);
  await service(UserSessionStorage).set(user);
  // From an hour ago to an hour ahead, so the shift covers the present and can be started.
  const [start, end] = [-1, 1].map((hours) => new Date(Date.now() + hours * HOUR).toISOString());
  shift = service(ShiftCaseMapper).map({ id: 1, start, end, assigned: [{ id: user.id }] });
  await service(ShiftSessionStorage).set([shift]);
  // The user and the shift are stored before the hook tells its listeners of the login.
  service(HookService).execute('LOGIN_VALID');
  times = service(WorkTimeTrackDAO);
});

afterEach(async () => {
  service(HookService).execute('RESET_APP');
  await server.close();
});

describe('The work time', () => {
  it('is clocked without a connection, arrives in its order, and is there after a restart', async () => {
    // Without a number of times the failure lasts until mend is called.
    const mend = server.fail({ kind: 'disconnect' });
    await times.start();
    const track = user.timeTrack!;
    // The time runs and the shift has started on the phone, though no request has got through.
    expect([user.timeTrack, shift.started, track.shiftCases]).toEqual([track, true, [shift]]);
    await times.pause();
    // Thrown at once and not through the promise, so a plain toThrow can catch it.
    expect(() => times.pause()).toThrow('Already paused');
    await times.resume();
    expect(clocked()).toEqual([]);
    // Loads the session as a restart would, and repeats that until the latest state has been
    // written. The durations and the paused flag are worked out anew on the loaded copy.
    await vi.waitFor(async () => {
      const { user: stored } = (await service(SessionSerializer).load()) as { user: User };
      stored.timeTrack!.updateWorkTimeDuration();
      expect(stored.timeTrack).toMatchObject({ start: track.start, paused: false, breaks: [{}] });
    }, PATIENCE);

    await times.stop();
    expect([user.timeTrack, shift.started]).toEqual([null, undefined]);
    mend();
    await vi.waitFor(() => expect(clocked()).toMatchObject([{ end: expect.any(String) as string }]), PATIENCE);
    expect(clocked()[0].breaks).toHaveLength(1);
    // The attempts that were cut off are in this list too; the filter leaves them out, so each
    // step is seen once, in the order of its arrival.
    const arrived = server.requests.filter(({ route, status }) => route.startsWith('worktimetrack/') && status === 100);
    expect(arrived.map(({ route }) => route.replace('worktimetrack/', ''))).toEqual([
      'start',
      'break/start',
      'break/stop',
      'stop',
    ]);
    expect(arrived[0].body['timeOffset']).toBeGreaterThan(0); // it counts from the tap
  });

  it('is only told of when it would still run after a kill, and counts when the phone can not store it', async () => {
    let store!: () => void;
    // Holds back the first write of the user until store is called; later writes go through as
    // usual.
    const update = vi
      .spyOn(service(UserDAO), 'update')
      .mockReturnValueOnce(new Promise((resolve) => (store = resolve)));
    const onStarted = vi.fn();
    const started = times.start().then(onStarted);
    await vi.waitFor(() => expect(update).toHaveBeenCalled(), PATIENCE);
    // One turn of the event loop, in which a start that did not wait for the write would have
    // reported itself.
    await new Promise((resolve) => setTimeout(resolve));
    expect(onStarted).not.toHaveBeenCalled();
    store();
    await started;
    update.mockRejectedValueOnce(new Error('Row too big'));
    // The failed write does not reject the pause: it is queued and counts on the phone.
    expect((await times.pause()) as object).toHaveProperty('onSync');
    expect(user.timeTrack?.paused).toBe(true);
  });

  it.each<[string, Failure]>([
    ['the server does not hear', { kind: 'disconnect' }],
    ['the server refuses', { kind: 'internalError' }],
    ['the user does not wait for', { kind: 'silence' }],
  ])('is what it was before an action that %s', async (_what, failure) => {
    // Lets the next POST fail, expects the action to reject, and returns the state that the phone
    // shows then. The slice from seen on keeps the requests of earlier attempts out of the checks.
    const attempt = async (action: 'start' | 'pause' | 'resume' | 'stop') => {
      server.fail({ ...failure, method: 'POST', times: 1 });
      const seen = server.requests.length;
      const methods = () => server.requests.slice(seen).map(({ method }) => method);
      const arrived = () => vi.waitFor(() => expect(methods()).toContain('POST'), PATIENCE);
      // With a silent server the user gives up as soon as the POST has arrived; in the other cases
      // he waits and the failure itself ends the action.
      const patience = failure.kind === 'silence' ? arrived() : never();
      await expect(times[action](patience)).rejects.toMatchObject({ status: expect.any(Number) as number });
      // Read right after the rejection and before the wait for the GET, so it shows what the phone
      // has put back by itself.
      const state = user.timeTrack && { paused: user.timeTrack.paused, breaks: user.timeTrack.breaks?.length };
      // Then the server is asked, and says the same.
      await vi.waitFor(() => expect(methods()).toContain('GET'), PATIENCE);
      return state;
    };
    expect(await attempt('start')).toBeFalsy();
    expect(shift.started).toBeFalsy();
    // Between the failed attempts the same action succeeds, so that the next one starts from a
    // state in which it is allowed.
    await times.start(never());
    // The break of the failed pause is gone again, and with it the list.
    expect(await attempt('pause')).toEqual({ paused: false, breaks: undefined });
    await times.pause(never());
    expect(await attempt('resume')).toEqual({ paused: true, breaks: 1 });
    expect(await attempt('stop')).toEqual({ paused: true, breaks: 1 });
    expect(shift.started).toBe(true);
  });

  it('runs when only the answer was lost, even if the connection comes back later', async () => {
    // The server clocks this start, but the phone never hears of it; the second failure keeps it
    // from asking.
    server.fail({ kind: 'lostAnswer', route: 'worktimetrack/start', times: 1 });
    const mend = server.fail({ kind: 'disconnect', route: 'worktimetrack' });
    await expect(times.start(never())).rejects.toBeTruthy();
    await vi.waitFor(() => expect(server.requests.filter(({ method }) => method === 'GET')).toHaveLength(4), PATIENCE);
    // The reads have failed too, so the phone still takes the start for failed.
    expect(user.timeTrack).toBeFalsy();
    mend();
    await vi.waitFor(() => {
      // Executed in every round of the wait, as the sign that the server can be reached and may be
      // asked again.
      service(HookService).execute('RESPONSE', {});
      expect(user.timeTrack).toMatchObject({ id: clocked()[0].id });
    }, PATIENCE);
    expect(shift.started).toBe(true);
  });

  it('is asked for again when the last stop of an earlier login has arrived at last', async () => {
    await times.start(never());
    // The stop counts on the phone at once, but its first delivery fails, so it stays in the queue
    // while the time runs on at the server.
    server.fail({ kind: 'internalError', route: 'worktimetrack/stop', times: 1 });
    await times.stop();
    const stops = () => server.requests.filter(({ route }) => route === 'worktimetrack/stop');
    await vi.waitFor(() => expect(stops()).toHaveLength(1), PATIENCE);

    // Takes over what the server says, and there the time still runs, as the stop has not arrived.
    await times.assignToUser(user);
    expect(user.timeTrack).toMatchObject({ id: clocked()[0].id });
    const onStop = vi.fn();
    service(HookService).register('WORK_TIME_TRACK_STOP', onStop);
    const queue = service(SyncService);
    await vi.waitFor(async () => {
      // Pushes the oldest waiting request, the stop, until it has arrived and the phone has
      // dropped the time.
      await queue.forceRequestSync((await queue.getQueuedRequests())[0]);
      expect(user.timeTrack).toBeNull();
    }, PATIENCE);
    expect(onStop).toHaveBeenCalledOnce();
    await times.start();
    // The new start makes a second entry; the empty object matches it whatever its fields, while
    // the first must have an end.
    await vi.waitFor(() => expect(clocked()).toMatchObject([{ end: expect.any(String) as string }, {}]), PATIENCE);
  });
});
