import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { goBack, grantEverything, logIn, screenRests, tap, tapInPopup } from 'tests/app/guard';
import { type RunningApp, startApp } from 'tests/app/startApp';

let app: RunningApp;

/** The guard is abroad. There the clocks go ahead on Sunday, 8 March 2026; those of the company do not. */
beforeEach(async () => {
  app = await startApp({ clock: '2026-03-06T16:00:00Z', context: { timezoneId: 'America/New_York' } });
  await grantEverything(app.page);
  await logIn(app.page);
});

afterEach(() => app.close());

const pick = async (page: Page, place: number, day: RegExp) => {
  await page.locator('date-picker button').nth(place).click();
  await page.locator('date-dialog .day', { hasText: day }).click();
};

it('an absence over the change of the clocks is asked for abroad, read without a connection, and withdrawn', async () => {
  const { page, server } = app;
  const { absences } = server.company;
  const before = absences.length;
  await tap(page, 'Abwesenheiten');
  await tap(page, 'Neue Abwesenheit');
  await page.click('single-choice button');
  await page.locator('select-dialog').getByText('Urlaub', { exact: true }).click();
  await pick(page, 1, /^\s*9\s*$/);
  await page.fill('textarea', 'Familienfeier');
  await page.waitForSelector('absence-editor fact-list >> text=2 Tage');
  await tap(page, 'Antrag senden');

  const mine = page.locator('absence', { hasText: '06.03.2026 – 09.03.2026' });
  await mine.waitFor();
  const saved = { start: '2026-03-06T00:00:00', end: '2026-03-09T00:00:00', notes: 'Familienfeier' };
  expect(absences.slice(before)).toMatchObject([saved]);

  await mine.locator('button').click();
  await screenRests(page);
  await tap(page, 'Bearbeiten');
  await page.click('input[role=switch]');
  await page.waitForSelector('time-picker >> text=19:00');
  await page.waitForSelector('absence-editor fact-list');
  await tap(page, 'Antrag senden');
  await page.waitForSelector('absence-details >> text=09.03.2026, 19:00');
  expect(absences[before]).toMatchObject({ start: '2026-03-06T16:00:00.000Z', end: '2026-03-09T23:00:00.000Z' });

  await tap(page, 'Kommentare');
  await tap(page, 'Neuer Kommentar');
  await page.fill('comment-form textarea', 'Bin am Dienstag zurück.');
  await tap(page, 'Senden');
  await expect.poll(() => absences[before].comments.length).toBe(1);
  await page.waitForTimeout(1000); // the session is on the phone
  server.fail({ kind: 'disconnect' });
  await page.reload();
  await page.waitForSelector('absence-details >> text=09.03.2026, 19:00');
  await tap(page, 'Kommentare');
  await page.waitForSelector('comments >> text=Bin am Dienstag zurück.');
  await goBack(page);
  await page.locator('absence', { hasText: '06.03.2026, 11:00 – 09.03.2026, 19:00' }).locator('button').click();
  await screenRests(page);

  server.recover();
  await tap(page, 'Antrag zurückziehen');
  await tapInPopup(page, 'Zurückziehen');
  await page.waitForSelector('absences-view absence');
  await mine.waitFor({ state: 'detached' });
  await expect.poll(() => absences.length).toBe(before);
});
