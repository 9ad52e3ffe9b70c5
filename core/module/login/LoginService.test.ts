/*
 * Runs real logins against a server that each test starts for itself, and checks what the server
 * received, which hooks came, and which toasts, popups and stored data are left. The setup has a
 * fixed order: providers first, then the server, whose address goes into the config, then the
 * login screen, and last the hook watchers, so that news begins empty. Tests bend the answers with
 * server.fail and read the traffic through routes(). The first group follows logins and what they
 * leave behind, the second what a user is told after a failure.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { LoginAppUpdate } from 'core/module/login/LoginAppUpdate';
import { LoginService } from 'core/module/login/LoginService';
import { OfflineModePopupParams } from 'core/module/login/OfflineModePopup';
import { BeaconDAO } from 'core/module/scannable/checkpoint/beacon/BeaconDAO';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { TourCaseDAO } from 'core/module/task/tour/TourCaseDAO';
import { UserDAO } from 'core/module/user/UserDAO';
import { registerDataClasses } from 'core/start/models';
import { Config } from 'core/utils/config/Config';
import { NoUserSession, UserCanceledException } from 'core/utils/errors/$error';
import { HookName } from 'core/utils/Hook';
import { HookService } from 'core/utils/HookService';
import { Http } from 'core/utils/http/Http';
import { LanguageDAO } from 'core/utils/language/LanguageDAO';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { defineLogStore, LogIndexStorage } from 'core/utils/log/LogIndexStorage';
import { Log } from 'core/utils/log/Log';
import { startRequestLogger } from 'core/utils/log/RequestLogger';
import { Screens } from 'core/utils/navigation/Screens';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { Priority } from 'core/utils/Priority';
import { service } from 'core/utils/service';
import { Session } from 'core/utils/storage/session/Session';
import { SessionLoader } from 'core/utils/storage/session/SessionLoader';
import { SessionIndexedStorage } from 'core/utils/storage/session/SessionIndexedStorage';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { testStorage } from 'core/utils/storage/testing/storage';
import { registerSyncStores } from 'core/utils/sync/syncStores';
import { startSyncService, SyncService } from 'core/utils/sync/SyncService';
import { ToastService } from 'core/utils/toast/ToastService';
import { CURRENT_USER } from 'core/utils/tokens/CURRENT_USER';
import { LOG } from 'core/utils/tokens/LOG';
import { LOG_STORE } from 'core/utils/tokens/LOG_STORE';
import { SESSION_CHECK } from 'core/utils/tokens/SESSION_CHECK';
import { ClientStorage } from 'core/utils/update/ClientStorage';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import type { Failure } from 'server/http/Failures';

/**
 * One empty component serves all registered screens, because the tests look at the name of the
 * state and not at its content.
 */
@Component({ template: '' })
class AnyScreen {}

/**
 * For waits that depend on retries or on a restored session. By default vi.waitFor gives up after
 * one second.
 */
const PATIENCE = { timeout: 60_000 };
const GUARD = { username: 'guard', password: 'guard' };
/**
 * Belongs to the same user as GUARD, so a login by card must end with the username guard.
 */
const GUARDS_CARD = '04A2B3C4';
const AT_LOGIN_SCREEN = { showConnectionProblems: true, offerOfflineMode: true };

let server: DevServer;
/** Hooks, each with who was logged in and which screen was shown when it came. */
let news: string[];
/**
 * Keys in the order they were shown. Short and long toasts both land here.
 */
let toasts: string[];

/**
 * Builds a new list on each call. An earlier result does not grow with later requests, which makes
 * it usable as a snapshot.
 */
function routes(): string[] {
  return server.requests.map(({ method, route }) => `${method} ${route}`);
}

/**
 * server.fail returns a function that ends the failure. It is dropped here, so a test that must
 * recover has to call server.fail itself.
 */
function refused(route: string, code = 'INTERNAL_ERROR'): void {
  server.fail({ kind: 'refusal', code, route });
}

