/*
 * Registers the start screen, two dialogs opened from it and the maintenance notice, which
 * meetMaintenance provokes by a refused feedback.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { giveFeedback, openMenu, tap } from 'tests/app/guard';
import type { RunningApp } from 'tests/app/startApp';

lookAtEveryScreen({
  user: 'guard',
  places: [
    { name: 'START', way: [] },
    { name: 'SyncModal', way: ['Sync'] },
    { name: 'FeedbackModal', way: [(page) => openMenu(page, 'Fehler melden')] },
    { name: 'maintenance notice', way: [meetMaintenance] },
  ],
});

async function meetMaintenance(page: Page, { faults }: RunningApp): Promise<void> {
  const json = { status: 300, result: null, error: { code: 1, msg: 'UNDER_MAINTENANCE' } };
  // With times: 1 only the first feedback request gets this answer; later ones reach the server
  // again.
  await page.route('**/api/feedbacks', (route) => route.fulfill({ json }), { times: 1 });
  await giveFeedback(page, 'Das Tor klemmt', { withLog: false });
  await tap(page, 'Statusseite');
  // at(-1) is the page opened last, here the one behind 'Statusseite'. The test process then
  // fetches it itself, outside the browser.
  const { url } = await page.evaluate(() => window.phone.openedPages.at(-1)!);
  expect(await (await fetch(url)).text()).toContain('Alle Dienste laufen');
  await page.evaluate(() => window.phone.app.resume());
  await page.waitForSelector('maintenance-notice');
  faults.length = 0;
}
