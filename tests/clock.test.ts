/*
 * Tests the simulated clock: pass lets time go by for the page, the timers of the phone and the
 * server together, while turn only changes what the phone takes for the time of day. All tests but
 * the last share one app, so its time runs on from one to the next, and a test that turns the
 * clock has to turn it back. Only the server's list of requests is emptied before each test.
 */
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import type { NativeTimer } from 'phone/facilities/nativeTimer';
import { restart } from 'phone/testing/trialPhone';
import { grantEverything, logIn } from 'tests/app/guard';
import { type RunningApp, startApp } from 'tests/app/startApp';

/**
 * rung and outcome are kept on the window, so that a later evaluate can read what happened in the
 * page since the first.
 */
type PageWithTimers = Window & { nativeTimer: typeof NativeTimer; rung: number[]; outcome?: string };
const MINUTE = 60_000;

let app: RunningApp;

beforeAll(async () => {
  app = await startApp({ clock: '2026-03-02T23:30' });
  await grantEverything(app.page);
  await logIn(app.page);
});

beforeEach(() => void (app.server.requests.length = 0));

afterAll(() => app.close());

const phoneTime = () => app.page.evaluate(() => Date.now());

/** Notes after how many minutes the phone rings. */
async function setTimer(minutes: number): Promise<() => Promise<number[]>> {
  await app.page.evaluate((ms) => {
    const page = window as unknown as PageWithTimers;
    // performance.now() and not the time of day, because a test turns the clock while the timer
    // runs.
    const start = performance.now();
    const timer = new page.nativeTimer();
    page.rung = [];
    timer.onTick = () => {
      // Rounded to whole seconds before the division, so that a few milliseconds do no harm:
      // 1,200,004 ms become 1,200 s and thus 20 minutes.
      page.rung.push(Math.round((performance.now() - start) / 1000) / 60);
      timer.stop();
    };
    timer.start(ms, ms);
  }, minutes * MINUTE);
  // Hands back a way to read the list, not the list itself, as the timer rings only when the test
  // lets time pass.
  return () => app.page.evaluate(() => (window as unknown as PageWithTimers).rung);
}

it('begins when the test wants it to', async () => {
  const times = await app.page.evaluate(() => [new Date().toString(), Date()]);
  // Leaves room from 23:30 to 23:39 for the start and the login. Date is tried with and without
  // new, since the two are separate ways to ask for the time.
  for (const time of times) expect(time).toContain('Mon Mar 02 2026 23:3');
  expect(new Date(app.server.now()).toString()).toContain('Mon Mar 02 2026 23:3');
});

it('takes the page, the timers of the phone and the server along', async () => {
  const [before, beforeAtServer] = [await phoneTime(), app.server.now()];
  const rung = await setTimer(20);
  await app.clock.pass('19 min');
  expect(await rung()).toEqual([]);
  await app.clock.pass('41 min');
  expect(await rung()).toEqual([20]);

  const hour = 60 * MINUTE;
  expect((await phoneTime()) - before).toBeGreaterThanOrEqual(hour);
  expect(Math.abs((await phoneTime()) - app.server.now())).toBeLessThan(MINUTE / 2);
  expect(app.server.now() - beforeAtServer).toBeGreaterThanOrEqual(hour);

  // The server holds each poll for 50 s, and the app asks again at once.
  const polls = app.server.requests.filter(({ route }) => route === 'notification/poll');
  // slice(1) shifts the index by one, so polls[index] is the poll before: the first pause lies
  // between polls 0 and 1.
  const pauses = polls.slice(1).map(({ time }, index) => Date.parse(time) - Date.parse(polls[index].time));
  // 3,600 s divided by 50 s make 72 polls in the hour. A clock that jumped over some of them would
  // give fewer, and a longer pause.
  expect(polls.length).toBeGreaterThan(70);
  expect(Math.max(...pauses)).toBeLessThan(51_000);
  expect(app.faults).toEqual([]);
});

it('somebody who sets the clock of the phone makes no timer ring early or late', async () => {
  const before = app.server.now();
  const rung = await setTimer(20);
  await app.clock.turn('3 h');
  await app.clock.pass('10 min');
  expect(await rung()).toEqual([]);
  await app.clock.turn('-4 h');
  // 3 hours ahead, 10 minutes passed and 4 hours back leave the phone about 50 minutes behind the
  // start.
  expect(await phoneTime()).toBeLessThan(before);
  await app.clock.pass('10 min');
  // Twice 10 minutes have really passed, and only they count for the timer.
  expect(await rung()).toEqual([20]);
  // 3 - 4 + 1 = 0: the phone is right again for the tests that follow.
  await app.clock.turn('1 h');
});

it('lets an answer come that is on its way, and lets time out what the server leaves without one', async () => {
  const ask = () =>
    app.page.evaluate(() => {
      const page = window as unknown as PageWithTimers;
      const limit = new AbortController();
      setTimeout(() => limit.abort(), 90_000);
      page.outcome = undefined;
      void fetch('/api/languages', { signal: limit.signal }).then(
        ({ status }) => (page.outcome = `answered ${status}`),
        () => (page.outcome = 'timed out'),
      );
    });
  const outcome = () => app.page.evaluate(() => (window as unknown as PageWithTimers).outcome);

  await app.page.route('**/api/languages', async (route) => {
    // This second passes in the test and not in the page. The 10 minutes below are far more than
    // the limit of 90 s, so the answer comes through only if the clock waits for it.
    await new Promise((resolve) => setTimeout(resolve, 1000)); // a slow network
    await route.continue();
  });
  await ask();
  await app.clock.pass('10 min');
  expect(await outcome()).toBe('answered 200');

  await app.page.unroute('**/api/languages');
  app.server.fail({ kind: 'silence', route: 'languages', times: 1 });
  await ask();
  // One minute is still within the limit of 90 s, the second goes beyond it.
  await app.clock.pass('1 min');
  expect(await outcome()).toBeUndefined();
  await app.clock.pass('1 min');
  expect(await outcome()).toBe('timed out');
});

it('goes on where it was when the app starts anew', async () => {
  // Moves well away from the beginning, so that a clock which started from there again would be
  // noticed.
  await app.clock.pass('1 h');
  const before = app.server.now();
  await restart(app.page);
  expect(await phoneTime()).toBeGreaterThanOrEqual(before);
  await app.clock.pass('1 min');
});

it('passes beside a page that the phone has put to sleep', async () => {
  const iPhone = await startApp({ kind: 'ios', clock: true });
  const turns = () => iPhone.page.evaluate<number>('turns');
  // Passed as text, because turns is a global that exists only in this page. It counts one for
  // each second in which the page is awake.
  await iPhone.page.evaluate('turns = 0; setInterval(() => turns++, 1000); phone.app.pause();');
  await iPhone.clock.pass('10 min');
  // The last seconds that a page gets in the background, and those that the test took.
  expect(await turns()).toBeLessThan(60);
  await iPhone.page.evaluate('phone.app.resume()');
  await iPhone.clock.pass('10 min');
  // 10 minutes awake add 600 turns to the few from before.
  expect(await turns()).toBeGreaterThanOrEqual(600);
  await iPhone.close();
});
