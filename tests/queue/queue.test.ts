// @vitest-environment jsdom
import '@angular/compiler';
import { parse, stringify } from 'flatted';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { clock } from 'phone/testing/clock';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import type { Fault } from 'server/http/Failures';
import { CommentBroker } from 'core/module/comments/CommentBroker';
import { BeaconBroker } from 'core/module/scannable/checkpoint/beacon/BeaconBroker';
import { CheckPointBroker } from 'core/module/scannable/checkpoint/CheckPointBroker';
import { TourPointBroker } from 'core/module/task/tour/TourPointBroker';
import { Config } from 'core/utils/config/Config';
import { FileSystem } from 'core/utils/files/FileSystem';
import { Hook } from 'core/utils/Hook';
import { HookService } from 'core/utils/HookService';
import { Http } from 'core/utils/http/Http';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { registerModels } from 'core/utils/model/modelRegistry';
import { Observer } from 'core/utils/model/Observer';
import { Priority } from 'core/utils/Priority';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { CaseIdResponseMapper } from 'core/utils/sync/CaseIdResponseMapper';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { UnwrittenRequests } from 'core/utils/sync/UnwrittenRequests';
import { hasTranslation } from 'core/utils/translation/translate';
import { usePhoneTransfer } from 'tests/queue/PhoneTransfer';
import { incident } from 'tests/queue/TestApp';
import { FollowUpSpot } from 'tests/queue/FollowUpSpot';
import { TestPhone } from 'tests/queue/TestPhone';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

/**
 * beforeEach replaces both for each test. The helpers below read them when called, not when
 * defined, so they work on the current test's server and phone.
 */
let server: DevServer;
let phone: TestPhone;

/** What the server has of the guards' reports, in the order of arrival. */
const saved = () => server.company.incidents.map(({ notes }) => notes);
/**
 * A check counts as failed only when it throws or rejects. One that merely returns false ends the
 * wait at once, so conditions have to go through expect.
 */
const until = (check: () => unknown) => vi.waitFor(check, { timeout: 60_000, interval: 5 });
/**
 * Compares the whole list, so a test has to repeat what arrived earlier, and a duplicate, a gap or
 * a swapped pair makes the wait time out. It passes in the first moment the lists match; a copy
 * that comes later shows only in a further check.
 */
const arrive = (...notes: string[]) => until(() => expect(saved()).toEqual(notes));
/**
 * Asks the queue, not the table, so it also lists entries that exist only in memory because the
 * database did not take them.
 */
const waiting = async () =>
  (await phone.app.queue.getQueuedRequests()).map(({ options }) => options?.description.details);
const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
/**
 * An entry leaves the queue some time after the server has the report, which is why many tests
 * wait for this after arrive() before they count copies or restart the phone.
 */
const empty = () => until(async () => expect(await waiting()).toEqual([]));
/**
 * Reads the table itself, past the queue: what is found here is what a restart can bring back. 101
 * is the user id of 'guard', whose requests have a database of their own.
 */
const rows = () => phone.databases.run('101', 'SELECT hash FROM requests', []);
/**
 * For proving that something does not happen. There is no condition to wait for then, so the queue
 * just gets time in which it could go wrong.
 */
const somePasses = () => sleep(200);
/**
 * Looks at the first entry of the queue only. With an empty queue the index access throws, which
 * until() takes as "not yet"; waiting for a count therefore also waits for the entry to exist.
 */
const failCount = async () => (await phone.app.queue.getQueuedRequests())[0].options?.failCount;
/**
 * Counts requests that reached the server, including those answered with a fault, whereas saved()
 * holds only what it stored. The route has to match exactly: 'incidents/stuck' does not count as
 * 'incidents'.
 */
const tries = (route = 'incidents') => server.requests.filter((request) => request.route === route).length;

// The server has to listen before the phone can be given its address. The list of incidents is
// emptied in place so that saved() starts from nothing. Hooks inside a describe run after this
// one, so they find a phone that is logged in and online.
beforeEach(async () => {
  server = await createServer({ clock });
  server.company.incidents.length = 0;
  phone = new TestPhone(`${await server.listen()}/api/`);
  await phone.app.logIn('guard');
});

// Some tests spy on things that outlive the phone, such as performance.now or
// FollowUpSpot.prototype. Without the restore, the tests after them would run with a frozen time
// or a throwing method.
afterEach(async () => {
  vi.restoreAllMocks();
  phone.close();
  await server.close();
});

describe('what a guard did without a connection', () => {
  beforeEach(() => (phone.isOnline = false));

  it('reaches the server in order once there is one', async () => {
    // Each report is awaited before the next one starts, so the order in which they were made is
    // beyond doubt.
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
    // A precision of -4 allows a difference of up to 10,000 / 2 = 5,000 ms. The sending time must
    // thus lie two hours after the event, give or take five seconds.
    expect(Date.parse(time) - Date.parse(eventTime)).toBeCloseTo(2 * HOUR, -4);
  });

  // With the clock an hour back, 'two' carries an earlier time than 'one', so sorting by time
  // alone would swap them. With the clock a month ahead, 'one' suddenly looks a month old and must
  // not be dropped for its age. The restart makes the queue rebuild the order from the database.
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
    // The logout is queued offline and bound to the session of that moment. By the time there is a
    // connection the session is over, so the request is dropped: the count of its route at the end
    // is 0.
    await phone.app.send('POST', 'auth/logout', {}, { isSessionBound: true });
    phone.app.logOut();
    phone.isOnline = true;
    await phone.app.logIn('nowak');
    await phone.app.report('two');
    // The exact comparison also proves that 'one' stays behind while the other guard is logged in.
    // It goes out only after its own author is back, which the user ids 103 and 101 confirm in
    // that order.
    await arrive('two');
    phone.app.logOut();
    await phone.app.logIn('guard');
    await arrive('two', 'one');
    expect(server.company.incidents.map(({ userId }) => userId)).toEqual([103, 101]);
    expect(tries('auth/logout')).toBe(0);
  });

  it('is sent after three weeks in a drawer', async () => {
    await phone.app.report('old');
    // Age alone does not end a report. It only lowers the number of failures that are allowed, and
    // this one has not been tried yet.
    phone.moveClock(22 * DAY);
    phone.restart();
    phone.isOnline = true;
    await arrive('old');
  });

  it('is sent with the id that the server gave to what it belongs to', async () => {
    const ticket = await phone.app.report('broken door', { responseMapper: new CaseIdResponseMapper() });
    // The server has given no id yet, so the follow-up holds the ticket of its report. Once the
    // reply is there, CaseIdResponseMapper turns it into the bare id, which goes into the notes
    // and is also what ticket.onSync resolves to.
    await new FollowUpSpot({ ticket, notes: 'mended' }).take();
    await new FollowUpSpot({ ticket, notes: 'locked' }).take();
    phone.isOnline = true;
    // Waits for the number first, because the expected texts contain an id that exists only after
    // the first report has been stored.
    await until(() => expect(saved()).toHaveLength(3));
    const { id } = server.company.incidents[0];
    expect(saved()).toEqual(['broken door', `mended ${id}`, `locked ${id}`]);
    expect(await ticket.onSync).toBe(id);
    await empty();
  });

  it('survives a network that comes and goes', async () => {
    // Started before the first report, so that reports are made as well as sent in both states,
    // and requests are begun just before the connection goes.
    const flicker = setInterval(() => (phone.isOnline = !phone.isOnline), 15);
    const notes = Array.from({ length: 30 }, (_, index) => `${index}`);
    for (const note of notes) await phone.app.report(note);
    await arrive(...notes);
    clearInterval(flicker);
  });
});

