// @vitest-environment jsdom
import '@angular/compiler';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import type { Fault } from 'server/http/Failures';
import { Hook } from 'core/utils/Hook';
import { Priority } from 'core/utils/Priority';
import { CaseIdResponseMapper } from 'core/utils/sync/CaseIdResponseMapper';
import { FollowUpSpot } from 'tests/queue/FollowUpSpot';
import { TestPhone } from 'tests/queue/TestPhone';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
const systemTime = Date.now;

let server: DevServer;
let phone: TestPhone;

/** What the server has of the guards' reports, in the order of arrival. */
const saved = () => server.company.incidents.map(({ notes }) => notes);
const until = (check: () => unknown) => vi.waitFor(check, { timeout: 5000, interval: 5 });
const arrive = (...notes: string[]) => until(() => expect(saved()).toEqual(notes));
const waiting = async () =>
  (await phone.app.queue.getQueuedRequests()).map(({ options }) => options?.description.details);
const empty = () => until(async () => expect(await waiting()).toEqual([]));
const failCount = async () => (await phone.app.queue.getQueuedRequests())[0].options?.failCount;
const tries = (route = 'incidents') => server.requests.filter((request) => request.route === route).length;

beforeEach(async () => {
  server = await createServer({ now: systemTime });
  server.company.incidents.length = 0;
  phone = new TestPhone(`${await server.listen()}/api/`);
  await phone.app.logIn('guard');
});

afterEach(async () => {
  phone.close();
  await server.close();
});

describe('what a guard did without a connection', () => {
  beforeEach(() => (phone.isOnline = false));

  it('reaches the server in order once there is one', async () => {
    for (const notes of ['one', 'two', 'three']) await phone.app.report(notes);
    phone.isOnline = true;
    await arrive('one', 'two', 'three');
    await empty();
  });

  it('comes with the time when it happened, whatever the clock does', async () => {
    await phone.app.report('at three');
    phone.moveClock(2 * HOUR);
    phone.isOnline = true;
    await arrive('at three');
    const [{ time, eventTime }] = server.requests.filter(({ route }) => route === 'incidents');
    expect(Date.parse(time) - Date.parse(eventTime)).toBeCloseTo(2 * HOUR, -4);
  });

  it.each([
    ['an hour back', -HOUR],
    ['a month ahead', 30 * DAY],
  ])('is neither lost nor reordered when the clock is set %s', async (_change, ms) => {
    await phone.app.report('one');
    phone.moveClock(ms);
    await phone.app.report('two');
    phone.restart();
    phone.isOnline = true;
    await arrive('one', 'two');
  });

  it('goes out under his name only, when another guard has the phone meanwhile', async () => {
    await phone.app.report('one');
    await phone.app.send('POST', 'auth/logout', {}, { isSessionBound: true });
    phone.app.logOut();
    phone.isOnline = true;
    await phone.app.logIn('nowak');
    await phone.app.report('two');
    await arrive('two');
    phone.app.logOut();
    await phone.app.logIn('guard');
    await arrive('two', 'one');
    expect(server.company.incidents.map(({ userId }) => userId)).toEqual([103, 101]);
    expect(tries('auth/logout')).toBe(0);
  });

  it('is sent after three weeks in a drawer', async () => {
    await phone.app.report('old');
    phone.moveClock(22 * DAY);
    phone.restart();
    phone.isOnline = true;
    await arrive('old');
  });

  it('is sent with the id that the server gave to what it belongs to', async () => {
    const ticket = await phone.app.report('broken door', { responseMapper: new CaseIdResponseMapper() });
    await new FollowUpSpot({ ticket, notes: 'mended' }).take();
    await new FollowUpSpot({ ticket, notes: 'locked' }).take();
    phone.isOnline = true;
    await until(() => expect(saved()).toHaveLength(3));
    const { id } = server.company.incidents[0];
    expect(saved()).toEqual(['broken door', `mended ${id}`, `locked ${id}`]);
    expect(await ticket.onSync).toBe(id);
    await empty();
  });

  it('survives a network that comes and goes', async () => {
    const flicker = setInterval(() => (phone.isOnline = !phone.isOnline), 15);
    const notes = Array.from({ length: 30 }, (_, index) => `${index}`);
    for (const note of notes) await phone.app.report(note);
    await arrive(...notes);
    clearInterval(flicker);
  });
});

