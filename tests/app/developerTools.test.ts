/*
 * Tries out what developers can do on a phone: store a test user, raise an alarm from the debug
 * dialog, read the console from afar and have requests answered by a mock. Each test starts its
 * own app and puts the settings in place before the login or reload that makes the app read them.
 * The results are then checked on both sides, in the page and in what the server has recorded.
 */
import { stringify } from 'flatted';
import { afterEach, expect, it } from 'vitest';
import { usualDeviceSettings } from 'server/company/deviceSettings';
import { grantEverything, logIn, openMenu, tapInPopup, typeCredentials } from 'tests/app/guard';
import { type RunningApp, startApp } from 'tests/app/startApp';

const GUARD_ID = 101;

/** Whoever is protected, and can raise the alarm himself. */
const LONE_GUARD_ID = 103;

/**
 * Shared with `afterEach`, which closes the app even when an expectation fails; so each test has
 * to assign it first.
 */
let app: RunningApp;
afterEach(() => app.close());

it('On an admin device a developer stores a test user, who is filled in after the restart', async () => {
  app = await startApp();
  const { page, server, faults } = app;
  await grantEverything(page); // or the phone's set-up covers the dialog
  server.company.deviceSettings[GUARD_ID] = { ...usualDeviceSettings(), admin: true };
  await logIn(page);
  await page.click('app-header [aria-expanded]');
  await page.click('app-header .menu >> text=Debug');
  await page.fill('debug-dialog [name=name]', 'hoffmann');
  await page.fill('debug-dialog [name=pass]', 'top-secret');

  // Listens before the click: the restart could otherwise be over before anybody waits for it, and
  // the test would hang.
  const restart = page.waitForEvent('load');
  await page.click('debug-dialog ion-button[type=submit]');
  await restart;
  // Polled, because the form may be filled only some time after the load event.
  await expect.poll(() => page.inputValue('login-view [name=password]')).toBe('top-secret');
  expect(await page.inputValue('login-view [name=username]')).toBe('hoffmann');
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('top-secret');
  expect(faults).toEqual([]);
});

it('Without a key for it, a developer raises the alarm from his dialog', async () => {
  app = await startApp();
  const { page, server } = app;
  await grantEverything(page);
  // Spreads the guard's own settings, not the usual ones, so that whatever protects her stays and
  // only `admin` changes.
  server.company.deviceSettings[LONE_GUARD_ID] = { ...server.company.settingsOf(LONE_GUARD_ID), admin: true };
  await logIn(page, 'nowak');
  await tapInPopup(page, 'Pausieren'); // the tour on which she was interrupted
  await openMenu(page, 'Debug');
  await page.click('debug-dialog >> text=Alarm auslösen');
  await expect.poll(() => server.company.alarms.map(({ kind }) => kind)).toContain('manual');
});

it('The developers see the console of a phone far away, and the console answers requests for them', async () => {
  app = await startApp();
  const { page, server, address } = app;
  const { lines } = server.remoteConsole;
  const dev = { remoteLog: { enabled: true, types: ['warn'] }, http: { url: { injects: `${address}/api/` } } };
  // The page is already open, and an init script runs only on the next load; hence the reload
  // below.
  await page.addInitScript(
    (record) => localStorage.setItem('qlm_debug', record),
    stringify({ params: { config: { debug: true, dev } } }),
  );
  await page.reload();
  await grantEverything(page);
  await expect.poll(() => server.requests.some(({ route }) => route === 'debug/injects')).toBe(true);
  server.fail({ kind: 'refusal', code: 'NOT_ALLOWED', route: 'debug/log' }); // the app writes a warning about that
  const mirrored = () => server.requests.filter(({ route }) => route === 'debug/log').length;
  // A refused log entry causes a warning, which is itself a candidate for the log and could go
  // round for ever. After a count of 2, the one call must bring at least 3, and a second later
  // there may be 6 at most.
  const before = mirrored();
  await page.evaluate(() => console.warn('Somebody calls', { password: 'secret' }));
  await expect.poll(mirrored).toBeGreaterThan(before);
  await page.waitForTimeout(1000);
  expect(mirrored()).toBeLessThan(before + 5);
  server.recover();
  await page.evaluate(() => console.warn('Somebody calls', { password: 'secret' }));
  // The object arrives as `{}`: the password has been left out on the way.
  await expect.poll(() => lines.at(-1)?.message).toBe('Somebody calls\n{}');

  await page.evaluate(() => {
    const { $debug } = window as unknown as { $debug: { http: { mock(url: string, options: object): unknown } } };
    $debug.http.mock('auth/app', { reject: { status: 503 } });
  });
  // Empties the record, so that a login request found below can only come from this attempt.
  server.requests.length = 0;
  await typeCredentials(page, 'guard');
  // The popup shows that the attempt is over; without this wait, the missing request would prove
  // nothing.
  await page.waitForSelector('[role=alertdialog]');
  expect(server.requests.some(({ route }) => route === 'auth/app')).toBe(false);
});