beforeEach(async () => {
  localStorage.clear();
  registerDataClasses();
  registerSyncStores();
  defineLogStore();
  toasts = [];
  const note = (key: string) => toasts.push(key);
  // useExisting makes the tokens point to the same instances that service() returns. With separate
  // instances the current user seen through CURRENT_USER could differ from the one the tests read.
  TestBed.configureTestingModule({
    providers: [
      ...testStorage(),
      { provide: CURRENT_USER, useExisting: UserDAO },
      { provide: LOG, useExisting: Log },
      { provide: LOG_STORE, useExisting: LogIndexStorage },
      { provide: SESSION_CHECK, useExisting: UserDAO },
      { provide: ToastService, useValue: { showShortToast: note, showLongToast: note } },
    ],
  });
  server = await createServer();
  const { stage } = service(Config);
  // The address exists only once the server listens, so it is set here, before the sync service
  // starts and before the first login.
  Object.assign(stage, { api: `${await server.listen()}/api/`, resyncTime: 50 });
  stage.dev.enable.consoleLog = false;

  const component = AnyScreen;
  service(Screens).register({ LOGIN: { component }, START: { component }, CHANGE_PASSWORD: { component } });
  startSyncService();
  // login() compares the screen before and after its update check, so the app has to stand on a
  // known one.
  await service(StateService).go('LOGIN');
  news = [];
  const hooks = service(HookService);
  const watched: HookName[] = ['LOGIN_STARTED', 'LOGIN_VALID', 'LOGIN_COMPLETE', 'LOGIN_FAILED'];
  for (const hook of watched) {
    // User and screen are read at the moment of the hook, not at the end of the test. This way a
    // line also proves the order: "LOGIN_VALID: guard at LOGIN" means the user was set and the
    // screen not yet changed.
    hooks.register(hook, () => {
      const user = service(UserDAO).getCurrent()?.username ?? 'nobody';
      news.push(`${hook}: ${user} at ${service(StateService).getState()}`);
    });
  }
});

afterEach(async () => {
  // Runs while the server still listens, so that handlers of the reset do not meet a closed one.
  service(HookService).execute('RESET_APP');
  await server.close();
});