describe('an app killed', () => {
  // The kill set by killAt happens inside the app, at a moment the test does not control.
  // Restarting before it has struck would leave the old app running into the trap during or after
  // the restart.
  const whenDead = () => until(() => expect(phone.app.gone.aborted).toBe(true));

  // The number says how many copies the server has in the end. It is 1 if the app died before the
  // request went out, and 2 if the server had stored the report but the phone had not yet noted it
  // as done. Sending twice is accepted here, losing a report is not.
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
    // The second sending has to be over before the copies are counted; otherwise a count of 1
    // could simply mean that the other copy is still on its way.
    await empty();
    expect(saved()).toEqual(Array(copies).fill('one'));
  });

  // The trap has to be set before the report is made, as the INSERT comes right with it. The
  // report is not awaited, because the app may die before its promise settles; callers wait for
  // whenDead() instead.
  function dieAt(moment: 'before' | 'after', statement: RegExp): void {
    phone.app.killAt = { moment, statement };
    void phone.app.report('one');
  }

  async function dieInFlight(): Promise<void> {
    // The server stores the report but holds its answer back for 50 ms. arrive() looks every 5 ms,
    // so the kill falls into that gap. With times: 1 the second sending after the restart is
    // answered normally.
    server.fail({ kind: 'delay', ms: 50, route: 'incidents', times: 1 });
    void phone.app.report('one');
    await arrive('one');
    phone.kill();
  }

  // The reply is in the database but the request may be there too. After the restart the stored
  // reply must win: the old ticket still yields the id, and a second 'door' would break the exact
  // comparison.
  it('after it stored the reply does not send the request again', async () => {
    phone.app.killAt = { moment: 'after', statement: /INSERT INTO responses/ };
    const ticket = await phone.app.report('door', { responseMapper: new CaseIdResponseMapper() });
    await whenDead();
    phone.restart();
    await new FollowUpSpot({ ticket, notes: 'mended' }).take();
    // Can be read without waiting: the app died after storing the reply, so the server must have
    // the report by now.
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
    // Going online springs the trap. It could only be set after both entries had been stored,
    // since their own INSERT INTO requests would have matched as well.
    phone.isOnline = true;
    await whenDead();
    phone.restart();
    await empty();
    expect(saved()).toEqual(['door', `mended ${server.company.incidents[0].id}`]);
  });
});