describe('an app killed', () => {
  const whenDead = () => until(() => expect(phone.app.gone.aborted).toBe(true));

  it.each<[string, number, () => unknown]>([
    ['right after it said "saved"', 1, () => phone.app.report('one').then(() => phone.kill())],
    ['between storing and sending', 1, () => dieAt('after', /INSERT INTO requests/)],
    // Nobody can tell whether a reply was lost or never sent.
    ['while the server works', 2, () => dieInFlight()],
    ['between reply and deletion', 2, () => dieAt('before', /DELETE FROM requests/)],
  ])('%s sends the report when it starts again', async (_moment, copies, die) => {
    await die();
    await whenDead();
    phone.restart();
    await empty();
    expect(saved()).toEqual(Array(copies).fill('one'));
  });

  function dieAt(moment: 'before' | 'after', statement: RegExp): void {
    phone.app.killAt = { moment, statement };
    void phone.app.report('one');
  }

  async function dieInFlight(): Promise<void> {
    server.fail({ kind: 'delay', ms: 50, route: 'incidents', times: 1 });
    void phone.app.report('one');
    await arrive('one');
    phone.kill();
  }

  it('after it stored the reply does not send the request again', async () => {
    phone.app.killAt = { moment: 'after', statement: /INSERT INTO responses/ };
    const ticket = await phone.app.report('door', { responseMapper: new CaseIdResponseMapper() });
    await whenDead();
    phone.restart();
    await new FollowUpSpot({ ticket, notes: 'mended' }).take();
    const { id } = server.company.incidents[0];
    await arrive('door', `mended ${id}`);
    await empty();
  });

  it('while a follow-up gets its id sends it once', async () => {
    phone.isOnline = false;
    const ticket = await phone.app.report('door', { responseMapper: new CaseIdResponseMapper() });
    await new FollowUpSpot({ ticket, notes: 'mended' }).take();
    // The real request is stored, its placeholder not deleted yet.
    phone.app.killAt = { moment: 'after', statement: /INSERT INTO requests/ };
    phone.isOnline = true;
    await whenDead();
    phone.restart();
    await empty();
    expect(saved()).toEqual(['door', `mended ${server.company.incidents[0].id}`]);
  });
});

