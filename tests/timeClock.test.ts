/*
 * Plays a time clock that several people share: each holds a card to it, clocks something and
 * makes room for the next. The outcome is read from the server's work times and requests and from
 * the toasts and popups on the phone. `beforeEach` starts a new app with its server, so `app` and
 * `page` belong to one test only. Within the test the steps build on each other, as later cards
 * find the times that earlier ones have started.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { ClockedTime } from 'server/company/clockedTimes';
import { grantEverything, popupText, tap } from 'tests/app/guard';
import { RunningApp, startApp } from 'tests/app/startApp';

const [JONAS, ALEKSANDRA, LENA, STRANGER] = ['04A2B3C4', '04A2B3C5', '04A2B3C6', '04FFFFFF'];
const LONGEST_WAIT = { timeout: 60_000 };

let app: RunningApp;
let page: Page;

beforeEach(async () => {
  app = await startApp();
  ({ page } = app);
  const { company } = app.server;
  company.workTimes.length = 0;
  // She may not clock by hand, and her company plans no shifts for her.
  company.users.find(({ username }) => username === 'hoffmann')!.authCardTagId = LENA;
  await grantEverything(page);
  // Turns the phone into a time clock; the reload below lets the app start with this record.
  await page.evaluate(() => localStorage.setItem('qlm_timeclock', '[true]'));
  await page.reload();
  await tap(page, 'Zurück zur Stempeluhr');
});

afterEach(() => app.close());

const button = (name: string | RegExp) => page.getByRole('button', { name });
const atTheClock = () => page.waitForSelector('time-clock-view:not(.ion-page-invisible)');
/**
 * Joins all the toasts that the phone has kept, so a check also finds one that is no longer on the
 * screen.
 */
const told = () => page.evaluate(() => window.phone.toasts.map(({ message }) => message).join());
const network = (type: 'none' | 'wifi') => page.evaluate((to) => window.phone.network.set(to), type);

/**
 * Leave `owner` out for a card that opens nobody's page; otherwise the wait for the name would
 * fail.
 */
async function hold(card: string, owner?: string): Promise<void> {
  await atTheClock();
  await page.waitForTimeout(1100); // the reader takes one tag a second
  await page.evaluate((id) => window.phone.nfc.scan(id), card);
  if (owner) await page.waitForSelector(`time-clock h2:text("${owner}")`);
}

/**
 * Every user gets an entry, if only an empty list. `toMatchObject` compares the length of arrays,
 * so a time that was entered twice is noticed.
 */
function clocked(): Record<string, Pick<ClockedTime, 'end' | 'breaks'>[]> {
  const { users, workTimes } = app.server.company;
  return Object.fromEntries(
    users.map(({ id, username }) => [username, workTimes.filter(({ userId }) => userId === id)] as const),
  );
}

it('three people clock in and out one after the other, and the server has each time once, under the right name', async () => {
  await hold(JONAS, 'Jonas Brandt');
  // Without its first letter the name fits in either case.
  await button(/tarten/).click();

  await hold(ALEKSANDRA, 'Aleksandra Nowak');
  // Counts the requests for the list over all users: one for Jonas and one for Aleksandra make the
  // 2 below.
  const lists = () => app.server.requests.filter(({ route }) => route === 'worktimetracks/result').length;
  await expect.poll(lists, LONGEST_WAIT).toBe(2); // otherwise the list tells of the lost connection
  await network('none');
  await button(/tarten/).click();
  await expect.poll(told, LONGEST_WAIT).toContain('Keine Verbindung');
  await button(/tarten/).waitFor(); // the clock does not run, and does not say so
  expect(clocked()).toMatchObject({ guard: [{}], nowak: [] });
  await network('wifi');
  await button(/tarten/).click();

  await hold(LENA, 'Lena Hoffmann');
  // The server books the start, but its answer is lost once. That `hoffmann` has a single time
  // below shows that it was not booked again.
  app.server.fail({ kind: 'lostAnswer', route: 'worktimetrack/start', times: 1 });
  await button(/tarten/).click();
  await button('Pause').waitFor(); // the server had heard her
  await tap(page, 'Zurück');

  await hold(STRANGER);
  await expect.poll(() => popupText(page), LONGEST_WAIT).toContain(STRANGER);

  await hold(JONAS, 'Jonas Brandt');
  expect(await page.locator('[role=alertdialog]').count()).toBe(0); // it was not for him
  await button('Pause').click();
  await hold(ALEKSANDRA, 'Aleksandra Nowak');
  await button('Beenden').click();
  await hold(JONAS, 'Jonas Brandt');
  await button('Fortsetzen').click();
  await atTheClock();

  const open = { end: null };
  const over = { end: expect.any(String) as string };
  // Jonas still works and has one finished break, Aleksandra has clocked out, and Lena's time is
  // running.
  expect(clocked()).toMatchObject({ guard: [{ ...open, breaks: [over] }], nowak: [over], hoffmann: [open] });
  const logouts = () => app.server.requests.filter(({ route }) => route === 'auth/logout').map(({ user }) => user);
  // One logout for each turn at the clock, in the order of the cards. The stranger adds none.
  await expect.poll(logouts, LONGEST_WAIT).toEqual(['guard', 'nowak', 'hoffmann', 'guard', 'nowak', 'guard']);
  expect(app.server.requests.filter(({ user, route }) => user === 'hoffmann' && route === 'myshifts')).toEqual([]);

  // Whose session has ended meanwhile holds his card to the clock once more.
  const seen = lists();
  await hold(JONAS, 'Jonas Brandt');
  await expect.poll(lists, LONGEST_WAIT).toBe(seen + 1); // it would find out, too
  // Only now, with the list already fetched, so that the tap on `Beenden` is the request that
  // meets the ended session.
  app.server.expireTokens();
  await button('Beenden').click();
  await atTheClock();
  await expect.poll(() => popupText(page), LONGEST_WAIT).toContain('abgemeldet');
  expect(await told()).not.toContain('Unerwartet');
  await hold(JONAS, 'Jonas Brandt');
  // The refused tap has not ended his time: the button is offered again.
  await button('Beenden').waitFor();
});
