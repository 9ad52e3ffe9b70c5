/*
 * Registers the update notices of an outdated app. An old package is installed first, and the
 * places then meet a new package, new scripts or the hint to the store.
 */
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { installOldPackage, lookForUpdates } from 'tests/app/updates';

lookAtEveryScreen({
  prepare: async ({ page }) => {
    await installOldPackage(page);
    // The app has to start again on the old package, and the wait keeps the ways from beginning on
    // a half-loaded page.
    await page.reload();
    await page.waitForSelector('login-view input');
  },
  places: [
    {
      name: 'new package',
      only: 'android',
      way: [(page) => page.waitForSelector('install-update')],
    },
    {
      name: 'help with the installer',
      only: 'android',
      way: [
        (page, { server }) => lookForUpdates(page, server),
        (page) => page.waitForSelector('install-update'),
        'Hier tippen.',
      ],
    },
    {
      name: 'new scripts on their way',
      way: [
        (_, { server: { releases } }) => {
          // The new script is the old one plus a newline: its content differs, its behaviour does
          // not.
          releases.publish('9.8.1', { 'assets/js/app.js': (script) => `${script}\n` });
          // Set before lookForUpdates runs, so that the download hangs and the spinner stays to be
          // seen.
          releases.faults.set('assets/js/app.js', 'stalled');
          releases.newPackage = { version: '9.8.0', minVersion: '9.0.0' };
          return Promise.resolve();
        },
        (page, { server }) => lookForUpdates(page, server),
        (page) => page.waitForSelector('login-view .update ion-spinner'),
      ],
    },
    {
      name: 'new package in the store',
      only: 'android',
      way: [
        async (page) => {
          // Set ahead of the reload, so that the app finds no updater when it starts.
          await page.evaluate(() => (window.phone.packages.updater = 'none'));
          await page.reload();
          await page.waitForSelector('show-store-update');
        },
      ],
    },
  ],
});