describe('A login', () => {
  it('loads what a guard needs, step by step, and ends at the start screen', async () => {
    await service(LoginService).login(GUARD);
    // Compares the whole list, so an additional request fails the test as much as a wrong order.
    // The shift/ requests are copied from the real traffic: their number is left open, but they
    // must lie between myshifts and tourcases.
    expect(routes()).toEqual([
      'POST auth/app',
      'GET device/settings',
      'GET user',
      'GET worktimetrack',
      'GET scannables',
      'GET client/languages',
      'GET cases',
      'GET myshifts',
      ...routes().filter((route) => route.includes('shift/')),
      'GET tourcases',
    ]);
    // LOGIN_COMPLETE is announced after the navigation has been awaited, hence START in the last
    // line.
    expect(news).toEqual([
      'LOGIN_STARTED: nobody at LOGIN',
      'LOGIN_VALID: guard at LOGIN',
      'LOGIN_COMPLETE: guard at START',
    ]);
    const user = service(UserDAO).getCurrent()!;
    expect(user).toMatchObject({ id: 101, tagId: GUARDS_CARD, permissions: { keys: true, admin: false } });
    expect(service(ClientStorage).get()).toBe(1);
    expect(service(BeaconDAO).list().length).toBeGreaterThan(0);
    expect(service(LanguageDAO).getLanguages()?.length).toBeGreaterThan(0);
  });

  it('while a session is being restored leaves it alone, and its user hears whose it is', async () => {
    // Every update check puts its own resolve function here, so tell() answers the latest login.
    // It is set as soon as logIn() returns, because login() runs up to the check without a pause.
    let tell!: (isUpToDate: boolean) => void;
    const isUpToDate = () => new Promise<boolean>((resolve) => (tell = resolve));
    vi.spyOn(service(LoginAppUpdate), 'isUpToDate').mockImplementation(isUpToDate);
    const logIn = () => service(LoginService).login({ tagId: GUARDS_CARD });
    // Closes the popup after reading it, so that the next call again waits for exactly one.
    const told = async () => {
      const { open } = service(PopupService);
      await vi.waitFor(() => expect(open).toHaveLength(1), PATIENCE);
      const text = open[0].settings.template;
      open[0].close();
      return text;
    };
    const user = { firstName: 'Jonas', lastName: 'Brandt' };
    service(Session).set({ user });

    // The restoring begins after this login has started and before its update check is answered.
    // The screen stays the same, so it is the loading flag alone that stops it.
    const whileLoading = logIn();
    service(SessionLoader).loading = true;
    tell(true);
    await whileLoading;
    expect(toasts).toEqual(['LOADING_LAST_SESSION']);
    // Here it is the other way round: loading is over when the check is answered, but the screen
    // has changed from LOGIN to START.
    const whenRestored = logIn();
    await service(StateService).go('START', null, { fast: true });
    service(SessionLoader).loading = false;
    // This popup belongs to the first attempt, since the second is still held by its update check.
    expect(await told()).toContain('Jonas Brandt');
    tell(true);
    await whenRestored;
    expect(await told()).toContain('Jonas Brandt');
    // The second attempt came to its end after the restoring, so it adds no toast about loading.
    expect(toasts).toHaveLength(1);
    // Both attempts return before the sequence, so not even the credentials are sent.
    expect(routes()).toEqual([]);
    expect(service(Session).get()).toMatchObject({ user });
  });

  it('keeps card and password out of log and stored session', async () => {
    // The password normally equals the username, which may well be stored. A different one makes a
    // find in the session or the log unambiguous.
    server.company.users.find(({ username }) => username === 'hoffmann')!.password = 'top-secret';
    startRequestLogger();
    const login = service(LoginService);
    // The session is written some time after the login. Without waiting for more than three
    // entries, the search could pass on an empty store.
    const storedSession = async () => {
      await vi.waitFor(async () => expect((await service(SessionIndexedStorage).getAll()).length).toBeGreaterThan(3));
      return JSON.stringify(await service(SessionIndexedStorage).getAll());
    };
    await login.login({ username: 'hoffmann', password: 'top-secret' });
    // In memory the password is kept. The checks on the store therefore prove that it is left out
    // when writing.
    expect(service(UserDAO).getCurrent()!.password).toBe('top-secret');
    expect(await storedSession()).not.toContain('top-secret');
    await login.login({ tagId: GUARDS_CARD });
    expect(await storedSession()).not.toContain(GUARDS_CARD);
    await login.login({ tagId: '04FFFFFF' }).catch(() => undefined);
    // Answers one request with a page under status 200, so that this kind of failure passes
    // through the log as well.
    server.fail({ kind: 'status', status: 200, body: '<p>Room 12-14</p>', times: 1 });
    await login.login({ tagId: '04FFFFFF' }).catch(() => undefined);
    // Contains "top-secret", so the pattern below also catches a rejected password.
    await login.login({ username: 'hoffmann', password: 'top-secret-2' }).catch(() => undefined);

    const log = await service(LogIndexStorage).getAll();
    const lines = log.map((entry) => entry.log).join('\n');
    // Proves that the failures were logged at all. Otherwise the next check would also hold for an
    // empty log.
    expect(lines).toContain('Login failed');
    expect(lines).not.toMatch(/top-secret|04A2B3C4|04FFFFFF/);
  });

  it('with a card sends nothing but the card', async () => {
    // The spy only records: the request still goes out, and the login succeeds.
    const send = vi.spyOn(service(Http), 'post');
    await service(LoginService).login({ tagId: GUARDS_CARD });
    // Turning the body into JSON and back drops keys whose value is undefined, as sending it does.
    // What remains is what the server gets to see.
    const body = JSON.parse(JSON.stringify(send.mock.calls[0][1])) as object;
    expect(body).toMatchObject({ tag_id: GUARDS_CARD, info: { version: {} } });
    expect(Object.keys(body)).not.toEqual(expect.arrayContaining(['username']));
    expect(service(UserDAO).getCurrent()?.username).toBe('guard');
  });

  it('first delivers what an earlier session could not send', async () => {
    const [login, http, config] = [service(LoginService), service(Http), service(Config)];
    await login.login(GUARD);
    // Cuts off every route. Calling offline() later ends the failure; it does not begin one.
    const offline = server.fail({ kind: 'disconnect' });
    const send = (notes: string, priority: number) =>
      http.post(
        `${config.stage.api}incidents`,
        { zoneId: 11, occurrenceTypeId: 601, notes },
        { offline: true, matter: null, description: null, priority },
      );
    // Resolves although the server cannot be reached, because the request is marked as offline and
    // waits in the queue.
    await send('important', Priority.MEDIUM);
    // Ends the session before the connection returns. In the other order the first session could
    // still deliver the report itself.
    service(HookService).execute('RESET_APP');
    offline();

    // Empties the list in place, so that the positions below count from the second login.
    server.requests.length = 0;
    await login.login(GUARD);
    const sent = routes();
    // A report that was never sent has index -1 and fails here, so the next comparison cannot pass
    // by accident.
    expect(sent.indexOf('POST incidents')).toBeGreaterThan(sent.indexOf('GET user'));
    expect(sent.indexOf('POST incidents')).toBeLessThan(sent.indexOf('GET worktimetrack'));
  });

  it('is not locked out by one request that never gets an answer, while all others do', async () => {
    const [login, http, config] = [service(LoginService), service(Http), service(Config)];
    await login.login(GUARD);
    // A proxy that cuts off what is too large for it looks like a lost connection.
    server.fail({ kind: 'disconnect', route: 'incidents' });
    // The failure above names only the incidents route. All other requests of the next login are
    // answered.
    const data = { zoneId: 11, occurrenceTypeId: 601, notes: 'too large' };
    await http.post(`${config.stage.api}incidents`, data, { offline: true, matter: null, description: null });
    service(HookService).execute('RESET_APP');

    await login.login(GUARD);
    expect(news.at(-1)).toBe('LOGIN_COMPLETE: guard at START');
    // The login passed the request by without dropping it: it still waits for a later try.
    expect(await service(SyncService).isAnyWaitingFor(['incidents'])).toBe(true);
  });

  it('leaves no report waiting for hours after the web page of a hotel has answered everything for a while', async () => {
    await service(LoginService).login(GUARD);
    server.fail({ kind: 'html' });
    const data = { zoneId: 11, occurrenceTypeId: 601, notes: 'from the lobby' };
    await service(Http).post(`${service(Config).stage.api}incidents`, data, {
      offline: true,
      matter: null,
      description: null,
    });
    // Counts attempts and not successes, since the server also records requests that it answers
    // with the page.
    const tries = () => routes().filter((route) => route === 'POST incidents').length;
    // The third attempt has to happen during the failure, so that the report has been turned away
    // repeatedly before the server recovers.
    await vi.waitFor(() => expect(tries()).toBeGreaterThan(2), PATIENCE);
    server.recover();
    await vi.waitFor(() => expect(server.company.incidents.at(-1)?.notes).toBe('from the lobby'), PATIENCE);
  });

  it('can be given up while the queue does not get on', async () => {
    // Progress that stands at 1 of 4 keeps the login waiting for the queue and shows as 25
    // percent.
    vi.spyOn(service(SyncService), 'getProgressWithMinPriority').mockReturnValue({ done: 1, total: 4 } as never);
    const login = service(LoginService).login(GUARD, AT_LOGIN_SCREEN);
    // The expectation is attached before the abort. A rejection that nobody listens to yet would
    // be reported as unhandled.
    const failed = expect(login).rejects.toBeInstanceOf(UserCanceledException);
    const animation = service(AnimationService);
    await vi.waitFor(() => expect(animation.loadingCtrl).toMatchObject({ done: 1, total: 4, percent: 25 }));
    // The way to give up is waited for separately, for up to 4000 ms. The limit of 8000 ms for the
    // whole test leaves room for it.
    await vi.waitFor(() => expect(animation.loadingCtrl?.abort).toBeDefined(), 4000);
    animation.loadingCtrl!.abort!();
    await failed;
    expect(toasts).toEqual(['REQUEST_CANCELED']);
    // tell() returns at once for a UserCanceledException, so no popup comes even with
    // showConnectionProblems.
    expect(service(PopupService).open).toEqual([]);
    expect(news.at(-1)).toMatch('LOGIN_FAILED');
  }, 8000);

  it('goes on without cases, shifts and unfinished tours, and not without beacons', async () => {
    // These three are caught one by one in loadExtras(), so even all of them together do not stop
    // the login.
    for (const route of ['cases', 'myshifts', 'tourcases']) refused(route);
    await service(LoginService).login(GUARD);
    expect(news.at(-1)).toBe('LOGIN_COMPLETE: guard at START');

    // Beacons are loaded outside loadExtras(). The code of the refusal arrives as the stack of the
    // rejection.
    refused('scannables', 'BROKEN');
    await expect(service(LoginService).login(GUARD)).rejects.toMatchObject({ stack: 'BROKEN' });
  });

  it('asks only for what the company has booked', async () => {
    await service(LoginService).login({ username: 'hoffmann', password: 'hoffmann' });
    // The pattern finds cases, tourcases and every shift route. Only the unfinished tours are
    // left, as they are asked for without a look at the modules.
    expect(routes().filter((route) => /cases$|shift/.test(route))).toEqual(['GET tourcases']);
  });

  it('finds shifts and the tour that was interrupted', async () => {
    await service(LoginService).login({ username: 'nowak', password: 'nowak' });
    // The id has to be that of the user who logs in above. Another one would compare with somebody
    // else's tour.
    const interrupted = server.company.tourCases.find(({ userId }) => userId === 103)!;
    const { id, tourId, zoneId } = interrupted;
    // The tour and the zone of the server's record turn up as task and parent of the loaded case.
    expect(service(TourCaseDAO).getUnfinished()).toMatchObject({ id, task: { id: tourId }, parent: { id: zoneId } });
    const [next] = await service(ShiftDAO).fetchMyShiftCases();
    // A shift may bring tours or single jobs; either will do.
    expect(next.shift!.tours ?? next.shift!.jobs).toBeDefined();
  });

  it('leads to the password first when that has to be changed', async () => {
    await service(LoginService).login({ username: 'trainee', password: 'trainee' });
    expect(service(Screens).current?.name).toBe('CHANGE_PASSWORD');
    // The login resolves, but LOGIN_COMPLETE is kept back: it is announced only when the first
    // screen is START.
    expect(news.at(-1)).toMatch('LOGIN_VALID');
  });

  it('in the background shows nothing and leads nowhere', async () => {
    // A promise that never resolves cancels nothing. Its mere presence makes the login run in the
    // background.
    await service(LoginService).login(GUARD, { canceller: new Promise(() => undefined) });
    // LOGIN_STARTED and LOGIN_COMPLETE belong to the visible login. LOGIN_VALID comes from the
    // sequence, which both kinds share.
    expect(news).toEqual(['LOGIN_VALID: guard at LOGIN']);
    expect(service(AnimationService).loadingCtrl).toBeNull();
  });

  it('needs a token', async () => {
    // The HTTP status says success, but the result is null, so there is no token to take from it.
    const body = JSON.stringify({ status: 100, result: null, error: { code: null } });
    server.fail({ kind: 'status', status: 200, body, route: 'auth/app' });
    await expect(service(LoginService).login(GUARD)).rejects.toBeInstanceOf(NoUserSession);
    expect(service(TokenSessionStorage).getToken()).toBeUndefined();
  });

  it('ends on the server after the alarms have stopped', async () => {
    await service(LoginService).login(GUARD);
    const sentBefore: string[][] = [];
    // Takes a snapshot of the traffic when the hook comes, to be compared with the final list.
    service(HookService).register('BEFORE_LOGOUT', () => sentBefore.push(routes()));
    const ticket = await service(UserDAO).logout();
    // The logout request goes through the queue, so logout() may resolve before it is sent. onSync
    // waits for that.
    await ticket.onSync;
    // One snapshot, equal to the final traffic without the logout: the hook came once, and nothing
    // but the logout followed it.
    expect(sentBefore).toEqual([routes().filter((route) => route !== 'POST auth/logout')]);
    expect(routes().at(-1)).toBe('POST auth/logout');
  });

  describe('finds nothing of the user before', () => {
    const OFFICE_GUARD = { username: 'hoffmann', password: 'hoffmann' };
    // Sorted, because the order in which the keys were set does not matter here.
    const inMemory = () => Object.keys(service(Session).get()).sort();
    const onPhone = async () => Object.keys(await service(SessionSerializer).load()).sort();

    it('on the phone, when the server had ended his session', async () => {
      await service(LoginService).login({ username: 'nowak', password: 'nowak' });
      service(Session).canPersist = false; // he was at a very large site
      server.expireTokens();
      // Any request would do. It meets the expired token and so brings the end of the session to
      // light.
      await service(UserDAO)
        .list()
        .catch(() => undefined);
      // The popup shows that the app has noticed the end. Only then does the next user log in.
      await vi.waitFor(() => expect(service(PopupService).open).toHaveLength(1));

      await service(LoginService).login(OFFICE_GUARD);
      // The exact list matters in two ways: a key left by the user before would lengthen it, and a
      // session that still may not be persisted would lack the new ones.
      expect(await onPhone()).toEqual(['beacons', 'device', 'language', 'state', 'user']);
    });

    it('in memory, when his login was aborted halfway; so it is at the time clock, too', async () => {
      // Beacons come after the user has been set, so this failure leaves a half loaded session
      // behind.
      refused('scannables', 'BROKEN');
      await service(LoginService)
        .login(GUARD)
        .catch(() => undefined);
      expect(inMemory()).toContain('user');
      // Not awaited, so that the next line sees the memory before the server has answered. The old
      // session must be gone by then, not only after a success.
      const login = service(UserDAO).login({ tagId: GUARDS_CARD });
      expect(inMemory()).toEqual([]);
      await login;
      // UserDAO.login() alone fetches a token and no user. Loading the rest is the work of the
      // sequence.
      expect(inMemory()).toEqual(['token']);
    });
  });

  it('stays valid when a feature fails to start', async () => {
    // Registered after the watcher of the setup, which therefore still notes the hook. The error
    // is caught and logged where the hook is announced, so login() resolves.
    service(HookService).register('LOGIN_COMPLETE', () => {
      throw new Error('broken feature');
    });
    await service(LoginService).login(GUARD);
    expect(news.at(-1)).toMatch('LOGIN_COMPLETE');
  });
});

