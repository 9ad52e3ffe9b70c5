import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { typeCredentials } from 'tests/app/guard';
import type { RunningApp } from 'tests/app/startApp';

lookAtEveryScreen({
  places: [
    { name: 'LOGIN', way: [] },
    { name: 'languages', way: ['Deutsch'] },
    { name: 'connection popup', way: [logInWithoutConnection] },
    {
      name: 'PASSWORD',
      way: [(page) => typeCredentials(page, 'trainee'), (page) => page.waitForSelector('password-view li')],
    },
  ],
});

async function logInWithoutConnection(page: Page, { faults }: RunningApp): Promise<void> {
  await page.evaluate(() => window.phone.network.set('none'));
  await typeCredentials(page, 'guard');
  await page.waitForSelector('[role=alertdialog]');
  await page.evaluate(() => window.phone.network.set('wifi'));
  faults.length = 0; // the lost connection is what we came for
}
