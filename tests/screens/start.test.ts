import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { giveFeedback, openMenu } from 'tests/app/guard';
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
  await page.route('**/api/feedbacks', (route) => route.fulfill({ json }), { times: 1 });
  await giveFeedback(page, 'Das Tor klemmt', { withLog: false });
  await page.waitForSelector('maintenance-notice');
  faults.length = 0;
}
