/*
 * Registers the shift places of a guard, from the list with its tabs to a swap with a chosen
 * colleague. First plan moves shifts in the server's data to times counted from now. The ways then
 * begin with the step shifts, and those about one shift spread day or night, which already include
 * it.
 */
import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { screenRests } from 'tests/app/guard';
import type { RunningApp } from 'tests/app/startApp';

const MINUTE = 60_000;

/** A shift that begins in ten minutes, and another at night with much to say. */
function plan({ server: { company } }: RunningApp): void {
  // Minutes from now as an ISO string: at 12:00 UTC, at(8 * 60) gives 20:00 UTC of the same day.
  const at = (minutes: number) => new Date(Date.now() + minutes * MINUTE).toISOString();
  // filter keeps the order of shiftCases, so today is whichever of the two shifts stands first
  // there, whatever the order of the ids in the brackets.
  const [today, tomorrow] = company.shiftCases.filter(({ id }) => [2003, 2006].includes(id));
  Object.assign(today, { start: at(10), end: at(8 * 60) });
  Object.assign(tomorrow, {
    shiftId: 202,
    start: at(24 * 60),
    end: at(34 * 60),
    notes: 'Ab 22 Uhr ist Tor 2 gesperrt, bitte die Einfahrt an der Pforte benutzen.',
  });
  const free = company.shiftCases.find(({ id }) => id === 2009)!;
  // User 101 is the guard himself. Shift free finds this offer by the text 'Bewerbung
  // abgeschickt'.
  free.applications.push({ id: 1, userId: 101, status: 'PENDING' }, { id: 2, userId: 104, status: 'PENDING' });
}

const shifts = async (page: Page) => {
  await page.locator('start-view .row', { hasText: 'Schichten' }).click();
  await screenRests(page);
  // nth counts from zero, so this waits for the third badge.
  await page.waitForSelector('shift-cases-view tab-bar .badge >> nth=2');
};
/**
 * Makes a step that presses the first button of an element with the given text, for entries that
 * hold several buttons.
 */
const choose = (element: string, text: string) => async (page: Page) => {
  await page.locator(element, { hasText: text }).getByRole('button').first().click();
  await screenRests(page);
};
const day = [shifts, choose('shift-case', 'Tagdienst')];
const night = [shifts, 'Nachtdienst Zentrallager'];

lookAtEveryScreen({
  user: 'guard',
  prepare: plan,
  places: [
    { name: 'Shifts', way: [shifts] },
    { name: 'Shift swaps', way: [shifts, 'Tauschanfragen'] },
    { name: 'Shift market', way: [shifts, 'Schichtbörse'] },
    { name: 'Shift to start', way: day },
    { name: 'Shift jobs', way: [...day, 'Aufgaben'] },
    { name: 'Shift at night', way: night },
    { name: 'Shift tours', way: [...night, 'Rundgänge'] },
    { name: 'Shift offered', way: [shifts, 'Tauschanfragen', choose('shift-case-swap-offer', 'Nowak')] },
    { name: 'Shift free', way: [shifts, 'Schichtbörse', choose('shift-case-market-offer', 'Bewerbung abgeschickt')] },
    {
      name: 'Shift swap request',
      way: [...night, 'Schicht tauschen', (page) => page.getByText('Ich habe schon Ersatz').click()],
    },
    {
      name: 'Shift swap colleague',
      way: [
        ...night,
        'Schicht tauschen',
        (page) => page.getByText('Ich habe schon Ersatz').click(),
        (page) => page.click('single-choice button'),
        (page) => page.waitForSelector('select-dialog tap-row'),
        screenRests,
      ],
    },
  ],
});
