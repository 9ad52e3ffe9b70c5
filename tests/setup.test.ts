/*
 * Checks on both platforms that pressing the buttons of the set-up list is enough to empty it.
 * Permissions are granted automatically, while location services start switched off and need a
 * visit to the phone's settings. Each round notes the cards, presses the first enabled button and
 * waits until the list has changed.
 */
import { expect, it } from 'vitest';
import { logIn, tapInPopup } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';

/**
 * Keeps the loop finite: if cards are left after 12 rounds, the check for an empty list fails.
 */
const MOST_STEPS = 12;
const LONGEST_WAIT = { timeout: 60_000 };

it.each(['android', 'ios'] as const)('a guard gets a new phone (%s) ready by the set-up list alone', async (kind) => {
  const app = await startApp({ kind });
  const { page } = app;
  try {
    await page.evaluate(() => {
      window.phone.permissions.automaticAnswer = 'granted';
      window.phone.gps.enabled = false;
    });
    await logIn(page, 'nowak');
    await tapInPopup(page, 'Pausieren'); // the tour on which she was interrupted
    await page.waitForSelector('setup-dialog bootstrap-plugin .card');

    // allInnerTexts does not wait and gives [] when there is no card, which ends the loop.
    const missing = () => page.locator('setup-dialog bootstrap-plugin .card').allInnerTexts();
    for (let step = 0; step < MOST_STEPS; step++) {
      const before = await missing();
      if (!before.length) break;
      await page.locator('setup-dialog bootstrap-plugin ion-button:not([disabled])').first().click();
      if (before[0].includes('Standortdienste')) {
        // In the settings of the phone, to which the button leads.
        await page.evaluate(() => (window.phone.gps.enabled = true));
        if (kind === 'android') await page.getByText('Back to the app').click();
      }
      // Texts are compared, so a card with new wording counts as progress just like one that has
      // gone.
      await expect.poll(missing, LONGEST_WAIT).not.toEqual(before);
    }
    expect(await missing()).toEqual([]);
    await page.waitForSelector('setup-dialog', { state: 'detached' });
  } finally {
    await app.close();
  }
});
