/*
 * Plays a guard who visits a site on a phone that can be killed, and checks the outcome in the
 * scans and checkpoints of the test server. Tags reach the app through `window.phone.nfc.scan`
 * inside the page. The scan arrives at the server some time later, so results are polled rather
 * than read once. The tests share `phone`, and scans are therefore counted from what was there
 * when a test began, not from zero.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { goBack, grantEverything, logIn, popupText, screenRests, tap, tapInPopup } from 'tests/app/guard';
import { useKillablePhone } from 'tests/app/killablePhone';

/**
 * The last tag holds markup on purpose: the popup has to give it back letter for letter.
 */
const [FIRE_PANEL, OTHER_SITES_GATE, UNKNOWN] = ['04D10A02', '04D10B01', '<b>04FF'];
const LONGEST_WAIT = { timeout: 60_000 };

const phone = useKillablePhone();

/**
 * The pause comes before the scan, so two calls in a row are spaced without any wait at the
 * caller.
 */
const hold = async (page: Page, tagId: string) => {
  await page.waitForTimeout(1100); // the reader takes one tag a second
  await page.evaluate((id) => window.phone.nfc.scan(id), tagId);
};
const onSite = (page: Page, name: string) => page.waitForSelector(`zone-view:not(.ion-page-invisible) >> text=${name}`);

it('a guard opens a site, scans there without a connection and after a kill, and a tag leads to another site', async () => {
  const { company } = phone.server;
  for (const job of company.jobs) job.checkpointId = undefined;
  // `map` makes a new array on each call: the poll sees fresh scans, while `before` stays as it
  // was.
  const scans = () => company.scans.map(({ checkpointId }) => checkpointId);
  const before = scans();

  let page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await logIn(page, 'guard');
  await tap(page, 'Objekte');
  await tap(page, 'Zentrallager');
  await onSite(page, 'Zentrallager');
  await page.evaluate(() => window.phone.network.set('none'));
  await hold(page, FIRE_PANEL);
  await page.waitForSelector('text=/Brandmeldezentrale/');
  await page.waitForTimeout(1000); // the session is on the phone
  await phone.browser.kill();

  page = await phone.browser.open(phone.address);
  await onSite(page, 'Zentrallager');
  // The restarted page has a `window` of its own, so the connection is cut here again before the
  // second scan.
  await page.evaluate(() => window.phone.network.set('none'));
  await hold(page, FIRE_PANEL);
  await page.waitForSelector('text=/Brandmeldezentrale/');
  await page.evaluate(() => window.phone.network.set('wifi'));
  // One scan from before the kill and one from after it. Exactly two more entries show that the
  // first was kept and that neither was entered twice.
  await expect.poll(scans, LONGEST_WAIT).toEqual([...before, 1102, 1102]);

  await hold(page, UNKNOWN);
  await expect.poll(() => popupText(page), LONGEST_WAIT).toContain(UNKNOWN);
  await tapInPopup(page, 'OK');
  await hold(page, OTHER_SITES_GATE);
  await onSite(page, 'Umschlaghalle Nord');
  // Only 1201 has been added, so the unknown tag left no scan behind.
  await expect.poll(scans, LONGEST_WAIT).toEqual([...before, 1102, 1102, 1201]);
  await screenRests(page);
  await goBack(page);
  await page.waitForSelector('zones-view');
});

it('a tag that was read while the server was silent counts from that moment, though the phone died', async () => {
  const { company } = phone.server;
  const before = company.scans.length;
  let page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await logIn(page, 'guard');
  phone.server.fail({ kind: 'silence', route: 'scannables' });
  await page.waitForTimeout(1000); // the session is on the phone
  const readAt = Date.now();
  await page.evaluate((id) => window.phone.nfc.scan(id), FIRE_PANEL);
  await page.waitForSelector('loading-bar .backdrop');
  await page.waitForTimeout(300);
  await phone.browser.kill();

  page = await phone.browser.open(phone.address);
  await expect.poll(() => company.scans.length, LONGEST_WAIT).toBe(before + 1);
  const { checkpointId, time } = company.scans.at(-1)!;
  expect(checkpointId).toBe(1102);
  // The scan reaches the server only after the kill and a restart, so its time has to come from
  // the moment of reading to lie this close to `readAt`.
  expect(Math.abs(Date.parse(time) - readAt)).toBeLessThan(1000);
});

it('a checkpoint that is not there is reported, and is in use again once it was scanned', async () => {
  const { company } = phone.server;
  // Looked up again at each poll. It gives undefined while the checkpoint is not marked, which is
  // the state that the last line waits for.
  const mark = () => company.checkpoints.find(({ identifier }) => identifier === FIRE_PANEL)!.markedForReplacement;
  const page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await logIn(page, 'guard');
  await tap(page, 'Objekte');
  await tap(page, 'Zentrallager');
  await tap(page, /^Kontrollpunkte/);
  await page.locator('checkpoint-entry', { hasText: 'Brandmeldezentrale' }).locator('.options').click();
  await page.locator('checkpoint-options button').click();
  await page.fill('textarea[name=remarks]', 'Abgerissen');
  await tap(page, 'Senden');
  await expect.poll(() => mark()?.remarks, LONGEST_WAIT).toBe('Abgerissen');
  await hold(page, FIRE_PANEL);
  await expect.poll(mark, LONGEST_WAIT).toBeUndefined();
});