describe('a server in trouble', () => {
  // The last column is how far the clock must move before the report is tried again. With 0, the
  // report goes out by itself once the server is back. With 11,000, the answer counts as a failure
  // of this one request, which then pauses while others go on; for example, 503 gives 0 but 500
  // gives 11,000.
  it.each<[string, Fault, number]>([
    ['is not reached', { kind: 'disconnect' }, 0],
    ['does not answer', { kind: 'silence' }, 0],
    ['answers 503', { kind: 'status', status: 503 }, 0],
    ['is under maintenance', { kind: 'maintenance' }, 0],
    ['answers 500', { kind: 'status', status: 500 }, 11_000],
    ['answers 401', { kind: 'status', status: 401 }, 11_000],
    ['has an internal error', { kind: 'internalError' }, 11_000],
    ['answers with nothing', { kind: 'empty' }, 11_000],
    ["is a hotel's login page", { kind: 'html' }, 0],
    ['is hidden by a gateway', { kind: 'status', status: 200, body: { message: 'no route' } }, 0],
  ])('that %s gets the report later', async (_trouble, fault, pauseMs) => {
    server.fail({ ...fault, route: 'incidents' });
    await phone.app.report('one');
    // The fault has no times, so it stays until recover(). The server must be seen to have failed
    // at least once before that, or the test would only show an ordinary sending.
    await until(() => expect(tries()).toBeGreaterThan(0));
    // tries() rises when the request arrives, failCount only when the phone has dealt with the
    // answer. Moving the clock between the two would be useless, as the pause would start after
    // the jump.
    if (pauseMs) await until(async () => expect(await failCount()).toBe(1));
    expect(await waiting()).toEqual(['one']);
    server.recover();
    if (pauseMs) {
      await phone.app.report('two'); // one failing request does not hold up the others
      await arrive('two');
      // Without this jump 'one' would still be pausing, which is why 'two' stands before it in the
      // result.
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
    // To the phone a lost answer looks the same as a request that never arrived, so it sends again
    // and the server ends up with two copies.
    await arrive('one', 'one');
    await empty();
  });

  it('that has ended the session gets the report after the next login', async () => {
    server.expireTokens();
    await phone.app.report('one');
    // The server ends the session, so the phone logs the user out and tells him. The report must
    // outlast this and go out under the next session of the same user.
    await until(() => expect(phone.told).toEqual(['SESSION_LOGOUT']));
    expect(phone.app.user).toBeNull();
    await phone.app.logIn('guard');
    await arrive('one');
  });

  it('that refuses a report does not hold up the others, and the user learns which one it was', async () => {
    // A refusal is final, unlike the faults above: the entry leaves the queue without further
    // tries. The one refusal hits 'one', because that is sent first.
    server.fail({ kind: 'refusal', code: 'NOT_ALLOWED', route: 'incidents', times: 1 });
    const ticket = await phone.app.report('one');
    await phone.app.report('two');
    await arrive('two');
    await empty();
    // The ticket resolves with the error in place of a result. It does not reject, so whoever
    // waits for it has to look for error.
    expect(await ticket.onSync).toMatchObject({ error: { msg: 'NOT_ALLOWED' } });
    expect(phone.told).toEqual([expect.stringMatching(/^ENTRIES_NOT_ACCEPTED .*one$/)]);
  });

  it('that refuses a report also ends what waits for its id, and the user learns of both', async () => {
    phone.isOnline = false;
    const ticket = await phone.app.report('door', { responseMapper: new CaseIdResponseMapper() });
    // The follow-up cannot be sent without the id of 'door'. When 'door' is refused there will
    // never be one, so the follow-up has to end as well, or it would stay in the queue for good.
    await new FollowUpSpot({ ticket, notes: 'mended' }).take();
    server.fail({ kind: 'refusal', code: 'NOT_ALLOWED', route: 'incidents', times: 1 });
    phone.isOnline = true;
    await empty();
    await until(() => expect(phone.told.join()).toMatch(/door.*mended/));
    expect(saved()).toEqual([]);
  });

  // The loop moves the clock 22 days after the first and after the second failure, so the third
  // try is made at an age of 44 days. That failure is the last one allowed, and the entry goes.
  // The next test shows that younger entries get eleven.
  it('has three tries for what is older than three weeks', async () => {
    server.fail({ kind: 'internalError', route: 'incidents' });
    await phone.app.report('old');
    for (let failures = 1; failures <= 2; failures++) {
      await until(async () => expect(await failCount()).toBe(failures));
      phone.moveClock(22 * DAY);
    }
    await empty();
    expect(tries()).toBe(3);
    expect(phone.told).toEqual([expect.stringContaining('old')]);
  });

  it('gives up after eleven failures, tells the user, and keeps the payload in the log', async () => {
    server.fail({ kind: 'internalError', route: 'incidents' });
    await phone.app.report('one');
    for (let failures = 1; failures <= 11; failures++) {
      // The server must have seen the try and the phone must have counted it before the clock may
      // jump over the pause. After the eleventh failure the entry is gone and failCount() would
      // keep throwing, hence the exception. Ten jumps of 25 hours make about 10.4 days, so the
      // shorter limit for entries older than three weeks does not come into play.
      await until(() => expect(tries()).toBe(failures));
      if (failures < 11) await until(async () => expect(await failCount()).toBe(failures));
      phone.moveClock(25 * HOUR);
    }
    await empty();
    expect(phone.told).toEqual([expect.stringContaining('one')]);
    // Once the entry has been given up, this log is where its content can still be found. It lies
    // in the database 'app', not in that of the user.
    const log = await phone.databases.run('app', 'SELECT store FROM log_v2', []);
    expect(log.some(({ store }) => /Payload.*one/.test(String(store)))).toBe(true);
  });
});

describe('a gateway that has no answer for one request', () => {
  it('keeps the others waiting for some passes only, and a login no longer than that', async () => {
    server.fail({ kind: 'status', status: 504, route: 'incidents/stuck' });
    await phone.app.send('POST', 'incidents/stuck', {});
    await phone.app.report('one');
    await arrive('one');
    // The stuck request is sent first and gets three tries, then the pass goes on to 'one'. It
    // stays in the queue, but the progress falls to 0 so that nobody is kept waiting for it, and
    // failCount stays 0 because the gateway's answer is not held against the request.
    expect(tries('incidents/stuck')).toBe(3);
    await until(() => expect(phone.app.queue.oProgress.all.total).toBe(0));
    expect((await phone.app.queue.getQueuedRequests())[0].options?.failCount ?? 0).toBe(0);

    for (const [pauseMs, before] of [
      [20_000, 3],
      [40_000, 4],
    ]) {
      // The pauses grow from 20 to 40 s. In the first round the clock stands at 15 s, still with 3
      // tries, then at 21 s with the fourth. In the second it moves on by 35 s, too little for
      // another try, and after 6 s more the fifth has been made.
      await clock.pass(pauseMs - 5000);
      expect(tries('incidents/stuck')).toBe(before);
      await clock.pass(6000);
      expect(tries('incidents/stuck')).toBe(before + 1);
    }
  });

  it('does not let a stop arrive before its start', async () => {
    // Requests with the same matter are steps of one thing and keep their order among themselves.
    // 'hand back' has to wait behind 'take', while 'other key' belongs to another matter and may
    // pass both.
    const matter = 'key 1';
    server.fail({ kind: 'status', status: 502, route: 'incidents', times: 3 });
    await phone.app.report('take', { matter });
    await phone.app.report('hand back', { matter });
    await phone.app.report('other key', { matter: 'key 2' });
    await arrive('other key');
    await sleep(200);
    expect(await waiting()).toEqual(['take', 'hand back']);
    expect(phone.app.queue.oProgress.all.total).toBe(0);
    await clock.pass('21 s');
    await arrive('other key', 'take', 'hand back');
  });

  it('lets the next steps go on without it when it then fails for a reason of its own', async () => {
    const matter = 'key 1';
    // The faults of one route take effect in the order in which they were set: three answers of
    // 502 first, then internal errors without end. The first kind makes the request rest without
    // being counted, the second kind counts.
    server.fail({ kind: 'status', status: 502, route: 'incidents/stuck', times: 3 });
    server.fail({ kind: 'internalError', route: 'incidents/stuck' });
    await phone.app.send('POST', 'incidents/stuck', {}, { matter, description: { type: 'CAPTURE_EVENT' } });
    await phone.app.report('next', { matter });
    await until(() => expect(tries('incidents/stuck')).toBe(3));
    await clock.pass('21 s');
    // 'next' is held back through the first three counted failures. After the third and one more
    // hour it goes out, though the step before it has still not succeeded; otherwise one broken
    // step would block its matter for as long as it is retried.
    for (let failures = 1; failures <= 3; failures++) {
      await until(async () => expect(await failCount()).toBe(failures));
      expect(saved()).toEqual([]);
      phone.moveClock(HOUR);
    }
    await arrive('next');
  });

  it.each([
    ['an alarm', { priority: Priority.VERY_HIGH }],
    ['the logout', { isSessionBound: true }],
  ])('is asked again and again when it is %s', async (_what, options) => {
    // Eight failures are more than the three tries after which an ordinary request rests. The
    // clock is not moved, so the report can only arrive if these kinds are tried on without such a
    // rest.
    server.fail({ kind: 'status', status: 503, route: 'incidents', times: 8 });
    await phone.app.report('urgent', options);
    await arrive('urgent');
  });

  it('holds up no reports when it is a sign of life, only the logout', async () => {
    // fail() returns a function that ends just this fault, unlike recover().
    const mend = server.fail({ kind: 'status', status: 502, route: 'notifications/app' });
    await phone.app.send('PUT', 'notifications/app', {}, { priority: Priority.HIGH, isSessionBound: true });
    await phone.app.report('one');
    // An ordinary report stands in for the logout: what counts is isSessionBound, and this way its
    // arrival shows in saved(). It has to wait for the sign of life, which is bound to the same
    // session.
    await phone.app.report('logout', { isSessionBound: true });
    await until(() => expect(saved()).toEqual(['one']));
    await until(() => expect(tries('notifications/app')).toBeGreaterThan(4));
    expect(saved()).toEqual(['one']);
    mend();
    await arrive('one', 'logout');
  });
});

describe('a full phone', () => {
  it('sends each report once, however often the app dies before there is room', async () => {
    phone.isOnline = false;
    const ticket = await phone.app.report('door', { responseMapper: new CaseIdResponseMapper() });
    for (const notes of ['one', 'two']) await phone.app.report(notes);
    for (const notes of ['mended', 'locked']) await new FollowUpSpot({ ticket, notes }).take();
    phone.databases.isFull = true;
    // The first follow-up gets through, the second one only after a restart.
    const mend = server.fail({ kind: 'disconnect', route: 'incidents', skip: 4 });
    // Five requests are due, and skip lets the first four through: 'door', 'one', 'two' and
    // 'mended'. 'locked' meets the fault. As the phone is full, the sent rows cannot be cleared
    // away either, so after the restart the queue must know by other means what the server already
    // has.
    phone.isOnline = true;
    await until(() => expect(saved()).toHaveLength(4));
    await somePasses();
    phone.restart();
    mend();
    const { id } = server.company.incidents[0];
    const all = ['door', 'one', 'two', `mended ${id}`, `locked ${id}`];
    await arrive(...all);
    await empty();

    phone.restart();
    await phone.app.report('three');
    await arrive(...all, 'three');
    await somePasses();
    phone.databases.isFull = false;
    // The rows of sent reports go only now that there is room. The restart after it shows that
    // nothing is left that could be sent again.
    await until(async () => expect(await rows()).toEqual([]));
    phone.restart();
    await somePasses();
    expect(saved()).toEqual([...all, 'three']);
    expect(phone.told.join()).not.toContain('ENTRIES_NOT_ACCEPTED');
  });

  it('sends only the newest request of one marker, and after a restart the one that had found room', async () => {
    const report = (notes: string) => phone.app.report(notes, { uniqueMarker: 'ACTIVITY' });
    phone.isOnline = false;
    await report('stored');
    // 'stored' is in the database, but what follows finds no room and lives in memory, where 'two'
    // replaces 'one'. The restart loses the memory, so 'stored' is the newest again.
    phone.databases.isFull = true;
    for (const notes of ['one', 'two']) await report(notes);
    expect(await waiting()).toEqual(['two']);
    await somePasses();
    phone.restart();
    expect(await waiting()).toEqual(['stored']);

    // The phone is still full, so the row of 'stored' cannot be removed when 'three' replaces it.
    // It must nevertheless not be sent, neither now nor after the next restart.
    await report('three');
    phone.isOnline = true;
    await arrive('three');
    await empty();
    phone.restart();
    await empty();
    expect(saved()).toEqual(['three']);
  });

  it('also sends what lies behind something that it cannot delete', async () => {
    phone.isOnline = false;
    await phone.app.send('PUT', 'notifications/app', {}, { priority: Priority.HIGH, isSessionBound: true });
    await phone.app.report('one');
    // Damages the oldest row, which is the sign of life sent first. On the full phone it cannot be
    // deleted, so each pass meets it again; it must neither block 'one' nor be announced more than
    // once.
    await phone.databases.run(
      '101',
      "UPDATE requests SET store = '{}' WHERE date = (SELECT min(date) FROM requests)",
      [],
    );
    phone.databases.isFull = true;
    phone.restart();
    phone.isOnline = true;
    await arrive('one');
    await somePasses();
    expect(phone.told.filter((text) => text.startsWith('ENTRIES'))).toHaveLength(1);
  });

  it('stores what found no room as soon as there is some, also while a pass crawls through photos', async () => {
    // The frozen request must not run into its timeout, or the pass would end by itself. This way
    // both rows can only have been written while the pass was still hanging.
    phone.app.injector.get(Config).stage.httpTimeout = 600_000;
    phone.databases.isFull = true;
    phone.isFrozen = true;
    await phone.app.report('slow');
    await until(() => expect(phone.frozen).toBe(1));
    await phone.app.report('one');
    phone.databases.isFull = false;
    await until(async () => expect(await rows()).toHaveLength(2));
    phone.isFrozen = false;
    phone.restart();
    await arrive('slow', 'one');
  });
});

describe('an entry that the database cannot read', () => {
  // Reads of rows that match the pattern fail, while writing them works. The entries therefore get
  // into the database without trouble, and it shows only when the queue wants them back.
  beforeEach(() => {
    phone.isOnline = false;
    phone.databases.unreadable = /huge/;
  });

  const report = async (...notes: string[]) => {
    for (const one of notes) await phone.app.report(one);
  };
  const isTold = () => until(() => expect(phone.told).toEqual([expect.stringMatching(/^ENTRIES_NOT_ACCEPTED /)]));

  it('holds up no others, and its user learns which one it was', async () => {
    await report('one', 'huge', 'two');
    // Before a restart the queue still knows what the entry was about, though its row cannot be
    // read. That is why the message can name it here, while the test after a restart only expects
    // that there is one.
    expect(await waiting()).toEqual(['one', 'huge', 'two']);
    phone.isOnline = true;
    await arrive('one', 'two');
    await empty();
    await isTold();
    expect(phone.told[0]).toContain('huge');
  });

  it.each([
    ['among others', ['one', 'two']],
    ['alone', []],
  ])('holds up no others after a restart: %s', async (_where, [before, ...after]) => {
    // ['one', 'two'] puts the bad entry in the middle: 'one', 'huge', 'two'. With [] before is
    // undefined and 'huge' stands alone; the wait for 0 reports then passes at once, and the
    // checks after it do the work.
    await report(...(before ? [before] : []), 'huge', ...after);
    phone.restart();
    phone.isOnline = true;
    await until(() => expect(saved()).toHaveLength(before ? 2 : 0));
    await empty();
    await isTold();
    await until(async () => expect(await rows()).toEqual([]));
  });

  it.each([
    ['alone', ['huge']],
    ['the last of many like it', ['one', 'huge 1', 'huge 2', 'huge 3', 'huge 4']],
  ])(
    'holds up nothing on a full phone, and is announced once, however often the app starts: %s',
    async (_where, notes) => {
      await report(...notes);
      phone.databases.isFull = true;
      await report('later');
      phone.isOnline = true;
      const readable = [...notes.filter((one) => !one.includes('huge')), 'later'];
      await arrive(...readable);
      // A message either names the entry or, when its content is out of reach, says that it cannot
      // be read any more, so both patterns count. match() gives null when there is none.
      const announced = () => phone.told.join().match(/huge|any more/g) ?? [];
      // The expected number is that of the unreadable entries. For the long case these are 5 notes
      // + 'later' - 2 readable = 4, for the short one 1 + 1 - 1 = 1. It must not grow with the
      // restarts, though the full phone cannot delete the rows.
      await until(() => expect(announced()).toHaveLength(notes.length + 1 - readable.length));
      for (let starts = 0; starts < 2; starts++) {
        phone.restart();
        await somePasses();
      }
      expect(announced()).toHaveLength(notes.length + 1 - readable.length);
      expect(saved()).toEqual(readable);
    },
  );

  it('is kept when it is the whole database that fails', async () => {
    await report('one', 'huge', 'two');
    // Now each row is unreadable, so the fault lies with the database and not with an entry.
    // Nothing may be given up: after it has recovered all three arrive, 'huge' included, and the
    // user has heard nothing.
    phone.databases.unreadable = /./;
    await somePasses(); // one may have read the first already
    phone.isOnline = true;
    await somePasses();
    phone.restart();
    await somePasses();
    expect(saved()).toEqual([]);
    phone.databases.unreadable = undefined;
    await arrive('one', 'huge', 'two');
    expect(phone.told).toEqual([]);
  });

  it.each([
    ['at once', false],
    ['after a restart', true],
  ])('ends only what waits for it when it is a reply, %s', async (_when, isRestarted) => {
    phone.isOnline = true;
    const ticket = await phone.app.report('door', { responseMapper: new CaseIdResponseMapper() });
    await arrive('door');
    // The row of 'door' has to be gone first. Then its stored reply is the only source of the id,
    // and the pattern set below hits just that reply.
    await until(async () => expect(await rows()).toEqual([]));
    phone.isOnline = false;
    phone.databases.unreadable = /^\[\{"data"/;
    await new FollowUpSpot({ ticket, notes: 'mended' }).take();
    await report('one');
    if (isRestarted) phone.restart();
    phone.isOnline = true;
    await arrive('door', 'one');
    await isTold();
    expect(phone.told[0]).toContain('mended');
  });
});

describe('an alarm', () => {
  // These two options make a report that is tried again after five seconds, even when there is no
  // working database to keep it in.
  const alarm = { priority: Priority.VERY_HIGH, isInsistent: true };

  it.each([
    ['after a restart', /./],
    ['that cannot be stored', /INTO requests/],
    ['that cannot be read', /SELECT/],
  ])('%s does not wait for a database that never answers', async (_when, silent) => {
    phone.isOnline = false;
    await phone.app.report('one');
    // Statements that match get no answer at all, neither a result nor an error. Waiting for one
    // would block for good, so the alarm must not depend on it.
    phone.databases.silent = silent;
    phone.restart();
    phone.isOnline = true;
    const mend = server.fail({ kind: 'internalError', route: 'incidents' });
    // Not awaited, since with a silent database the promise may stay open. The test watches the
    // traffic to see the first try fail, and gives the phone a moment to deal with that answer
    // before the clock jumps over the five seconds.
    void phone.app.report('help', alarm);
    const answered = () => phone.traffic.filter(({ reply }) => reply).map(({ body }) => body);
    await until(() => expect(answered()).toContainEqual(expect.stringContaining('help')));
    mend();
    await sleep(50);
    phone.moveClock(5001);
    await until(() => expect(saved()).toContain('help'));
    void phone.app.report('all clear', alarm);
    await until(() => expect(saved()).toContain('all clear'));
  });
});

describe('the queue', () => {
  it('sends an alarm before the hundreds of reports that wait', async () => {
    phone.isOnline = false;
    for (let index = 0; index < 500; index++) await phone.app.report(`${index}`);
    phone.isOnline = true;
    // The alarm has to come in the middle of a running pass. The margin of ten below leaves room
    // for reports that go out while it is being made; waiting for the whole pass would place it
    // near 500.
    await until(() => expect(saved().length).toBeGreaterThan(20));
    const before = saved().length;
    await phone.app.report('alarm', { priority: Priority.VERY_HIGH });
    await until(() => expect(saved()).toContain('alarm'));
    expect(saved().indexOf('alarm')).toBeLessThan(before + 10);
  });

  it('tries an insistent alarm again every five seconds, however often it fails', async () => {
    server.fail({ kind: 'internalError', route: 'incidents', times: 14 });
    await phone.app.report('alarm', { priority: Priority.VERY_HIGH, isInsistent: true });
    // Fourteen failures are more than the eleven after which an ordinary report is given up, so an
    // insistent one is under no such limit. 5001 ms is just past its pause.
    for (let failures = 1; failures <= 14; failures++) {
      await until(async () => expect(await failCount()).toBe(failures));
      phone.moveClock(5001);
    }
    await arrive('alarm');
  });

  it('sends an alarm beside a request that takes its time', async () => {
    phone.app.injector.get(Config).stage.httpTimeout = 60_000;
    phone.isFrozen = true;
    await phone.app.report('slow');
    await until(() => expect(phone.frozen).toBe(1));
    // Thawing affects new requests only; 'slow' keeps hanging. 'next' waits behind it, but the
    // alarms do not.
    phone.isFrozen = false;
    await phone.app.report('next');
    for (const notes of ['alarm', 'second alarm']) await phone.app.report(notes, { priority: Priority.VERY_HIGH });
    // Side by side: either may be the first.
    await until(() => expect(saved().sort()).toEqual(['alarm', 'second alarm']));
    await until(async () => expect(await waiting()).toEqual(['slow', 'next']));
  });

  it('sends an alarm beside a sign of life that gets no answer', async () => {
    // Longer than until() waits, so the silent request cannot make way by timing out: if the alarm
    // arrives, it has passed it.
    phone.app.injector.get(Config).stage.httpTimeout = 120_000;
    // The delay keeps the pass busy with 'slow' while the sign of life is queued. The alarm is
    // made only after that one has had time to go out and hang.
    server.fail({ kind: 'delay', ms: 500, route: 'incidents', times: 1 });
    server.fail({ kind: 'silence', route: 'notifications/app', times: 1 });
    await phone.app.report('slow');
    await until(() => expect(tries()).toBe(1));
    await phone.app.send('PUT', 'notifications/app', { type: 'USER::ACTIVITY' }, { priority: Priority.HIGH });
    await arrive('slow');
    await sleep(100);
    await phone.app.report('alarm', { priority: Priority.VERY_HIGH });
    await arrive('slow', 'alarm');
  });

  it('does not keep a login waiting for what pauses after a failure, nor for what belongs to it', async () => {
    phone.isOnline = false;
    const ticket = await phone.app.report('door', { responseMapper: new CaseIdResponseMapper() });
    await new FollowUpSpot({ ticket, notes: 'mended' }).take();
    server.fail({ kind: 'internalError', route: 'incidents', times: 1 });
    phone.isOnline = true;
    await until(async () => expect(await failCount()).toBe(1));
    // The progress counts what a login has to wait for. 'door' pauses after its failure and
    // 'mended' depends on it, so neither counts, though both are still in the queue.
    await until(() => expect(phone.app.queue.oProgress.all.total).toBe(0));
    expect(await waiting()).toEqual(['door', 'mended']);
    phone.moveClock(11_000);
    await until(() => expect(saved()).toHaveLength(2));
    await empty();
  });

  it('sends each report once, whoever asks for a pass', async () => {
    phone.isOnline = false;
    for (let index = 0; index < 20; index++) await phone.app.report(`${index}`);
    phone.isOnline = true;
    // Ten requests for a pass come in one go, without waiting in between. If two passes ran over
    // the same entries, the server would have more than 20 reports.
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
    await phone.app.report('one');
    expect(await waiting()).toEqual(['one']);
    await until(() => expect(phone.told).toEqual([expect.stringContaining('storage of this phone is full')]));
    phone.databases.isFull = false;
    // Nothing new is reported after the room is back, so the queue must write the entry by itself.
    // The restart then proves that it is sent from the database.
    await until(async () => expect(await phone.databases.run('101', 'SELECT * FROM requests', [])).toHaveLength(1));
    phone.restart();
    phone.isOnline = true;
    await arrive('one');
  });

  it('says so when an entry is not on the phone yet for another reason', async () => {
    phone.isOnline = false;
    phone.databases.refused = /INSERT INTO requests/;
    await phone.app.report('one');
    await until(() => expect(phone.told).toEqual([expect.stringContaining('keep the app open')]));
    phone.isOnline = true;
    await arrive('one');
    phone.databases.refused = undefined;
    // The report is sent from memory although it was never stored. It must also leave the list of
    // unwritten requests, or it would still be written later as if it had yet to be sent.
    const unwritten = phone.app.injector.get(UnwrittenRequests).of(phone.session!.id);
    await until(() => expect(unwritten.isEmpty).toBe(true));
  });

  it('does not send a request again because its reply could not be stored', async () => {
    phone.databases.refused = /INSERT INTO responses/;
    const ticket = await phone.app.report('door', { responseMapper: new CaseIdResponseMapper() });
    // The follow-up needs the id from a reply that the database refused, so the reply has to be
    // kept in memory. During the passes that follow, the row of 'door' must not lead to a second
    // sending.
    await new FollowUpSpot({ ticket, notes: 'mended' }).take();
    await until(() => expect(saved()).toHaveLength(2));
    const followUp = `mended ${server.company.incidents[0].id}`;
    await sleep(150); // some passes
    phone.databases.refused = undefined;
    await empty();
    expect(saved()).toEqual(['door', followUp]);
  });

  it('works on when it could not look into the database at the start', async () => {
    phone.isOnline = false;
    await phone.app.report('one');
    // The first look into the database fails, but the app is not restarted afterwards. It has to
    // look again on its own.
    phone.databases.refused = /SELECT \* FROM requests/;
    phone.restart();
    phone.isOnline = true;
    await sleep(100);
    phone.databases.refused = undefined;
    await arrive('one');
  });

  it.each([
    ['still waits', false],
    ['was sent before', true],
  ])('keeps a follow-up until the database tells of its report, which %s', async (_state, wasSent) => {
    phone.isOnline = wasSent;
    const ticket = await phone.app.report('door', { responseMapper: new CaseIdResponseMapper() });
    // Makes sure that only the reply is left of 'door'. In the other case its request still waits;
    // while reads fail the app cannot tell the two apart, nor either from a report that is lost,
    // so it must not give the follow-up up.
    if (wasSent) await until(async () => expect(await rows()).toEqual([]));
    phone.databases.refused = /SELECT/;
    phone.restart();
    phone.isOnline = true;
    await new FollowUpSpot({ ticket, notes: 'mended' }).take();
    await somePasses();
    phone.databases.refused = undefined;
    await until(() => expect(saved()).toHaveLength(2));
    expect(saved()).toEqual(['door', `mended ${server.company.incidents[0].id}`]);
    expect(phone.told).toEqual([]);
  });

  it('sends a thousand reports after a week, in order', async () => {
    phone.isOnline = false;
    const notes = Array.from({ length: 1000 }, (_, index) => `${index}`);
    // The reports overlap while they are being saved, so their order must come from the calls and
    // not from when each write ends.
    await Promise.all(notes.map((note) => phone.app.report(note)));
    phone.moveClock(7 * DAY);
    phone.restart();
    // The queue hands out only the front part of its entries, while the progress knows all 1000. A
    // length from getQueuedRequests() is therefore no measure for a long queue.
    expect(await waiting()).toHaveLength(26);
    expect(phone.app.queue.oProgress.all).toMatchObject({ total: 1000, done: 0 });
    phone.isOnline = true;
    await vi.waitFor(() => expect(saved()).toEqual(notes), { timeout: 60_000, interval: 50 });
  });

  it('sends all five photos when the third fails', async () => {
    usePhoneTransfer(phone.app);
    // Sent directly, past the queue, because the route of the photos needs the id at once.
    const { createId } = (
      await phone.app.injector.get(Http).post<{ createId: number }>(phone.app.url('incidents'), incident('fire'))
    ).data.result;
    const route = `incident/${createId}/files`;
    // Two uploads pass and the third is cut off once. The expected order 1 to 5 means that it is
    // repeated before the fourth goes out.
    server.fail({ kind: 'disconnect', route, skip: 2, times: 1 });
    for (let index = 1; index <= 5; index++) {
      await phone.app.send(
        'POST',
        route,
        { file: `photos/${index}.jpg` },
        { fileName: `${index}.jpg`, priority: Priority.LOW },
      );
    }
    await until(() => expect(server.company.incidents[0].files).toHaveLength(5));
    expect(server.company.incidents[0].files.map(({ name }) => name)).toEqual([
      '1.jpg',
      '2.jpg',
      '3.jpg',
      '4.jpg',
      '5.jpg',
    ]);
  });

  it('does not send a photo under the name of the next guard, however long its safety copy takes', async () => {
    const route = 'incident/1/files';
    const files = phone.app.injector.get(FileSystem);
    let copied = (): void => undefined;
    vi.spyOn(files, 'getStandardDirectory').mockReturnValue('file:///data/');
    // The executor runs while the mock is being set up, so copied is already the function that
    // ends the copy, whether or not the queue has asked for one.
    vi.spyOn(files, 'copy').mockReturnValue(new Promise((resolve) => (copied = () => resolve(undefined))));
    usePhoneTransfer(phone.app);
    phone.isOnline = false;
    await phone.app.send('POST', route, { file: 'file:///cache/1.jpg' }, { fileName: '1.jpg' });
    phone.isOnline = true;
    await sleep(100); // the queue waits for the copy
    phone.app.logOut();
    await phone.app.logIn('nowak');
    // The copy ends only after the user has changed. The upload that waited for it must notice
    // that its session is over; it stays queued and goes out when its own user is back.
    copied();
    await phone.app.report('two');
    await arrive('two');
    await sleep(100);
    expect(tries(route)).toBe(0);
    phone.app.logOut();
    await phone.app.logIn('guard');
    await until(() => expect(tries(route)).toBe(1));
  });

  it.each([
    ['waits for its turn', false],
    ['is on its way', true],
  ])('lets nobody wait at his logout for a feedback that %s, only for what he has done', async (_when, isOnItsWay) => {
    usePhoneTransfer(phone.app);
    server.company.incidents.length = 0;
    const upload = (route: string, priority: number) =>
      phone.app.send('POST', route, { file: 'file:///1.jpg' }, { fileName: '1.jpg', priority });
    phone.isOnline = isOnItsWay;
    phone.isFrozen = isOnItsWay;
    await upload('feedbacks', Priority.VERY_LOW);
    if (isOnItsWay) await until(() => expect(phone.frozen).toBe(1));
    // An upload that already hangs stays frozen; this is for the requests after it. The feedback
    // thus occupies the way in one case and merely waits in the other, with the same result
    // expected.
    phone.isFrozen = false;
    await upload('incident/1/files', Priority.LOW);
    await phone.app.report('one');
    await phone.app.send('POST', 'auth/logout', {}, { isSessionBound: true });
    phone.isOnline = true;
    // Leaves out the calls that belong to the login. What remains must match exactly: the work,
    // then the logout, and the feedback only after the next login, as it has the lowest priority
    // here.
    const routes = () => server.requests.map(({ route }) => route).filter((route) => !/^(user|auth.app)$/.test(route));
    const all = ['incidents', 'incident/1/files', 'auth/logout'];
    await until(() => expect(routes()).toEqual(all));
    await until(() => expect(phone.app.queue.oProgress.all).toMatchObject({ total: 0 }));
    await sleep(200); // nothing comes after the logout
    expect(phone.told.join()).not.toContain('SESSION_LOGOUT');
    phone.app.logOut();
    phone.moveClock(11_000);
    await phone.app.logIn('guard');
    await until(() => expect(routes()).toEqual([...all, 'feedbacks']));
  });

  it('lists all that people have done, and nothing that the app sends by itself', async () => {
    phone.isOnline = false;
    const { injector, queue } = phone.app;
    const [points, tourPoints] = [injector.get(CheckPointBroker), injector.get(TourPointBroker)];
    await points.markAsWorking(1);
    await tourPoints.markAsWorking({ tourId: 1, tpId: 1 });
    // Marking points as working is queued by the app itself and does not count as something the
    // user has waiting. The five actions below do count, and since they are shown to him their
    // types need a translation.
    expect(queue.countWaiting()).toBe(0);
    await points.markForReplacement(1, 'Torn off');
    await tourPoints.markForReplacement({ tourId: 1, tpId: 1 }, 'Torn off');
    await injector.get(CommentBroker).deleteComment('case/1', 1);
    await injector.get(BeaconBroker).saveBeacon({ zoneId: 1, mac: 'AA' });
    await injector.get(BeaconBroker).editSignalThreshold(1, -70);
    expect(queue.countWaiting()).toBe(5);
    const types = (await queue.getQueuedRequests()).slice(0, 5).map(({ options }) => options!.description.type!);
    expect(types.filter((type) => !hasTranslation(type))).toEqual([]);
  });

  it('does not cut off a photo that takes long for the sake of the next one', async () => {
    usePhoneTransfer(phone.app);
    const sendPhoto = (file: string) => phone.app.send('POST', 'incident/1/files', { file }, { fileName: file });
    phone.isFrozen = true;
    await sendPhoto('1.jpg');
    await until(() => expect(phone.frozen).toBe(1));
    phone.isFrozen = false;
    await sendPhoto('2.jpg');
    const minutesLater = (minutes: number) => {
      // On the second call performance.now() already returns the value set by the first. The
      // minutes therefore add up: 10 in the first round, 20 in the second.
      const now = performance.now() + minutes * 60_000;
      vi.spyOn(performance, 'now').mockReturnValue(now);
    };
    for (const notes of [['one'], ['one', 'two']]) {
      minutesLater(10);
      await phone.app.report(notes.at(-1)!);
      await arrive(...notes);
      await until(() => expect(phone.app.queue.bSyncActive).toBe(false));
      // No photo has reached the server: the first still hangs without being cut off after 20
      // minutes, and the second is not started beside it. The reports go past both.
      expect(tries('incident/1/files')).toBe(0);
    }
  });

  it('keeps what only a newer version of the app understands, and sends the rest', async () => {
    class NewerSpot extends FollowUpSpot {
      constructor(parameters: object) {
        super(parameters);
        // The row is stored under a type id for which no model is registered, as if a newer app
        // had written it. The queue must keep what it cannot rebuild and leave it out of the
        // progress; registering the model later stands for the update.
        this.$s.n = SerializerMapping.MarkTourPointCaseTicketLineSpot;
      }
    }
    phone.isOnline = false;
    const ticket = await phone.app.report('door', { responseMapper: new CaseIdResponseMapper() });
    await new NewerSpot({ ticket, notes: 'newer' }).take();
    phone.restart();
    phone.isOnline = true;
    await until(async () => expect(await waiting()).toEqual(['newer']));
    expect(saved()).toEqual(['door']);
    expect(phone.app.queue.oProgress.all.total).toBe(0);

    registerModels({ MarkTourPointCaseTicketLineSpot: FollowUpSpot });
    phone.restart();
    await arrive('door', `newer ${server.company.incidents[0].id}`);
  });

  it('also sends a row that names its class in place of the type id', async () => {
    phone.isOnline = false;
    await phone.app.report('one');
    const [{ store }] = await phone.databases.run('101', 'SELECT store FROM requests', []);
    const row = parse(String(store)) as { options: { $s: { n: unknown } } };
    row.options.$s.n = 'HTTPReqOptions';
    // Has no WHERE because there is just the one row. The content is taken apart and put together
    // with flatted, the format the queue reads.
    await phone.databases.run('101', 'UPDATE requests SET store = ?', [stringify(row)]);
    phone.restart();
    phone.isOnline = true;
    await arrive('one');
  });

  it('sets a report aside that cannot be rebuilt, tells its user, and sends the others', async () => {
    class BrokenSpot extends FollowUpSpot {
      constructor(parameters?: object, serialized?: boolean) {
        super(parameters ?? {});
        // The class works when the follow-up is made and fails only when it is rebuilt from the
        // database, which is what the restart brings about.
        if (serialized) throw new Error('A member is missing');
        this.$s.n = SerializerMapping.MarkTourPointCaseTicketLineSpot;
      }
    }
    registerModels({ MarkTourPointCaseTicketLineSpot: BrokenSpot });
    phone.isOnline = false;
    const ticket = await phone.app.report('door', { responseMapper: new CaseIdResponseMapper() });
    await new BrokenSpot({ ticket, notes: 'broken' }).take();
    await phone.app.report('window');
    // Content that is no valid JSON, under the key for what was given up. Reading it must not keep
    // the broken report from being set aside or the others from being sent.
    localStorage.setItem('qlm_user_101_given_up', '{damaged');
    phone.restart();
    phone.isOnline = true;
    await arrive('door', 'window');
    await empty();
    expect(phone.told.join()).toContain('broken');
    // The registration is not tied to the phone and would otherwise stay broken for the tests that
    // follow.
    registerModels({ MarkTourPointCaseTicketLineSpot: FollowUpSpot });
  });

  it('changes a request that waits, and does not send one again that has gone out', async () => {
    const added: HTTPRequest[] = [];
    phone.app.injector
      .get(HookService)
      .register(Hook.OFFLINE_REQUEST_ADDED, (request: HTTPRequest) => added.push(request));
    phone.isOnline = false;
    await phone.app.report('one');
    // Changes the object that the queue handed to the hook; syncRequest() then puts the new
    // content in place of the waiting one. The same call after the sending must add nothing, which
    // 'two' arriving alone proves.
    added[0].data!['notes'] = 'one, at the gate';
    await phone.app.queue.syncRequest(added[0]);
    phone.isOnline = true;
    await arrive('one, at the gate');
    await empty();
    await phone.app.queue.syncRequest(added[0]);
    await phone.app.report('two');
    await arrive('one, at the gate', 'two');
  });

  it('keeps only the newest request of one marker', async () => {
    phone.isOnline = false;
    for (const notes of ['one', 'two', 'three']) await phone.app.report(notes, { uniqueMarker: 'ACTIVITY' });
    expect(await waiting()).toEqual(['three']);

    // While reads fail, the queue cannot see that 'three' is stored under the same marker. When
    // they work again it has to find out, and 'three' must give way to 'four'.
    phone.databases.refused = /SELECT/;
    phone.restart();
    await phone.app.report('four', { uniqueMarker: 'ACTIVITY' });
    phone.databases.refused = undefined;
    expect(await waiting()).toEqual(['four']);
    phone.isOnline = true;
    await arrive('four');
  });

  it('holds back what belongs to a request that waits for its position, or has just failed', async () => {
    const matter = 'key 1';
    // Only 'take' is held for 30 s. 'hand back' has no such limit of its own and waits just
    // because of the shared matter, first for the time, then for the failure; 'other' is not
    // affected.
    await phone.app.report('take', { matter, heldUntil: Date.now() + 30_000 });
    await phone.app.report('hand back', { matter });
    await phone.app.report('other');
    await arrive('other');
    server.fail({ kind: 'internalError', route: 'incidents', times: 1 });
    phone.moveClock(31_000);
    await until(async () => expect(await failCount()).toBe(1));
    await sleep(100);
    expect(saved()).toEqual(['other']);
    phone.moveClock(11_000);
    await arrive('other', 'take', 'hand back');
  });

  it('does not lose a follow-up that found no room when the app dies', async () => {
    phone.isOnline = false;
    const ticket = await phone.app.report('door', { responseMapper: new CaseIdResponseMapper() });
    await new FollowUpSpot({ ticket, notes: 'mended' }).take();
    // Set after both entries are stored, so it hits only the real request that is made from the
    // follow-up. That one then lives in memory and cannot be sent, as skip lets just 'door'
    // through. The stored placeholder must stay until its successor is written, or the restart
    // would lose the follow-up.
    phone.databases.refused = /INTO requests/;
    server.fail({ kind: 'disconnect', route: 'incidents', skip: 1 });
    phone.isOnline = true;
    await until(() => expect(phone.told).toHaveLength(1)); // it is only in memory
    await sleep(200);
    phone.restart();
    phone.databases.refused = undefined;
    server.recover();
    await until(() => expect(saved()).toEqual(['door', expect.stringMatching(/^mended \d+$/)]));
  });

  it('lets no step pass one that has failed, also when its pause ends before the pass does', async () => {
    const matter = 'key 1';
    phone.isOnline = false;
    await phone.app.report('take', { matter });
    await phone.app.report('other');
    await phone.app.report('hand back', { matter });
    server.fail({ kind: 'internalError', route: 'incidents', times: 1 });
    // The first fault hits 'take', this one 'other'. It keeps the pass open while the clock jumps
    // past the pause of 'take'. 'hand back' is still ahead in that pass and must not be sent just
    // because the pause is over.
    server.fail({ kind: 'delay', ms: 300, route: 'incidents', times: 1 });
    phone.isOnline = true;
    await arrive('other');
    phone.moveClock(11_000); // the phone still waits for the answer
    await arrive('other', 'take', 'hand back');
  });

  it('keeps the ticket of a follow-up good until the server has it', async () => {
    phone.isOnline = false;
    const parent = await phone.app.report('door', { responseMapper: new CaseIdResponseMapper() });
    const ticket = (await new FollowUpSpot({ ticket: parent, notes: 'mended' }).take()) as RequestTicket;
    server.fail({ kind: 'internalError', route: 'incidents', skip: 1, times: 1 });
    phone.isOnline = true;
    // The first try is 'door', which passes, the second the follow-up, which fails once. Its
    // ticket must carry over from the placeholder to the real request and stay open through the
    // failure.
    await until(() => expect(tries()).toBe(2));
    await until(async () => expect(await failCount()).toBe(1));
    expect(await ticket.isWaiting()).toBe(true);
    phone.moveClock(11_000);
    // Without a response mapper the ticket yields the reply itself. It is awaited before the
    // expected value is worked out, so the second incident exists by then.
    expect(await ticket.onSync).toMatchObject({ result: { createId: server.company.incidents[1].id } });
    expect(await ticket.isWaiting()).toBe(false);
  });

  it('tells the user of an entry that was damaged on the phone', async () => {
    phone.isOnline = false;
    await phone.app.report('torn');
    await phone.app.report('two');
    // substr counts from 1, so this cuts off the first eight characters and leaves a text that
    // cannot be parsed. The message therefore speaks of "An entry" without naming it.
    await phone.databases.run('101', "UPDATE requests SET store = substr(store, 9) WHERE store LIKE '%torn%'", []);
    phone.restart();
    phone.isOnline = true;
    await arrive('two');
    await until(() =>
      expect(phone.told).toEqual([expect.stringMatching(/^ENTRIES_NOT_ACCEPTED An entry .* any more$/)]),
    );
  });

  it('keeps what is saved in the moment of the logout', async () => {
    phone.isOnline = false;
    // Deliberately not awaited, so that the logout falls into the saving. The entry still has to
    // be stored for the user who made it; the restart rules out that it is only in memory.
    const report = phone.app.report('one');
    phone.app.logOut();
    await report;
    phone.restart();
    phone.isOnline = true;
    await phone.app.logIn('guard');
    await arrive('one');
  });

  it('drops a sign of life that is queued while an alarm is up', async () => {
    phone.app.execute(Hook.SUSPEND_NOTIFICATIONS);
    await phone.app.report('alive', { isNotification: true });
    await phone.app.report('one');
    await arrive('one');
    await empty();
    expect(phone.told).toEqual([]);
  });

  it('keeps a follow-up whose making fails, and tries again later', async () => {
    phone.isOnline = false;
    const ticket = await phone.app.report('door', { responseMapper: new CaseIdResponseMapper() });
    await new FollowUpSpot({ ticket, notes: 'mended' }).take();
    // Making the real request happens on the phone, so this failure never reaches the server. It
    // still counts like a failed try, with the same pause, and the follow-up stays in the queue.
    const fault = vi.spyOn(FollowUpSpot.prototype, 'onResolve').mockImplementation(() => {
      throw new Error('A fault in a feature');
    });
    phone.isOnline = true;
    await until(async () => expect(await failCount()).toBe(1));
    fault.mockRestore();
    phone.moveClock(11_000);
    await arrive('door', `mended ${server.company.incidents[0].id}`);
  });

  it('goes on beside a request that never ends, and does not send that one again', async () => {
    phone.isFrozen = true;
    await phone.app.report('one');
    // Time for 'one' to go out and hang, before thawing lets the next request through. Nobody
    // knows what became of it, so it stays queued and is not repeated within the session; the new
    // login sends it again.
    await sleep(20);
    phone.isFrozen = false;
    await phone.app.report('two');
    await arrive('two');
    await until(async () => expect(await waiting()).toEqual(['one']));
    phone.app.logOut();
    await phone.app.logIn('guard');
    await arrive('two', 'one');
  });

  it('lets the user try again at once, and does not count that failure', async () => {
    server.fail({ kind: 'internalError', route: 'incidents', times: 2 });
    await phone.app.report('one');
    await until(async () => expect(await failCount()).toBe(1));
    const [row] = await phone.app.queue.getQueuedRequests();
    await phone.app.queue.forceRequestSync(row);
    await until(() => expect(tries()).toBe(2));
    // resyncOnce marks the try that the user asked for and is cleared when that try is over. Only
    // then does an unchanged failCount of 1 mean that the failure was not counted.
    await until(async () => expect((await phone.app.queue.getQueuedRequests())[0].resyncOnce).toBeUndefined());
    expect(await failCount()).toBe(1);
    await phone.app.queue.forceRequestSync(row);
    await arrive('one');
  });

  it('lets no step pass one that has failed for the first time when the user asked for it', async () => {
    const matter = 'key 1';
    phone.isOnline = false;
    await phone.app.report('take', { matter });
    await phone.app.report('hand back', { matter });
    await phone.app.queue.forceRequestSync((await phone.app.queue.getQueuedRequests())[0]);
    server.fail({ kind: 'internalError', route: 'incidents', times: 1 });
    phone.isOnline = true;
    // Here the forced try is also the first one, and its failure does count. Without a count
    // nothing would show that 'take' has failed, and 'hand back' could overtake it.
    await until(async () => expect(await failCount()).toBe(1));
    phone.moveClock(11_000);
    await arrive('take', 'hand back');
  });

  it('tells those who wait how far it is', async () => {
    const seen: string[] = [];
    const { queue } = phone.app;
    const notify = () => {
      const { done, total } = queue.getProgressWithMinPriority(Priority.MEDIUM);
      seen.push(`${done}/${total}`);
    };
    phone.isOnline = false;
    await phone.app.report('one');
    await phone.app.report('two');
    await phone.app.report('later', { priority: Priority.LOW });
    queue.addObserver(new Observer({ notify }));
    phone.isOnline = true;
    await empty();
    await until(() => expect(seen.at(-1)).toBe('0/0'));
    // Repeated states are dropped, as observers may be called without a change. 'later' has a
    // priority below MEDIUM, so the total is 2 and not 3. At the end both numbers return to 0,
    // which tells those who wait that it is over.
    expect(seen.filter((step, index) => step !== seen[index - 1]).slice(-3)).toEqual(['1/2', '2/2', '0/0']);
  });
});
