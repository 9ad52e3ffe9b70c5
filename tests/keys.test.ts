/*
 * Drives the app against the test server that `phone` holds and follows local changes made before
 * the server knows of them. In the key tests `openSite` logs a user in and cuts the connection,
 * `scan` brings up the dialog, and `cases` shows what has reached the server. Both browsers open
 * the same address, so work done in one can appear in the other once both are back online. The
 * counter test instead kills the browser and opens it again.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { KillableBrowser } from 'phone/testing/KillableBrowser';
import { goBack, grantEverything, logIn, setNetwork, swipe, tap } from 'tests/app/guard';
import { useKillablePhone } from 'tests/app/killablePhone';

const FIRE_PANEL = { id: 804, tag: '04E80104', name: 'Brandmeldezentrale' };
const LONGEST_WAIT = { timeout: 60_000 };

const phone = useKillablePhone();
/** The colleague's phone. */
let other: KillableBrowser;
// `void` makes the hook return undefined instead of the new browser.
beforeEach(() => void (other = new KillableBrowser()));
afterEach(() => other.throwAway());

const inDialog = (page: Page, text: string) => page.locator('assign-key-modal ion-button', { hasText: text }).click();
const closed = (page: Page) => page.waitForSelector('assign-key-modal', { state: 'detached' });
const shown = (page: Page, text: string) => page.waitForSelector(`ion-tree-list >> text=${text}`);
/** What the server knows of the key. */
const cases = () =>
  phone.server.company.keyCases
    .filter(({ keyId }) => keyId === FIRE_PANEL.id)
    .map(({ userId, returned }) => [userId, returned ? 'returned' : 'has it']);

/**
 * Leaves the page on the site with its connection already cut. `setNetwork` has to come last,
 * since the login needs the server.
 */
async function openSite(browser: KillableBrowser, user: string): Promise<Page> {
  const page = await browser.open(phone.address);
  await grantEverything(page);
  await logIn(page, user);
  await tap(page, 'Objekte');
  await tap(page, 'Zentrallager');
  await setNetwork(page, 'none');
  return page;
}

async function scan(page: Page): Promise<void> {
  // The wait comes before the scan because the same tag may have been held a moment ago and would
  // then be ignored.
  await page.waitForTimeout(2600); // the app takes the same tag every 2.5 seconds
  await page.evaluate((id) => window.phone.nfc.scan(id), FIRE_PANEL.tag);
  await page.waitForSelector(`assign-key-modal >> text=${FIRE_PANEL.name}`);
}

it('a key goes from one guard to the next without a connection: every list and the server tell who has it', async () => {
  const [brandt, vogel] = await Promise.all([openSite(phone.browser, 'guard'), openSite(other, 'supervisor')]);

  await scan(brandt);
  await inDialog(brandt, 'Entnehmen');
  await closed(brandt);
  await tap(brandt, 'Schlüssel');
  await shown(brandt, 'Brandt, Jonas');
  await scan(brandt);
  await brandt.waitForSelector('assign-key-modal >> text=Brandt, Jonas');
  await inDialog(brandt, 'Zurückgeben');
  await closed(brandt);
  // `count` does not wait, so the name has to be gone from the list by the time the dialog has
  // closed.
  expect(await brandt.locator('ion-tree-list >> text=Brandt, Jonas').count()).toBe(0);

  // She takes the key from the list, without a scan, while her phone is still offline and has not
  // heard of his return.
  await tap(vogel, 'Schlüssel');
  await tap(vogel, FIRE_PANEL.name);
  await inDialog(vogel, 'Entnehmen');
  await closed(vogel);
  await shown(vogel, 'Vogel, Katrin');
  expect(cases()).toEqual([]);

  // He goes online first, so that his case is on the server before hers. His taking and returning
  // end up as one entry, `[101, 'returned']`, and hers is added behind it.
  await setNetwork(brandt, 'wifi');
  await expect.poll(cases, LONGEST_WAIT).toEqual([[101, 'returned']]);
  await setNetwork(vogel, 'wifi');
  await expect.poll(cases, LONGEST_WAIT).toEqual([
    [101, 'returned'],
    [102, 'has it'],
  ]);

  for (const _screen of ['site', 'sites', 'start']) await goBack(brandt);
  await tap(brandt, 'Schlüssel');
  for (const above of ['Hasselbach', 'Zentrallager']) await tap(brandt, above);
  await shown(brandt, 'Vogel, Katrin');
  await scan(brandt);
  await brandt.waitForSelector('assign-key-modal >> text=Vogel, Katrin');
});

it('a key that the server has not heard of yet stays taken, whatever is loaded', async () => {
  // The failure is limited to the route `keycases`, so the login and the site still load while the
  // taking of the key is refused.
  phone.server.fail({ kind: 'status', status: 500, route: 'keycases' });
  const page = await openSite(phone.browser, 'guard');
  await setNetwork(page, 'wifi');
  await scan(page);
  await inDialog(page, 'Entnehmen');
  await closed(page);
  await goBack(page);
  await tap(page, 'Zentrallager');
  await tap(page, 'Schlüssel');
  await shown(page, 'Brandt, Jonas');
  for (const _screen of ['site', 'sites', 'start']) await goBack(page);
  await tap(page, 'Schlüssel');
  await shown(page, 'Brandt, Jonas');
  expect(cases()).toEqual([]);
});

it('300 quick taps on the visitor counter are 300, also after a kill, and a swipe is one more', async () => {
  let page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await logIn(page);
  await tap(page, 'Besucherzähler');
  // The loop runs inside the page, so the taps follow each other about every 5 ms without a round
  // trip to the test for each one.
  await page.locator('counter-view button[aria-label="+1"]').evaluate(async (button: HTMLElement) => {
    for (let taps = 0; taps < 300; taps++) {
      button.click();
      await new Promise((resolve) => setTimeout(resolve, 5));
    }
  });
  // Reads the variable `page` at each call, so the same function also works on the page opened
  // after the kill.
  const count = () => page.locator('counter-view output').innerText();
  expect(await count()).toBe('300');
  await page.waitForTimeout(1000); // the phone has written it down
  await phone.browser.kill();

  page = await phone.browser.open(phone.address);
  await page.waitForSelector('counter-view:not(.ion-page-invisible)');
  await expect.poll(count, LONGEST_WAIT).toBe('300');
  await swipe(page, [200, 500], [200, 300]);
  await expect.poll(count, LONGEST_WAIT).toBe('301');
});
