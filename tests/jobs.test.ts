/*
 * Follows a reminder to its job, then settles two other jobs without a connection, kills the app
 * and checks that both reach the server with the times at which they were settled. The three jobs
 * are added to the company before the app is opened. The connection returns after the restart, so
 * the results have to come from what the phone has kept.
 */
import type { Page } from 'playwright-core';
import { expect, it, vi } from 'vitest';
import { grantEverything, logIn, screenRests, setNetwork, tap } from 'tests/app/guard';
import { useKillablePhone } from 'tests/app/killablePhone';

const [WINDOWS, BINS, HEATING] = [451, 452, 453];
const LONGEST_WAIT = { timeout: 60_000 };

const phone = useKillablePhone();

/** The app looks at its permissions when it is opened again; otherwise it would ask for them over the reminder. */
const reopen = async (page: Page) => {
  await page.evaluate(() => window.phone.app.pause());
  await page.evaluate(() => window.phone.app.resume());
};
const card = (page: Page, name: string) => page.locator('jobs-view task', { hasText: name });
const choose = async (page: Page, job: string, action: RegExp) => {
  await card(page, job).locator('.title').click();
  await card(page, job).locator('ion-button', { hasText: action }).click();
};

it('a reminder leads to its job; what is done or not done there without a connection arrives as it was', async () => {
  const { company } = phone.server;
  const example = company.jobs.find(({ id }) => id === 404)!;
  // 1440 minutes are a whole day. The reminder runs as long as the interval between two turns, so
  // it is due at whatever hour the test runs.
  const daily = { everyMinutes: 1440, openMinutes: 1, amount: 1, remindMinutes: 1440 };
  company.jobs.push(
    { ...example, zoneId: 11, id: WINDOWS, name: 'Kellerfenster schließen' },
    { ...example, zoneId: 11, id: BINS, name: 'Tonnen rausstellen' },
    { ...example, zoneId: 11, id: HEATING, name: 'Heizung ablesen', schedule: daily },
  );
  company.jobCases.length = 0;

  let page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await reopen(page);
  await logIn(page, 'guard');
  await page.locator('task-reminders .title', { hasText: 'Heizung ablesen' }).click();
  await tap(page, 'Zur Aufgabe');
  await card(page, 'Heizung ablesen').locator('fold-card.marked').waitFor();
  await screenRests(page);

  await setNetwork(page, 'none');
  // Together with the time taken after the second job, this frames the moments at which the two
  // were settled.
  const before = Date.now();
  await choose(page, 'Kellerfenster', /^\s*Erledigt/);
  await card(page, 'Kellerfenster').getByText('Abgeschlossen:').waitFor();
  await choose(page, 'Tonnen', /Nicht erledigt/);
  await page.selectOption('task-not-done-form select', { label: 'Keine Zeit' });
  // The markup must arrive as the same characters, neither stripped nor escaped.
  await page.fill('task-not-done-form textarea', 'Tor <b>zugeparkt</b>');
  await tap(page, 'Bestätigen');
  await card(page, 'Tonnen').locator('ion-icon.energized').waitFor();
  const after = Date.now();
  await page.waitForTimeout(3000); // the session is on the phone, and the times are not those of the arrival
  await phone.browser.kill();
  // Nothing was sent before the kill, so a later arrival cannot stem from the first run of the
  // app.
  expect(company.jobCases).toEqual([]);

  page = await phone.browser.open(phone.address);
  await card(page, 'Tonnen').locator('ion-icon.energized').waitFor();
  await setNetwork(page, 'wifi');
  expect(await card(page, 'Kellerfenster').innerText()).toContain('Abgeschlossen:');
  await vi.waitFor(() => expect(company.jobCases).toHaveLength(2), LONGEST_WAIT);
  // The order counts too: the job settled first has to be first in the list.
  expect(company.jobCases).toMatchObject([
    { jobId: WINDOWS, zoneId: 11, status: 'done' },
    { jobId: BINS, zoneId: 11, status: 'undone', reason: 'Keine Zeit', notes: 'Tor <b>zugeparkt</b>' },
  ]);
  for (const { created } of company.jobCases) {
    // Allows one second on either side. The end was taken before the wait of three seconds, so a
    // time set on arrival would be at least two seconds too late.
    expect(Date.parse(created)).toBeGreaterThan(before - 1000);
    expect(Date.parse(created)).toBeLessThan(after + 1000);
  }
});