describe('A failed login', () => {
  // The title must match exactly, text is searched in the template, and p is compared with the
  // parameters of the popup.
  type Told = { title: string; text?: RegExp; p?: OfflineModePopupParams };
  // A matcher that accepts any function, typed as one so that it fits the parameters of the popup.
  const someAction = expect.any(Function) as () => void;
  // Both are expected wherever a problem is told, because these logins run with offerOfflineMode.
  // Refusals get an alert without them.
  const ways = { tryAgain: someAction, workOffline: someAction };

  // A row without a failure leaves the verdict to the server, which judges the credentials. The
  // rows made from routes cover the steps that must succeed; cases, shifts and tours are absent,
  // as their failures are swallowed. In the last row the 400 letters exceed the limit of 300, so
  // 295 characters and the five of "[...]" remain.
  it.each<[string, { username?: string; password?: string; tagId?: string }, Failure | undefined, Told]>([
    ['an unknown card', { tagId: '<b>04</b>' }, undefined, { title: 'Log in', text: /&lt;b&gt;04&lt;\/b&gt;$/ }],
    ['a wrong password', { ...GUARD, password: 'x' }, undefined, { title: 'Log in', text: /are not correct/ }],
    ['a user without sites', { username: 'newcomer', password: 'newcomer' }, undefined, { title: 'No assignments' }],
    [
      'an office user',
      { username: 'office', password: 'office' },
      undefined,
      { title: 'Login failed', text: /not authorized/ },
    ],
    [
      'no network',
      GUARD,
      { kind: 'disconnect' },
      { title: 'Connection not possible', p: { connectionFailed: true, ...ways } },
    ],
    ['maintenance', GUARD, { kind: 'maintenance' }, { title: 'Maintenance', p: { maintenance: true, ...ways } }],
    [
      'a page of the hotel',
      GUARD,
      { kind: 'html' },
      { title: 'Connection not possible', p: { connectionFailed: true, ...ways } },
    ],
    ...['device/settings', 'user', 'worktimetrack', 'scannables', 'client/languages'].map(
      (route): [string, typeof GUARD, Failure, Told] => [
        `a page in the place of ${route}`,
        GUARD,
        { kind: 'html', route },
        { title: 'Connection not possible', p: { connectionFailed: true, ...ways } },
      ],
    ),
    [
      'an expired session',
      GUARD,
      { kind: 'expiredSession', route: 'user' },
      { title: 'Login failed', p: { errorText: expect.stringContaining('SESSION_EXPIRED') as string, ...ways } },
    ],
    [
      'any other refusal',
      GUARD,
      { kind: 'refusal', code: 'NOT_ALLOWED', additional: 'x'.repeat(400) },
      { title: 'Login failed', p: { errorText: expect.stringMatching(/^.{295}\[\.\.\.\]$/) as string, ...ways } },
    ],
  ])('because of %s is told in plain words', async (_reason, credentials, failure, { title, text, p }) => {
    if (failure) server.fail(failure);
    await expect(service(LoginService).login(credentials, AT_LOGIN_SCREEN)).rejects.toBeDefined();
    expect(news.at(-1)).toMatch('LOGIN_FAILED');
    // login() rejects without waiting for the telling, so the popup may open a little later.
    await vi.waitFor(() => expect(service(PopupService).open).toHaveLength(1));
    const [popup] = service(PopupService).open;
    expect(popup.settings.title).toBe(title);
    if (text) expect(popup.settings.template).toMatch(text);
    // toEqual treats a missing key like an undefined one. Rows with only an error text match
    // although neither flag is set, while an unexpected flag or text would fail.
    if (p) expect(popup.p).toEqual({ ...p, maintenance: p.maintenance, connectionFailed: p.connectionFailed });
  });

  it('can be tried again from the popup', async () => {
    const recover = server.fail({ kind: 'maintenance' });
    await service(LoginService)
      .login(GUARD, AT_LOGIN_SCREEN)
      .catch(() => undefined);
    // Has to come before tryAgain, or the new attempt would meet the maintenance again.
    recover();
    await vi.waitFor(() => expect(service(PopupService).open).toHaveLength(1));
    (service(PopupService).open[0].p as OfflineModePopupParams).tryAgain!();
    // tryAgain returns nothing to wait for, so the hook has to show that the new login is through.
    await vi.waitFor(() => expect(news.at(-1)).toBe('LOGIN_COMPLETE: guard at START'), { timeout: 60_000 });
  });

  it('is forgotten as soon as the next one begins', async () => {
    const scan = (tagId: string) => service(LoginService).login({ tagId }, AT_LOGIN_SCREEN);
    await scan('04FFFFFF').catch(() => undefined);
    await vi.waitFor(() => expect(service(PopupService).open).toHaveLength(1));
    // A visible login closes all popups before it begins, and a successful one opens none.
    await scan(GUARDS_CARD);
    expect(service(PopupService).open).toEqual([]);
  });

  it('at the time clock asks only for a connection', async () => {
    server.fail({ kind: 'disconnect' });
    // The time clock logs in through UserDAO directly and hands the failure over itself, so
    // login() with its hooks and navigation takes no part.
    const failure: unknown = await service(UserDAO)
      .login({ tagId: GUARDS_CARD })
      .catch((error: unknown) => error);
    service(LoginService).onLoginError(failure, { tagId: GUARDS_CARD }, { showConnectionProblems: true });
    // Can be checked without waiting: on this path tell() reaches the toast before its first
    // pause. Without offerOfflineMode the toast takes the place of the popup.
    expect(toasts).toEqual(['NETWORK_CONNECTION_REQUIRED']);
    expect(service(PopupService).open).toEqual([]);
  });

  it('in the background first leads to the login screen when the user is refused, and is silent otherwise', async () => {
    // showConnectionProblems is left out, which is what keeps the lost connection silent below.
    const options = { canceller: new Promise(() => undefined), redirectToLoginView: true };
    const fails = (password: string) =>
      service(LoginService)
        .login({ username: 'guard', password }, options)
        .catch(() => undefined);
    const recover = server.fail({ kind: 'disconnect' });
    await fails('guard');
    recover();
    expect(service(PopupService).open).toEqual([]);
    // Leaves the login screen, so that the final check can prove the way back to it.
    await service(StateService).go('START', null, { fast: true });
    await fails('wrong');
    // The popup follows the navigation after 500 ms, which fits into the default wait of one
    // second.
    await vi.waitFor(() => expect(service(PopupService).open).toHaveLength(1));
    expect(service(Screens).current?.name).toBe('LOGIN');
  });
});
