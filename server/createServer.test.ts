/*
 * Drives the development server over HTTP as a phone would and checks both the answers and the
 * state behind them. The server runs in the test's own process, so a test can send a request
 * through `phone` and then read or change `server.company` and `server.requests` directly. Before
 * each test in the `describe` block come a clock set to a fixed noon, a new server and a client
 * without a login, in that order, because the later ones depend on the earlier. The last test
 * stands outside the block and builds its own server, since it needs a folder of web files.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import { MovableClock } from 'server/MovableClock';
import { TestClient } from 'server/TestClient';

/**
 * 11:00 UTC is 12:00 in Germany, which still has winter time on this day. The expected times below
 * are written in UTC, so they are counted from 11:00.
 */
const NOON = Date.parse('2025-03-12T11:00:00Z');
const MINUTE = 60_000;

/**
 * Site 11 is among the guard's `zoneIds`, so he may report there.
 */
const incident = { zoneId: 11, occurrenceTypeId: 601, notes: 'Tor offen', amount: 1 };

describe('the development server', () => {
  let clock: MovableClock;
  let server: DevServer;
  let phone: TestClient;

  beforeEach(async () => {
    clock = new MovableClock(NOON - MINUTE);
    // The clock has to stand at noon before the server and its demo data are made. It does not run
    // on by itself afterwards, which lets the tests compare times to the millisecond.
    clock.moveTo(NOON);
    // A new server for each test keeps tokens, recorded requests and changes to the company from
    // reaching the next one.
    server = await createServer({ clock });
    phone = await TestClient.start(server);
  });
  afterEach(() => server.close());

  describe('logs in', () => {
    it('by name and password, and by card', async () => {
      const byName = await phone.send('POST', 'auth/app', { username: 'guard', password: 'guard' });
      expect(byName).toMatchObject({ status: 100, error: { code: null } });
      expect(await phone.send('GET', 'user')).toMatchObject({ result: { id: 101, firstName: 'Jonas' } });

      phone.token = '';
      await phone.send('POST', 'auth/app', { tag_id: '04A2B3C4' });
      expect(phone.token).not.toBe(byName.token);
      const { result } = await phone.send('GET', 'user');
      expect(result).toMatchObject({ id: 101, authCardTagId: '04A2B3C4' });
      // `toMatchObject` ignores surplus properties, so a password in the answer would go unnoticed
      // without this line. The stored user does have one.
      expect(result).not.toHaveProperty('password');
    });

    // The first two cases share one message, so the answer does not tell whether the user name
    // exists. Case counts in a password: `Guard` is refused where `guard` is right. The last two
    // users give their correct password and still fail, one for an empty `zoneIds`, the other for
    // `mayUseApp: false`.
    it.each([
      ['a wrong password', { username: 'guard', password: 'Guard' }, 'INVALID_CREDENTIALS', undefined],
      ['an unknown user', { username: 'nobody', password: 'guard' }, 'INVALID_CREDENTIALS', undefined],
      ['no password', { username: 'guard' }, 'INVALID_CREDENTIALS', undefined],
      ['an unknown card', { tag_id: '04FFFFFF' }, 'IDENTITY_CARD_INVALID', undefined],
      ['an empty card', { tag_id: '' }, 'INVALID_CREDENTIALS', undefined],
      ['a user without sites', { username: 'newcomer', password: 'newcomer' }, 'NOT_ALLOWED', 'no group assignments'],
      ['office staff', { username: 'office', password: 'office' }, 'MISSING_PERMISSIONS', undefined],
    ])('but not with %s', async (_case, credentials, msg, additional) => {
      const answer = await phone.send('POST', 'auth/app', credentials);
      expect(answer).toMatchObject({ status: 300, error: { msg } });
      expect(answer.error.additional).toBe(additional);
      expect(answer.token).toBeNull();
    });

    it('until the token expires, is ended by a logout or by the test', async () => {
      // Every answer other than `SESSION_EXPIRED` counts as logged in. The check is itself a
      // request, so it can also bring the phone a new token.
      const isLoggedIn = async () => (await phone.send('GET', 'auth/check')).error.msg !== 'SESSION_EXPIRED';
      expect(await isLoggedIn()).toBe(false);

      await phone.logIn('guard');
      // Thirteen hours are more than a token lasts, while the five-hour steps of the next test are
      // not.
      clock.moveTo(clock.now() + 13 * 60 * MINUTE);
      expect(await phone.send('GET', 'auth/check')).toMatchObject({ error: { msg: 'SESSION_EXPIRED' }, token: null });

      await phone.logIn('guard');
      await phone.send('POST', 'auth/logout', {});
      expect(await isLoggedIn()).toBe(false);

      await phone.logIn('guard');
      expect(await isLoggedIn()).toBe(true);
      // Ends the tokens at once, without moving the clock.
      server.expireTokens();
      expect(await isLoggedIn()).toBe(false);
    });

    it('for as long as the phone keeps talking, because answers bring new tokens', async () => {
      await phone.logIn('guard');
      const first = phone.token;
      // Six rounds of five hours make 30 hours, far beyond the life of a single token. The session
      // lasts only because the client takes over the new tokens that come with the answers.
      for (let hours = 0; hours < 30; hours += 5) {
        clock.moveTo(clock.now() + 5 * 60 * MINUTE);
        expect(await phone.send('GET', 'auth/check')).toMatchObject({ status: 100 });
      }
      expect(phone.token).not.toBe(first);

      const old = phone.token;
      // Makes the next answer carry a new token although no time has passed. The answer after that
      // has `null` again, so the renewal happens once and is not repeated with each request.
      server.renewTokens();
      expect((await phone.send('GET', 'auth/check')).token).toEqual(expect.any(String));
      expect((await phone.send('GET', 'auth/check')).token).toBeNull();

      await phone.send('POST', 'auth/logout', {});
      // Goes back to the token from before the renewal. A logout has to end the whole session, and
      // not just the token it was sent with.
      phone.token = old;
      expect(await phone.send('GET', 'auth/check')).toMatchObject({ error: { msg: 'SESSION_EXPIRED' } });
    });
  });

  it('has everything that the first minute after a login asks for', async () => {
    await phone.logIn('guard');
    // The second argument of `expect` puts the route into the failure message, since all the calls
    // below fail in this same line.
    const result = async (route: string) => {
      const answer = await phone.send('GET', route);
      expect(answer, route).toMatchObject({ status: 100 });
      return answer.result;
    };
    expect(await result('device/settings')).toMatchObject({ gps: { active: false }, modules: ['forms'] });
    // Without a running work time the result is `null`, and the request still succeeds.
    expect(await result('worktimetrack')).toBeNull();
    expect(await result('client/languages')).toContainEqual(expect.objectContaining({ name: 'DE', default: true }));
    expect(await result('cases?own=true')).toContainEqual(
      expect.objectContaining({ id: 801, creator: expect.objectContaining({ lastName: 'Vogel' }) as unknown }),
    );
    const beacons = await result('scannables?type=tag.blb');
    expect(beacons).toHaveLength(3);
    expect(beacons).toContainEqual(
      expect.objectContaining({ id: 1104, zone: { id: 11, name: 'Zentrallager Bettenhausen' } }),
    );
    // `toMatchObject` compares the length of arrays. The empty object therefore demands a second
    // shift without saying anything about it; the same trick recurs below.
    expect(await result('myshifts?page=1&results=2&withAmount=false')).toMatchObject({
      result: [{ entities: { shift_id: 201 }, groups: [{ type: 'customer' }, { type: 'zone' }] }, {}],
      entities: { shift_id: { 201: { id: 201, notes: 'Übergabe an der Pforte' } } },
    });
    expect(await result('shift/202/tours')).toMatchObject([
      { id: 301, groups: [{ id: 11, customer: { name: 'Hasselbach Logistik GmbH' } }] },
    ]);
    expect(await result('shift/202/jobs')).toMatchObject([{ id: 402 }]);
  });

  it('remembers a tour that was left in the middle, until it is paused or given up', async () => {
    await phone.logIn('guard');
    // Status 50 selects the walks that are under way. A paused one drops out of the list and comes
    // back with `resume`, while an aborted one stays in the company's records together with its
    // reason.
    const unfinished = async () => (await phone.send('GET', 'tourcases?userId=101&status=50')).result;
    expect(await unfinished()).toEqual([]);

    const started = await phone.send<{ id: number }>('POST', 'tourcases', { tourId: 302, zoneId: 12 });
    // Exactly three points are expected, already there when the walk starts, before any of them is
    // visited.
    expect(started.result).toMatchObject({
      tourPointCases: [{ tourPoint: { id: 3021 }, scannable: { id: 1201 } }, {}, {}],
    });
    const route = `tourcase/${started.result.id}`;
    expect(await unfinished()).toMatchObject([{ id: started.result.id, tour_id: 302, zone: { id: 12 } }]);
    await phone.send('PUT', route, { operation: 'pause' });
    expect(await unfinished()).toEqual([]);
    await phone.send('PUT', route, { operation: 'resume' });
    expect(await unfinished()).toHaveLength(1);

    await phone.send('PUT', route, { operation: 'abort', reason: 'Feueralarm' });
    expect(await unfinished()).toEqual([]);
    expect(server.company.tourCases.at(-1)).toMatchObject({ status: 'aborted', reason: 'Feueralarm' });
  });

  it('lets a colleague at the site go on with a walk, and nobody else', async () => {
    // `points` is the server's own array and no copy, so the last line of this test sees what the
    // request has changed.
    const [{ id, points }] = server.company.tourCases;
    const visit = () => phone.send('POST', `tourcase/${id}/tourpointcase/${points[2].id}`, {});
    // This user is assigned to site 22 alone, and the walk belongs to site 11, where the guard is
    // assigned.
    await phone.logIn('yildiz');
    expect(await visit()).toMatchObject({ error: { msg: 'NOT_ALLOWED' } });
    await phone.logIn('guard');
    expect((await phone.send<{ tourcases: object[] }>('GET', 'zone/11')).result.tourcases).toMatchObject([{ id }]);
    expect(await visit()).toMatchObject({ status: 100 });
    expect(points[2].visited).toBe(true);
  });

  it('copies a photo into another form only for whoever may see it', async () => {
    const [source] = server.company.jobCases[0].formCase!.fields;
    // Puts the photo straight into the stored form, which saves an upload. `source` is the live
    // record, so the server finds the photo there when it copies.
    source.photo = { type: 'image/png', content: Buffer.from('x') };
    const form = { formId: 701, formFields: [{ id: source.fieldId, copyFromFormFieldCaseId: source.id }] };
    await phone.logIn('yildiz');
    // The refusal speaks of a record not found, not of a missing right, so it does not reveal that
    // the photo exists.
    expect(await phone.send('POST', 'jobcase/407/start', form)).toMatchObject({
      error: { msg: 'REQUESTED_NOT_FOUND' },
    });
    await phone.logIn('guard');
    expect(await phone.send('POST', 'jobcase/405/start', form)).toMatchObject({ status: 100 });
    // `toBe` asks for the same object: both forms refer to one photo, and its content is not
    // duplicated.
    expect(server.company.jobCases.at(-1)?.formCase?.fields[0].photo).toBe(source.photo);
  });

  it('counts what was done in its window, and reminds of the next one', async () => {
    interface Schedule {
      tasks: { id: number; occurrences: { startDiff: number; actualAmount: number }[] }[];
      notifications: { task_id: number; startDiff: number; notificationDiff: number }[];
    }
    await phone.logIn('guard');
    // Fetches the schedule anew on each call and keeps the counts of job 406 only, one for each of
    // its time windows. One job done now raises the first window from 0 to 1 and leaves the other
    // three.
    const windows = async () => {
      const { result } = await phone.send<Schedule>('GET', 'app/schedule');
      return result.tasks.find(({ id }) => id === 406)!.occurrences.map(({ actualAmount }) => actualAmount);
    };
    expect(await windows()).toEqual([0, 0, 0, 0]);
    await phone.send('POST', 'jobcase/406/done', { zoneId: 11 });
    expect(await windows()).toEqual([1, 0, 0, 0]);

    server.company.jobs.find(({ id }) => id === 406)!.schedule!.remindMinutes = 10;
    const { result } = await phone.send<Schedule>('GET', 'app/schedule/notifications');
    const [next] = result.notifications;
    // Both values count from now, so their difference is the lead time. With a start in 60 minutes
    // and a reminder in 50, it is the 10 minutes set above.
    expect([next.task_id, next.startDiff - next.notificationDiff]).toEqual([406, 10 * MINUTE]);
    // The window that is open now has already begun and gets no reminder; the first one belongs to
    // a window still to come.
    expect(next.startDiff).toBeGreaterThan(0);
  });

  it('keeps the work time as the guard pressed it, also when a press arrives twice', async () => {
    await phone.logIn('guard');
    // A press tells its age in milliseconds instead of a time of day. At 11:00 an age of 60
    // minutes gives 10:00, and one of 30 minutes gives 10:30.
    const press = (what: string, minutesAgo: number) =>
      phone.send<{ createId: number }>('POST', `worktimetrack/${what}`, { timeOffset: minutesAgo * MINUTE });
    const { result } = await press('start', 60);
    // The same press again must not open a second work time. The exact comparison below would show
    // a changed start, and the count of four at the end an additional record.
    await press('start', 60);
    await press('break/start', 30);
    expect((await phone.send('GET', 'worktimetrack')).result).toEqual({
      id: result.createId,
      since: '2025-03-12T10:00:00.000Z',
      breaks: [{ start: '2025-03-12T10:30:00.000Z', end: null }],
    });
    // The break is still open here. Stopping closes it at the same moment as the work time, 10:50,
    // so that no finished record keeps an open break.
    await press('stop', 10);
    // A repeated stop finds nothing running, yet it answers with the id of the record that the
    // first one closed.
    expect((await press('stop', 10)).result).toEqual({ createId: result.createId });
    expect((await phone.send('GET', 'worktimetrack')).result).toBeNull();
    expect(server.company.workTimes.at(-1)).toMatchObject({
      end: '2025-03-12T10:50:00.000Z',
      breaks: [{ end: '2025-03-12T10:50:00.000Z' }],
    });
    const listed = (await phone.send<{ result: object[] }>('GET', 'worktimetracks/result?results=25')).result.result;
    // Three finished work times come with the demo company, and this one makes four. The newest
    // stands first.
    expect(listed).toHaveLength(4);
    expect(listed[0]).toMatchObject({
      id: result.createId,
      track: { start: '2025-03-12T10:00:00.000Z', end: '2025-03-12T10:50:00.000Z' },
      shiftCases: [{ name: 'Tagdienst Zentrallager' }],
    });
  });

  it('clocks the time on each site apart', async () => {
    await phone.logIn('guard');
    await phone.send('POST', 'zonetimetrack/zone/11/start', {});
    await phone.send('POST', 'zonetimetrack/11/break/start', {});
    // No request here sends an age, so the start is the clock's present time, 11:00.
    const running = { since: '2025-03-12T11:00:00.000Z', breaks: [{ end: null }] };
    expect((await phone.send('GET', 'zonetimetrack?zoneId=11')).result).toMatchObject(running);
    expect((await phone.send('GET', 'zone/11')).result).toMatchObject({ timetrack: running });
    expect((await phone.send('GET', 'zonetimetrack?zoneId=12')).result).toBeNull();
    // Time on a site does not start the work time of the day; the two are clocked independently.
    expect((await phone.send('GET', 'worktimetrack')).result).toBeNull();
    await phone.send('POST', 'zonetimetrack/zone/11/stop', {});
    const { result } = await phone.send('GET', 'zonetimetracks/result?results=25&query=zone|=|11');
    // The clock has stood still, so the track ends at the very moment it began.
    expect(result).toMatchObject({ result: [{ track: { end: running.since } }, {}, {}, {}] });
  });

  it('takes the time of an event from its age', async () => {
    await phone.logIn('guard');
    clock.moveTo(clock.now() + 90 * MINUTE);
    // The clock shows 12:30 by now, and an event 60 minutes old happened at 11:30. The request log
    // keeps both, the arrival as `time` and the other as `eventTime`.
    await phone.send('POST', 'checkpointcases', { identifier: '04D10A01', timeOffset: 60 * MINUTE });
    expect(server.company.scans).toMatchObject([{ checkpointId: 1101, time: '2025-03-12T11:30:00.000Z' }]);
    expect(server.requests.at(-1)).toMatchObject({
      time: '2025-03-12T12:30:00.000Z',
      eventTime: '2025-03-12T11:30:00.000Z',
    });
  });

  it('gives ids that later requests use, and does a repeated request again', async () => {
    await phone.logIn('guard');
    const first = await phone.send<{ createId: number }>('POST', 'incidents', incident);
    // Identical reports make two incidents with rising ids, unlike the repeated presses of the
    // work time, which are recognised.
    const second = await phone.send<{ createId: number }>('POST', 'incidents', incident);
    expect(second.result.createId).toBeGreaterThan(first.result.createId);

    // A multipart form carries text and files only, so the numbers go as strings and the server
    // has to convert them. The token travels as a field of the form. The recorded size of 7 is the
    // length of `picture`, and an age of five minutes turns 11:00 into 10:55.
    const form = new FormData();
    form.set('file', new Blob(['picture'], { type: 'image/jpeg' }), 'image.jpg');
    form.set('totalAmount', '1');
    form.set('timeOffset', String(5 * MINUTE));
    form.set('token', phone.token);
    const answer = await phone.send('POST', `incident/${second.result.createId}/files`, form);

    expect(answer).toMatchObject({ status: 100 });
    expect(server.company.incidents.at(-1)?.files).toMatchObject([{ name: 'image.jpg', type: 'image/jpeg' }]);
    expect(server.requests.at(-1)).toMatchObject({
      user: 'guard',
      files: [{ field: 'file', name: 'image.jpg', size: 7 }],
      eventTime: '2025-03-12T10:55:00.000Z',
    });
  });

  it.each([
    ['an unknown route', 'GET', 'moonphases', undefined, 'REQUESTED_NOT_FOUND'],
    ['an unknown record', 'POST', 'memo/1/comments', { message: 'Hallo' }, 'REQUESTED_NOT_FOUND'],
    ["another site's checkpoint", 'POST', 'checkpointcases', { identifier: '04D10D01' }, 'NOT_ALLOWED'],
    ['a missing field', 'POST', 'checkpointcases', {}, 'INVALID_REQUEST'],
    ['administration by a guard', 'GET', 'users', undefined, 'NOT_ALLOWED'],
    ["a guard's new checkpoint", 'POST', 'checkpoints', { zoneId: 11, tagId: '04F1', name: 'Tor' }, 'NOT_ALLOWED'],
    ["a guard's threshold", 'PUT', 'checkpoint/1104', { signalThreshold: -60 }, 'NOT_ALLOWED'],
    ["another user's tours", 'GET', 'tourcases?userId=103&status=50', undefined, 'NOT_ALLOWED'],
  ])('refuses %s inside the envelope', async (_case, method, route, body, msg) => {
    await phone.logIn('guard');
    // Whatever the reason, a refusal has the same shape: status 300 and code 1 in the body, with
    // only `msg` telling the cases apart.
    expect(await phone.send(method, route, body)).toMatchObject({ status: 300, error: { code: 1, msg } });
  });

  it('refuses a body that is no JSON, and takes none for an empty one', async () => {
    await phone.logIn('guard');
    // Uses `fetch` directly to send text that is broken JSON, or no body at all. Fastify by
    // default refuses an empty body under this content type, so the API has to allow it
    // explicitly.
    const send = async (body?: string) => {
      const headers = { Authorization: phone.token, 'Content-Type': 'application/json' };
      const response = await fetch(`${phone.address}/api/worktimetrack/start`, { method: 'POST', headers, body });
      return response.json() as Promise<unknown>;
    };
    expect(await send('{"timeOffset":')).toMatchObject({ status: 300, error: { msg: 'INVALID_REQUEST' } });
    expect(await send()).toMatchObject({ status: 100 });
  });

  it('refuses what the company has not booked, and clocks everybody', async () => {
    await phone.logIn('hoffmann');
    for (const route of ['cases?own=true', 'myshifts']) {
      expect(await phone.send('GET', route), route).toMatchObject({ error: { msg: 'NOT_ALLOWED' } });
    }
    // This user has neither the modules nor `app.user.timetrack`, and her work time starts all the
    // same.
    await phone.send('POST', 'worktimetrack/start', {});
    expect(await phone.send('GET', 'worktimetrack')).toMatchObject({ result: { since: '2025-03-12T11:00:00.000Z' } });
  });

  it('lists no secret among the requests', async () => {
    // The wrong password is intended: what was typed must not be listed even when the login fails.
    await phone.send('POST', 'auth/app', { username: 'guard', password: 'swordfish' });
    await phone.send('POST', 'auth/app', { tag_id: '04A2B3C4' });
    // The requests below need administration rights, which a guard lacks. They carry the tag id in
    // a query under two names and in a body, and the form carries the token.
    await phone.logIn('supervisor');
    await phone.send('GET', 'users?tagId=04A2B3C4');
    await phone.send('GET', 'scannables?identifier=04A2B3C4');
    await phone.send('PUT', 'user/103', { authCardTagId: '04ABCDEF' });
    const form = new FormData();
    form.set('log', new Blob(['log']), 'logcat.zip');
    form.set('token', phone.token);
    await phone.send('POST', 'feedbacks', form);

    // Searching the whole list as one text finds a secret in any field, also in one added later.
    const listed = JSON.stringify(server.requests);
    for (const secret of ['swordfish', '04A2B3C4', '04ABCDEF', phone.token]) expect(listed).not.toContain(secret);
    expect(server.requests[0]).toMatchObject({ route: 'auth/app', body: { username: 'guard', password: '***' } });
  });

  it('lets a page from another origin read its headers', async () => {
    const preflight = await phone.raw('OPTIONS', 'user');
    expect(preflight.status).toBe(204);
    expect(preflight.headers.get('Access-Control-Allow-Headers')).toContain('Authorization');
    expect(preflight.headers.get('Access-Control-Allow-Methods')).toContain('DELETE');

    const { headers } = await phone.send('POST', 'auth/app', { username: 'guard', password: 'guard' });
    expect(headers.get('Access-Control-Allow-Origin')).toBe('*');
    // A browser hides `Authorization` and `Date` from a page of another origin unless they are
    // named here.
    expect(headers.get('Access-Control-Expose-Headers')).toBe('Authorization, Content-Length, Date');
    // The header follows the movable clock and not the computer's time, so a client can set its
    // own time by it.
    expect(headers.get('Date')).toBe('Wed, 12 Mar 2025 11:00:00 GMT');
    // Only the login is recorded. The preflight, which browsers send on their own, leaves no
    // entry.
    expect(server.requests).toHaveLength(1);
  });

  it('holds a poll open until an event of its types comes, and keeps the others', async () => {
    await phone.logIn('nowak');
    // User 103 is the one logged in. Her event is of a type that the first polls do not ask for,
    // so it has to wait; the other event belongs to user 101 and must not reach her.
    server.pushEvent(103, { event: 'CASE::ASSIGNED', data: {} });
    server.pushEvent(101, { event: 'alarm:confirmed', data: {} });

    const hungUp = new AbortController();
    const lost = phone.raw('PUT', 'notification/poll?type=[memo,alarm]', {}, hungUp.signal);
    // Hanging up makes sense only once the server holds the poll. Aborting earlier could mean that
    // it never arrives.
    await vi.waitFor(() => expect(server.requests.at(-1)?.route).toBe('notification/poll'));
    hungUp.abort();
    await expect(lost).rejects.toThrow();

    const poll = phone.send('PUT', 'notification/poll?type=[memo,alarm]', {});
    // Login, lost poll and this poll make three requests. Waiting for the third ensures that the
    // event meets an open poll, and the abandoned one must not swallow it.
    await vi.waitFor(() => expect(server.requests).toHaveLength(3));
    server.pushEvent(103, { event: 'alarm:confirmed', data: { id: 1 } });
    expect((await poll).result).toEqual([{ event: 'alarm:confirmed', data: { id: 1 } }]);
    // The event from the beginning is still there. The type `case` finds `CASE::ASSIGNED`, so
    // upper and lower case do not matter.
    expect((await phone.send('PUT', 'notification/poll?type=[case]', {})).result).toHaveLength(1);
  });

  it('tells everybody who is logged in of a memo that the office writes', async () => {
    await phone.logIn('guard');
    // Names neither a user nor data. The event therefore goes to everybody logged in, and the
    // server adds the memo's id itself.
    const body = JSON.stringify({ event: 'MEMO::NEW' });
    const headers = { 'Content-Type': 'application/json' };
    await fetch(`${phone.address}/dev/events`, { method: 'POST', body, headers });
    const [memo] = server.company.memos;
    const { result } = await phone.send('PUT', 'notification/poll?type=[memo]', {});
    expect(result).toEqual([{ event: 'MEMO::NEW', data: { id: memo.id } }]);
    await phone.send('POST', `memo/${memo.id}/version/${memo.version_id}/confirm`);
    expect(Object.keys(memo.confirmed)).toEqual(['101']);
  });

  it('changes a password by the rule', async () => {
    await phone.logIn('trainee');
    expect(await phone.send('GET', 'user')).toMatchObject({ result: { require_password_change: true } });
    // A refused password changes nothing; the flag goes only with the accepted one, as the login
    // and the last line show.
    expect(await phone.send('PUT', 'user', { password: 'kurz' })).toMatchObject({ error: { msg: 'INVALID_PASSWORD' } });
    await phone.send('PUT', 'user', { password: 'Nachtwache24' });
    const answer = await phone.send('POST', 'auth/app', { username: 'trainee', password: 'Nachtwache24' });
    expect(answer).toMatchObject({ status: 100 });
    expect(await phone.send('GET', 'user')).toMatchObject({ result: { require_password_change: false } });
  });
});

it('serves the built app and asks browsers to look for a newer one', async () => {
  const www = await mkdtemp(join(tmpdir(), 'www-'));
  await writeFile(join(www, 'index.html'), '<title>Quillmaren</title>');
  const server = await createServer({ www });
  try {
    const address = await server.listen();
    const page = await fetch(`${address}/?phone=android`);
    expect(await page.text()).toContain('Quillmaren');
    expect(page.headers.get('Cache-Control')).toBe('no-cache');
    expect((await fetch(`${address}/missing.js`)).status).toBe(404);
    // An unknown API route answers with HTTP 200, because the refusal is in the body, while a
    // missing file is a real 404.
    expect((await fetch(`${address}/api/missing`)).status).toBe(200);
  } finally {
    // Runs also when an expectation fails. The server closes before its folder is deleted.
    await server.close();
    await rm(www, { recursive: true });
  }
});
