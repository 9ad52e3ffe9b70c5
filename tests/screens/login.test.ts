/*
 * Registers the places a phone shows before anyone is logged in, from the plain login screen to a
 * tag read offline. Two of the ways share logInWithoutConnection, which tries a login with the
 * network off, waits for the popup and then restores the network.
 */
import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { tapInPopup, typeCredentials } from 'tests/app/guard';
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
    {
      name: 'OFFLINE_MODE',
      only: 'android', // an iPhone reads only while its sheet is open
      way: [
        logInWithoutConnection,
        (page) => tapInPopup(page, 'Offline weiterarbeiten'),
        (page) => page.waitForSelector('offline-mode-view'),
        (page) => page.evaluate(() => window.phone.nfc.scan('04D10A01')),
        (page) => page.waitForSelector('offline-mode-view .list'),
      ],
    },
  ],
});

async function logInWithoutConnection(page: Page, { faults }: RunningApp): Promise<void> {
  // The network has to be gone before the credentials are typed, because the popup comes from the
  // failed login.
  await page.evaluate(() => window.phone.network.set('none'));
  await typeCredentials(page, 'guard');
  await page.waitForSelector('[role=alertdialog]');
  await page.evaluate(() => window.phone.network.set('wifi'));
  // Emptied in place, since a new array would not reach the app object that faults was taken from.
  faults.length = 0; // the lost connection is what we came for
}
