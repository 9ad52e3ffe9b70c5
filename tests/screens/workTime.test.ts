/*
 * Registers the places of time tracking in two runs, one for a logged-in guard and one for a phone
 * that serves as a time clock. Both use plan to arrange the server's data. In the first run the
 * order of the places counts: one starts the shift, a later one pauses it, and near the end the
 * same tag first stops the work time and then starts it again.
 */
import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { goBack, screenRests, tapInPopup } from 'tests/app/guard';
import type { RunningApp } from 'tests/app/startApp';

const MINUTE = 60_000;
/**
 * The address has to equal the identifier of one of the company's checkpoints, because plan looks
 * the checkpoint up by it.
 */
const HIGH_RACK = { address: 'C4:7C:8D:1A:20:01', name: 'BlueUp-01-2001' };
const PAUSE = 'Pause';

const workTime = 'Arbeitszeiterfassung';
const protocol = [workTime, 'Protokoll', (page: Page) => page.waitForSelector('time-track-protocol .card')];

/** Only a night shift that begins soon, and a beacon that clocks the work time. */
function plan({ server: { company } }: RunningApp): void {
  const at = (minutes: number) => new Date(Date.now() + minutes * MINUTE).toISOString();
  // The first shift of user 101, in the order of the data, becomes today; he needs at least one.
  const [today, ...others] = company.shiftCases.filter(({ userIds }) => userIds.includes(101));
  // Takes everybody off the remaining shifts, colleagues included, so that user 101 is left with
  // today alone.
  for (const one of others) one.userIds = [];
  // Both times count from now, so the shift lasts 480 - 10 = 470 minutes.
  Object.assign(today, {
    shiftId: 202,
    start: at(10),
    end: at(8 * 60),
    notes: 'Ab 22 Uhr ist Tor 2 gesperrt, bitte die Einfahrt an der Pforte benutzen.',
  });
  // Replaces the whole actions object of the checkpoint, so flags that are not named here are
  // gone.
  Object.assign(
    company.checkpoints.find(({ identifier }) => identifier === HIGH_RACK.address)!,
    {
      actions: { azStart: true, azEnd: true, ozStart: false, ozEnd: false, logout: false },
    },
  );
}

/**
 * The wait stands before the scan, so the step can run several times in a row, as
 * startByCheckPoint needs.
 */
const scanStaffEntrance = async (page: Page) => {
  await page.waitForTimeout(2600); // the reader ignores a tag that it has just read
  await page.evaluate(() => window.phone.nfc.scan('04D10C04'));
  await screenRests(page);
};

/** On a busy machine a scan can count as made without a connection, and then it starts nothing. */
const startByCheckPoint = async (page: Page) => {
  // A locator is looked up anew at each waitFor, so one made before the loop serves all rounds.
  const dialog = page.locator('work-time-track-dialog .info-box.success');
  // Scans, then gives the success box 12 seconds to appear. The second callback of then turns a
  // timeout into false instead of an exception, which sends the loop round again; it ends when the
  // box is visible.
  do await scanStaffEntrance(page);
  while (
    !(await dialog.waitFor({ timeout: 12_000 }).then(
      () => true,
      () => false,
    ))
  );
};

// ZoneTimeTrack leaves with 'Objektzeit beenden', so that its clock does not run on into the
// places after it.
lookAtEveryScreen({
  user: 'guard',
  prepare: plan,
  places: [
    { name: 'TimeTrackNotStarted', way: [workTime] },
    { name: 'TimeTrackTours', way: [workTime, 'Rundgänge', 'Nachtrundgang Zentrallager'] },
    { name: 'TimeTrackJobs', way: [workTime, 'Aufgaben'] },
    { name: 'TimeTrackProtocol', way: protocol },
    {
      name: 'TimeTrackRunning',
      way: [workTime, 'Schicht starten', (page) => page.getByRole('button', { name: PAUSE }).waitFor()],
    },
    {
      name: 'WorkTimeTrackModal',
      way: [
        (page) => page.locator('app-header .work-time-track-menu').click(),
        PAUSE,
        (page) => page.getByRole('button', { name: 'Fortsetzen' }).waitFor(),
      ],
    },
    {
      name: 'ZoneTimeTrack',
      way: [
        'Objekte',
        'Zentrallager',
        'Objektzeiterfassung',
        'Starten',
        (page) => page.waitForSelector('time-track-protocol .card:nth-of-type(2)'),
      ],
      leave: [goBack, goBack, (page) => tapInPopup(page, 'Objektzeit beenden')],
    },
    {
      name: 'BeaconModalTimeClock',
      way: [
        (page) => page.evaluate((beacon) => window.phone.bluetooth.layDown(beacon), HIGH_RACK),
        (page) => page.locator('app-header button', { hasText: 'Beacons' }).click(),
        'Stempeluhr',
      ],
    },
    {
      name: 'WorkTimeStoppedByCheckPoint',
      only: 'android', // an iPhone reads a tag when its owner asks for it
      way: [scanStaffEntrance, (page) => page.waitForSelector('stopped-work-time')],
      leave: [(page) => tapInPopup(page, 'OK')],
    },
    {
      name: 'WorkTimeStartedByCheckPoint',
      only: 'android',
      way: [startByCheckPoint],
    },
  ],
});

// The localStorage entry has to be written before the reload, as the app takes it up when it
// starts. void drops the response that reload returns.
lookAtEveryScreen({
  home: {
    view: 'time-clock-view',
    way: [
      (page) => page.evaluate(() => localStorage.setItem('qlm_timeclock', '[true]')),
      async (page) => void (await page.reload()),
      'Zurück zur Stempeluhr',
    ],
  },
  prepare: plan,
  places: [
    { name: 'TimeClock', way: [] },
    {
      name: 'TimeClockControls',
      only: 'android',
      way: [
        (page) => page.evaluate(() => window.phone.nfc.scan('04A2B3C4')),
        (page) => page.waitForSelector('time-clock-controls-view time-track-protocol .card'),
        screenRests,
      ],
    },
  ],
});
