import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { goBack, screenRests, tapInPopup } from 'tests/app/guard';
import type { RunningApp } from 'tests/app/startApp';

const MINUTE = 60_000;
const HIGH_RACK = { address: 'C4:7C:8D:1A:20:01', name: 'BlueUp-01-2001' };
const PAUSE = 'Pause';

const workTime = 'Arbeitszeiterfassung';
const protocol = [workTime, 'Protokoll', (page: Page) => page.waitForSelector('time-track-protocol .card')];

/** A night shift that begins soon, with a tour that is done and two jobs. */
function plan({ server: { company } }: RunningApp): void {
  const at = (minutes: number) => new Date(Date.now() + minutes * MINUTE).toISOString();
  const [today, ...others] = company.shiftCases.filter(({ userIds }) => userIds.includes(101));
  for (const one of others) one.userIds = [];
  Object.assign(today, {
    shiftId: 202,
    start: at(10),
    end: at(8 * 60),
    notes: 'Ab 22 Uhr ist Tor 2 gesperrt, bitte die Einfahrt an der Pforte benutzen.',
  });
  Object.assign(
    company.checkpoints.find(({ identifier }) => identifier === HIGH_RACK.address)!,
    {
      actions: { azStart: true, azEnd: true, ozStart: false, ozEnd: false, logout: false },
    },
  );
}

lookAtEveryScreen({
  user: 'guard',
  prepare: plan,
  places: [
    { name: 'TimeTrackNotStarted', way: [workTime] },
    { name: 'TimeTrackTours', way: [workTime, 'Rundgänge'] },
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
  ],
});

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
      only: 'android', // an iPhone reads a tag when its owner asks for it
      way: [
        (page) => page.evaluate(() => window.phone.nfc.scan('04A2B3C4')),
        (page) => page.waitForSelector('time-clock-controls-view time-track-protocol .card'),
        screenRests,
      ],
    },
  ],
});