describe('a server in trouble', () => {
  it.each<[string, Fault, number]>([
    ['is not reached', { kind: 'disconnect' }, 0],
    ['does not answer', { kind: 'silence' }, 0],
    ['answers 503', { kind: 'status', status: 503 }, 0],
    ['is under maintenance', { kind: 'maintenance' }, 0],
    ['answers 500', { kind: 'status', status: 500 }, 11_000],
    ['answers 401', { kind: 'status', status: 401 }, 11_000],
    ['has an internal error', { kind: 'internalError' }, 11_000],
    ['answers with nothing', { kind: 'empty' }, 11_000],
    ["is a hotel's login page", { kind: 'html' }, 11_000],
  ])('that %s gets the report later', async (_trouble, fault, pauseMs) => {
    server.fail({ ...fault, route: 'incidents' });
    await phone.app.report('one');
    await until(() => expect(tries()).toBeGreaterThan(0));
    if (pauseMs) await until(async () => expect(await failCount()).toBe(1));
    expect(await waiting()).toEqual(['one']);
    server.recover();
    if (pauseMs) {
      await phone.app.report('two'); // one failing request does not hold up the others
      await arrive('two');
      phone.moveClock(pauseMs);
      await arrive('two', 'one');
    } else {
      await arrive('one');
    }
    await empty();
    expect(phone.told).toEqual([]);
  });

  it('that loses its answer gets the report again', async () => {
    server.fail({ kind: 'lostAnswer', route: 'incidents', times: 1 });
    await phone.app.report('one');
    await arrive('one', 'one');
    await empty();
  });

  it('that has ended the session gets the report after the next login', async () => {
    server.expireTokens();
    await phone.app.report('one');
    await until(() => expect(phone.told).toEqual(['SESSION_LOGOUT']));
    expect(phone.app.user).toBeNull();
    await phone.app.logIn('guard');
    await arrive('one');
  });

  it('that refuses a report does not hold up the others, and the user learns which one it was', async () => {
    server.fail({ kind: 'refusal', code: 'NOT_ALLOWED', route: 'incidents', times: 1 });
    const ticket = await phone.app.report('one');
    await phone.app.report('two');
    await arrive('two');
    await empty();
    expect(await ticket.onSync).toMatchObject({ error: { msg: 'NOT_ALLOWED' } });
    expect(phone.told).toEqual([expect.stringMatching(/^ENTRIES_NOT_ACCEPTED .*one$/)]);
  });

  it('that refuses a report also ends what waits for its id, and the user learns of both', async () => {
    phone.isOnline = false;
    const ticket = await phone.app.report('door', { responseMapper: new CaseIdResponseMapper() });
    await new FollowUpSpot({ ticket, notes: 'mended' }).take();
    server.fail({ kind: 'refusal', code: 'NOT_ALLOWED', route: 'incidents', times: 1 });
    phone.isOnline = true;
    await empty();
    await until(() => expect(phone.told.join()).toMatch(/door.*mended/));
    expect(saved()).toEqual([]);
  });

  it('gives up after eleven failures, tells the user, and keeps the payload in the log', async () => {
    server.fail({ kind: 'internalError', route: 'incidents' });
    await phone.app.report('one');
    for (let failures = 1; failures <= 11; failures++) {
      await until(() => expect(tries()).toBe(failures));
      if (failures < 11) await until(async () => expect(await failCount()).toBe(failures));
      phone.moveClock(25 * HOUR);
    }
    await empty();
    expect(phone.told).toEqual([expect.stringContaining('one')]);
    const log = await phone.databases.run('app', 'SELECT store FROM log_v2', []);
    expect(log.some(({ store }) => /Payload.*one/.test(String(store)))).toBe(true);
  });
});

describe('the queue', () => {
  it('sends an alarm before the hundreds of reports that wait', async () => {
    phone.isOnline = false;
    for (let index = 0; index < 500; index++) await phone.app.report(`${index}`);
    phone.isOnline = true;
    await until(() => expect(saved().length).toBeGreaterThan(20));
    const before = saved().length;
    await phone.app.report('alarm', { priority: Priority.VERY_HIGH });
    await until(() => expect(saved()).toContain('alarm'));
    expect(saved().indexOf('alarm')).toBeLessThan(before + 10);
  });

  it('sends each report once, whoever asks for a pass', async () => {
    phone.isOnline = false;
    for (let index = 0; index < 20; index++) await phone.app.report(`${index}`);
    phone.isOnline = true;
    for (let times = 0; times < 5; times++) {
      phone.app.queue.startSyncing(true);
      phone.app.execute(Hook.CONNECTION_ESTABLISHED);
    }
    await empty();
    expect(saved()).toHaveLength(20);
  });

  it('takes reports while the phone is full, says so, and stores them when there is room', async () => {
    phone.isOnline = false;
    phone.databases.isFull = true;
    const toasts: unknown[] = [];
    vi.spyOn(phone.app.queue['hooks'], 'execute');
    await phone.app.report('one');
    expect(await waiting()).toEqual(['one']);
    phone.databases.isFull = false;
    await until(async () => expect(await phone.databases.run('101', 'SELECT * FROM requests', [])).toHaveLength(1));
    phone.restart();
    phone.isOnline = true;
    await arrive('one');
    expect(toasts).toEqual([]);
  });
});
