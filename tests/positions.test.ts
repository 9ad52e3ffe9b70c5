/*
 * Checks under whose name positions and beacon scans reach the server when two guards use one
 * phone in turn. Both tests log in, move or wait, log out, and then look at what the server's
 * company has kept; the second one also leaves a list of plugin calls unanswered. GPS tracking is
 * configured per user id and has to be set before that user logs in.
 */
import { afterEach, expect, it } from 'vitest';
import { usualDeviceSettings } from 'server/company/deviceSettings';
import { grantEverything, logIn, logOut, tapInPopup } from 'tests/app/guard';
import { type RunningApp, startApp } from 'tests/app/startApp';

const [GUARD, SUPERVISOR] = [101, 102];

const HIGH_RACK = { address: 'C4:7C:8D:1A:20:01', name: 'BlueUp-04-2001' };
/** Each of them once kept a guard from being found, or let him be found after his logout. */
const SILENT = [
  'plugins.playServices.getVersion',
  ...['ready', 'getState', 'setConfig', 'stop', 'stopWatchPosition'].map(
    (name) => `plugins.backgroundLocation.${name}`,
  ),
  'cordova.plugins.diagnostic.hasBluetoothLESupport',
  ...['isInitialized', 'isScanning', 'stopScan'].map((name) => `bluetoothle.${name}`),
];

let app: RunningApp;
afterEach(() => app.close());

it('two guards one after the other are tracked under their own names, and nobody after his logout', async () => {
  app = await startApp();
  const { page, server, faults } = app;
  await grantEverything(page);
  for (const id of [GUARD, SUPERVISOR]) {
    server.company.deviceSettings[id] = { ...usualDeviceSettings(), gps: { active: true, interval: 10 } };
  }
  const walkTo = (latitude: number) => page.evaluate((to) => window.phone.gps.moveTo({ latitude: to }), latitude);
  const network = (type: 'none' | 'wifi') => page.evaluate((to) => window.phone.network.set(to), type);
  const isTracked = (is: boolean) =>
    expect.poll(() => page.evaluate(() => window.phone.backgroundLocation.isTracking)).toBe(is);
  // Each latitude is used for one place only, so it serves as a label: 51.31 in the guard's list
  // means that this very step has arrived.
  const way = (id: number) =>
    server.company.positions.filter(({ userId }) => userId === id).map(({ latitude }) => latitude);

  await logIn(page, 'guard');
  await isTracked(true);
  await walkTo(51.31);
  await expect.poll(() => way(GUARD)).toContain(51.31);
  await network('none');
  await walkTo(51.32);
  await network('wifi');
  await expect.poll(() => way(GUARD)).toContain(51.32);

  await network('none');
  // Walked without a connection shortly before the logout. It must not turn up in the supervisor's
  // way when the network is back and he has logged in.
  await walkTo(51.33);
  await logOut(page);
  await tapInPopup(page, /nächster/);
  await page.waitForSelector('login-view');
  await isTracked(false);
  await walkTo(51.34); // on his way home
  await walkTo(51.345);
  await network('wifi');

  await logIn(page, 'supervisor');
  await isTracked(true);
  await walkTo(51.35);
  await expect.poll(() => way(SUPERVISOR)).toContain(51.35);
  expect(way(SUPERVISOR)).not.toContain(51.33);
  expect([...way(GUARD), ...way(SUPERVISOR)]).not.toContain(51.34);
  // Loading errors are expected here because the test cuts the network itself, so they do not
  // count as faults.
  expect(faults.filter((fault) => !/Failed to load|ERR_/.test(fault))).toEqual([]);
});

it('a phone that leaves calls unanswered finds each guard and his beacons all the same, and nobody after his logout', async () => {
  app = await startApp({ clock: true });
  const { page, server, clock } = app;
  await grantEverything(page);
  await page.evaluate((beacon) => window.phone.bluetooth.layDown(beacon), HIGH_RACK);
  const isFound = () =>
    page.evaluate(() => [window.phone.backgroundLocation.isTracking, window.phone.bluetooth.isScanning]);
  const fallSilent = () => page.evaluate((calls) => calls.forEach((call) => window.phone.ignore(call)), SILENT);

  // Integer-like keys are listed in ascending order, so 101 logs in before 102, and the last check
  // relies on that. Object.entries hands the keys out as strings, hence Number(id).
  for (const [id, name] of Object.entries({ [GUARD]: 'guard', [SUPERVISOR]: 'supervisor' })) {
    server.company.deviceSettings[Number(id)] = { ...usualDeviceSettings(), gps: { active: true, interval: 10 } };
    await fallSilent();
    await logIn(page, name);
    await clock.pass('1 min');
    expect(await isFound()).toEqual([true, true]);
    // Asked for anew so that the logout meets unanswered calls too. After the minute neither
    // tracking nor scanning may be left.
    await fallSilent();
    await logOut(page);
    await page.waitForSelector('login-view');
    await clock.pass('1 min');
    expect(await isFound()).toEqual([false, false]);
  }
  expect(server.company.scans.map(({ userId }) => userId)).toEqual([GUARD, SUPERVISOR]);
});
