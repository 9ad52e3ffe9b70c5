/*
 * Scans tags in the offline mode, without a login, and checks what reaches the server once
 * somebody logs in with a connection. workOffline cuts the network and enters that mode; the app's
 * "0 / 3" shows how many of the scans are dealt with, and the tests wait for it before they go on.
 * Tests that count scans start from the number already there. The last test scans nothing and
 * looks at the server's requests instead.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { goBack, grantEverything, logOut, tap, tapInPopup, typeCredentials } from 'tests/app/guard';
import { useKillablePhone } from 'tests/app/killablePhone';

const LONGEST_WAIT = { timeout: 60_000 };
const [GATE, FIRE_PANEL, CHEMICALS, OTHER_GATE, UNKNOWN] = ['04D10A01', '04D10A02', '04D10A03', '04D10B01', '04FFFFFF'];

const phone = useKillablePhone();

async function workOffline(page: Page): Promise<void> {
  await page.evaluate(() => window.phone.network.set('none'));
  await typeCredentials(page, 'guard');
  await tapInPopup(page, 'Offline weiterarbeiten');
  await page.waitForSelector('offline-mode-view');
}

it('rounds that were proved without a login arrive complete, once and at their time, though the phone died twice', async () => {
  const { company } = phone.server;
  const before = company.scans.length;
  const readAt: number[] = [];
  const scan = async (page: Page, tagId: string) => {
    await page.waitForTimeout(1100); // the reader takes one tag a second
    // Noted just before the scan. The index later has to match that of the arrived scan, so the
    // unknown tag, which never arrives, must stay the last one.
    readAt.push(Date.now());
    await page.evaluate((id) => window.phone.nfc.scan(id), tagId);
  };

  let page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await workOffline(page);
  for (const tagId of [GATE, FIRE_PANEL, CHEMICALS]) await scan(page, tagId);
  await page.waitForTimeout(300);
  await phone.browser.kill(); // the last one is not even shown yet

  page = await phone.browser.open(phone.address);
  await workOffline(page);
  // All three scans survived the kill, also the one that was not shown yet, and none has been
  // sent.
  await page.waitForSelector('text="0 / 3"');
  await scan(page, OTHER_GATE);
  await scan(page, UNKNOWN);
  await page.waitForSelector('text="0 / 5"');
  await phone.browser.kill();

  page = await phone.browser.open(phone.address);
  await page.evaluate(() => window.phone.network.set('wifi'));
  await typeCredentials(page, 'guard');
  // The unknown tag counts as dealt with once it is discarded, so the view reaches 5 of 5 although
  // only four scans are kept by the server.
  await page.waitForSelector('text="5 / 5"', LONGEST_WAIT);
  await page.waitForSelector('text=/Der Scan wurde verworfen/');
  await tap(page, 'Zur Startseite');
  await page.waitForSelector('start-view');

  const scans = company.scans.slice(before).sort((a, b) => a.time.localeCompare(b.time));
  expect(scans.map(({ checkpointId }) => checkpointId)).toEqual([1101, 1102, 1103, 1201]);
  const late = scans.map(({ time }, index) => Date.parse(time) - readAt[index]);
  expect(Math.max(...late.map(Math.abs))).toBeLessThan(1000);
});

it('a scan that no gateway lets through locks nobody out, and arrives after a later login', async () => {
  const { server } = phone;
  const before = server.company.scans.length;
  // Only this route fails, so the login itself goes through while the scan has to wait.
  server.fail({ kind: 'status', status: 504, route: 'checkpointcases' });
  const page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await workOffline(page);
  await page.evaluate((id) => window.phone.nfc.scan(id), GATE);
  await page.waitForSelector('text="0 / 1"');
  await page.evaluate(() => window.phone.network.set('wifi'));
  await tap(page, 'Zur Startseite');
  await page.waitForSelector('start-view');

  server.recover();
  await logOut(page);
  await typeCredentials(page, 'guard');
  await page.waitForSelector('text="1 / 1"');
  expect(server.company.scans).toHaveLength(before + 1);
});

it('whoever turns back while the login hangs stays logged out, on the server too', async () => {
  const { server } = phone;
  const routes = () => server.requests.map(({ route, user }) => `${user} ${route}`);
  const page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await workOffline(page);
  server.fail({ kind: 'silence', route: 'worktimetrack' });
  await page.evaluate(() => window.phone.network.set('wifi'));
  // The server must have seen this request before the guard turns back; earlier there would be no
  // hanging login to leave.
  await expect.poll(routes, LONGEST_WAIT).toContain('guard worktimetrack');
  await goBack(page);
  await page.waitForSelector('login-view');
  await expect.poll(routes, LONGEST_WAIT).toContain('guard auth/logout');
});
