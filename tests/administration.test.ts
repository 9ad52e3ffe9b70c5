/*
 * Plays a supervisor who registers and exchanges tags, hands out cards and sets up a beacon.
 * Before each test a new app is started, logged in and brought to the administration; the helpers
 * reach it through the variables that beforeEach fills. Tags are held to the phone through scan,
 * which keeps the pause that the reader needs between two of them. Outcomes are checked on the
 * screen and in server.company.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { goBack, grantEverything, logIn, popupText, tap, tapInPopup } from 'tests/app/guard';
import { type RunningApp, startApp } from 'tests/app/startApp';

const [JONAS, STRANGER, MAIN_GATE, FIRE_PANEL] = ['04A2B3C4', '04A2B3C9', '04D10A01', '04E80104'];
const SPARE = { address: 'C4:7C:8D:1A:20:11', name: 'BlueUp-01-2011', battery: 90 };

let app: RunningApp;
let page: Page;
let lastScan: string;

beforeEach(async () => {
  app = await startApp();
  ({ page } = app);
  await grantEverything(page);
  await logIn(page, 'supervisor');
  await tap(page, 'Verwaltung');
});

afterEach(() => app.close());

async function scan(tagId: string): Promise<void> {
  // Scanning 04F00002 twice running waits 2600 ms before the second time; with another tag in
  // between, 1100 ms are enough.
  await page.waitForTimeout(tagId === lastScan ? 2600 : 1100); // the reader takes one tag a second, the same one later
  lastScan = tagId;
  await page.evaluate((id) => window.phone.nfc.scan(id), tagId);
}

/**
 * Joins all toasts so far, so a text is also found when a later toast has followed it.
 */
const told = () => page.evaluate(() => window.phone.toasts.map(({ message }) => message).join());
/**
 * Searches anew at each call by the present identifier, which for a beacon is its address;
 * undefined when no checkpoint has it.
 */
const checkpoint = (tagId: string) => app.server.company.checkpoints.find(({ identifier }) => identifier === tagId);
const isShown = (text: string) => page.getByText(text).first().waitFor();

async function closeAlert(...texts: string[]): Promise<void> {
  // The texts are awaited before the tap on OK, which takes the popup away.
  for (const text of texts) await expect.poll(() => popupText(page)).toContain(text);
  await tapInPopup(page, 'OK');
}

it('tags are registered in a row; one that is taken is refused, and an identity card may be a checkpoint as well', async () => {
  const names = ['Tor 1', 'Tor 2', 'Heizungskeller', 'Dachausstieg'];
  // The ids run from 04F00000 to 04F00003; after them comes a card that already belongs to a user.
  const tags = [...names.map((name, index) => ({ id: `04F0000${index}`, name })), { id: JONAS, name: 'Pforte' }];
  await tap(page, 'Kontrollpunkt registrieren');
  await tap(page, 'Zentrallager');
  const dialog = page.locator('add-checkpoint-dialog');
  for (const { id, name } of tags) {
    await scan(id);
    await dialog.locator('textarea').first().waitFor();
    // Without a name the button must not work yet.
    expect(await dialog.locator('ion-button').getAttribute('aria-disabled')).toBe('true');
    await page.keyboard.type(name); // the field has the focus already
    await dialog.locator('ion-button').dblclick(); // a cold thumb taps twice
    await dialog.waitFor({ state: 'detached' });
    expect(checkpoint(id)).toMatchObject({ name, zoneId: 11 });
  }
  await scan(MAIN_GATE);
  await isShown('Haupttor');
  expect(await page.locator('checkpoint-info-dialog ion-button').count()).toBe(0);
  // Five tags make five requests: neither the double taps nor the scan of the taken tag may add
  // one.
  expect(app.server.requests.filter(({ method, route }) => method === 'POST' && route === 'checkpoints')).toHaveLength(
    tags.length,
  );
  expect(app.faults).toEqual([]);
});

it('a broken tag is exchanged, but not for one that hangs elsewhere', async () => {
  // Kept as an object, since the exchange changes its identifier and a search for MAIN_GATE would
  // then miss it.
  const gate = checkpoint(MAIN_GATE)!;
  gate.markedForReplacement = { userId: 101, created: '2025-03-12T11:00:00.000Z', remarks: 'Abgerissen' };
  await tap(page, 'Kontrollpunkt ersetzen');
  await tap(page, 'Zentrallager');
  // No checkpoint has been chosen yet, so the scan may only bring a toast.
  await scan('04F00001');
  await expect.poll(told).toContain('zuerst');
  await tap(page, 'Haupttor');
  await scan(FIRE_PANEL);
  await closeAlert('schon benutzt');
  // The refusal must leave the choice of the gate in place, so that a free tag can follow
  // directly.
  await scan('04F00001');
  await page.waitForSelector('swap-checkpoint-dialog', { state: 'detached' });
  expect(gate).toMatchObject({ identifier: '04F00001', markedForReplacement: undefined });
  expect(await page.locator('admin-swap-checkpoint-view .energized').count()).toBe(0);
});

it('a card goes to one user only, also after a restart', async () => {
  const { users } = app.server.company;
  await tap(page, 'Ausweis registrieren');
  await tap(page, 'Yıldız');
  await scan(JONAS);
  await closeAlert(JONAS, 'Brandt, Jonas');
  await scan(STRANGER);
  await closeAlert(STRANGER);

  await page.reload();
  await page.waitForSelector('admin-user-view:not(.ion-page-invisible)');
  // The reload has led back to the page of the same user, so the card is assigned without a new
  // choice.
  await scan('04F00002');
  await page.waitForSelector('admin-users-view:not(.ion-page-invisible)');
  expect(users.find(({ username }) => username === 'yildiz')?.authCardTagId).toBe('04F00002');
  await tap(page, 'Yıldız');
  // This card is already the user's own, and scanning it brings an alert all the same.
  await scan('04F00002');
  await closeAlert('04F00002');
  await tap(page, 'löschen');
  await expect.poll(() => users.find(({ username }) => username === 'yildiz')?.authCardTagId).toBe('');
});

it('a beacon from the box gets a site, a name and a threshold, and then counts like the others', async () => {
  await page.evaluate((beacon) => window.phone.bluetooth.layDown(beacon), SPARE);
  await tap(page, 'Beacon registrieren');
  await tap(page, 'Zentrallager');
  await tap(page, 'Nicht festgelegt');
  await page.locator('assign-beacon-dialog textarea').first().fill('Hochregal, Gang 9');
  await page.locator('assign-beacon-dialog ion-button').click();
  await page.locator('threshold-dialog ion-button').first().click();
  await page.waitForSelector('threshold-dialog', { state: 'detached' });
  // The threshold may be any number here; what counts is that one has been saved.
  await expect
    .poll(() => checkpoint(SPARE.address))
    .toMatchObject({
      name: 'Hochregal, Gang 9',
      signalThreshold: expect.any(Number) as number,
    });
  const scans = () => app.server.company.scans.length;
  // The beacon is in range already, but nothing may be counted while it is being registered; going
  // back lets its first scan through.
  expect(scans()).toBe(0);
  await goBack(page);
  await expect.poll(scans).toBe(1);
});
