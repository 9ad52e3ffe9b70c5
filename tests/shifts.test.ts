/*
 * Tells two stories about shifts on phones whose browser can be killed and opened again. In the
 * first, two guards work on one server: he offers a shift, she accepts, the office approves, and
 * each phone has to refresh to see what the others did. In the second, a guard starts his shift
 * offline and the server learns of it when the network returns. Both tests read and change the
 * server's company directly, next to what they do on the screens.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { KillableBrowser } from 'phone/testing/KillableBrowser';
import { approveSwap } from 'server/office/approveSwap';
import { applyDeveloperSettings } from 'tests/app/developerSettings';
import { goBack, grantEverything, logIn, screenRests, tap, tapInPopup } from 'tests/app/guard';
import { useKillablePhone } from 'tests/app/killablePhone';

const phone = useKillablePhone();
/** The colleague's phone. */
let other: KillableBrowser;
// Each test gets a fresh second browser. void keeps the hook from returning the value of the
// assignment.
beforeEach(() => void (other = new KillableBrowser((context) => applyDeveloperSettings(context))));
afterEach(() => other.throwAway());

async function openShifts(page: Page): Promise<void> {
  await page.locator('start-view .row', { hasText: 'Schichten' }).click();
  await screenRests(page);
}

/**
 * Ends on the list of shifts. Permissions are granted before the login, because a missing one
 * would bring the set-up dialog up over the start view.
 */
async function begin(browser: KillableBrowser, user: string): Promise<Page> {
  const page = await browser.open(phone.address);
  await grantEverything(page);
  await logIn(page, user);
  await openShifts(page);
  return page;
}

/**
 * Gives a locator, which is looked up on use, so it can also wait for a card to disappear.
 */
const card = (page: Page, element: string, text: string) => page.locator(element, { hasText: text });

it('a guard gives a shift to a colleague: both see how far it is, and she finds it in a cellar after a restart', async () => {
  const { company } = phone.server;
  // The server's own object and no copy, so the later checks of userIds see what the approval
  // changes.
  const closing = company.shiftCases.find(({ id }) => id === 2008)!;
  const name = 'Schließdienst Verwaltung';
  company.tourCases.length = 0; // nobody is asked about a tour that he has left

  const brandt = await begin(phone.browser, 'guard');
  await tap(brandt, name);
  await tap(brandt, 'Schicht tauschen');
  await brandt.getByText('Ich habe schon Ersatz').click();
  await brandt.click('single-choice button');
  await tap(brandt, 'Nowak, Aleksandra');
  await brandt.fill('textarea[name=reason]', 'Taufe');
  const send = brandt.locator('shift-case-swap-request-dialog ion-footer ion-button');
  // The disabled state is read from the class of the ion-button. It has to hold here, while the
  // agreement is not yet ticked.
  expect(await send.getAttribute('class')).toContain('button-disabled');
  await brandt.click('input[name=agreement]');
  await send.click();
  await brandt.waitForSelector('swap-request-facts >> text=Vorgeschlagen');

  // Declared with let, as the kill ends this page and opening the browser again gives a new one.
  let nowak = await begin(other, 'nowak');
  await tap(nowak, 'Tauschanfragen');
  await card(nowak, 'shift-case-swap-offer', 'Brandt, Jonas').getByRole('button').first().click();
  await screenRests(nowak);
  await tap(nowak, 'Schicht übernehmen');
  await tapInPopup(nowak, 'Bestätigen');
  await nowak.waitForSelector('swap-request-facts >> text=Wartet auf Genehmigung');
  // Her consent alone moves nothing: the shift stays with 101 until approveSwap hands it to 103.
  expect(closing.userIds).toEqual([101]);
  approveSwap(company);
  expect(closing.userIds).toEqual([103]);

  await goBack(brandt);
  // His list still holds the shift until he refreshes; then the card has to go, and the request
  // shows as approved.
  await tap(brandt, 'Aktualisieren');
  await card(brandt, 'shift-case', name).waitFor({ state: 'detached' });
  await tap(brandt, 'Tauschanfragen');
  await card(brandt, 'shift-case-swap-offer', 'Tauschanfrage angenommen').getByText('Genehmigt').waitFor();

  await goBack(nowak);
  await tap(nowak, 'Aktualisieren');
  await nowak.getByRole('tab', { name: 'Schichten' }).click();
  await card(nowak, 'shift-case', name).waitFor();
  // Cut before the kill, so that the restarted app has to show the shift from what the phone has
  // stored.
  await nowak.evaluate(() => window.phone.network.set('none'));
  await nowak.waitForTimeout(1000); // the session is on the phone
  await other.kill();
  nowak = await other.open(phone.address);
  await tap(nowak, name);
  await nowak.waitForSelector('shift-case-details >> text=Nowak, Aleksandra');
});

it('a guard starts his shift from its screen, without a connection, and finds its jobs there', async () => {
  const { company } = phone.server;
  const at = (minutes: number) => new Date(Date.now() + minutes * 60_000).toISOString();
  // Begins in ten minutes, so that it can be started now, and ends 480 minutes from now.
  Object.assign(
    company.shiftCases.find(({ id }) => id === 2003)!,
    { start: at(10), end: at(480) },
  );
  // Emptied, so that the checks at the end see only the work time that this test creates.
  company.workTimes.length = 0;

  const page = await begin(phone.browser, 'guard');
  await tap(page, 'Tagdienst Zentrallager');
  // The network goes only after the shift is open, so everything up to its screen was loaded
  // online.
  await page.evaluate(() => window.phone.network.set('none'));
  await tap(page, 'Schicht starten');
  await tapInPopup(page, 'Bestätigen');
  await page.waitForSelector('work-time-track-view >> text=Schicht gestartet');
  await screenRests(page);
  await goBack(page);
  await openShifts(page);
  await card(page, 'shift-case', 'Schicht gestartet').getByRole('button').first().click();
  await screenRests(page);
  await tap(page, 'Aufgaben');
  await page.waitForSelector('shift-tasks >> text=Feuerlöscher prüfen');
  // Still empty: so far the start of the shift exists on the phone alone.
  expect(company.workTimes).toEqual([]);
  await page.evaluate(() => window.phone.network.set('wifi'));
  // Polled, as sending takes a moment after the network is back. toMatchObject also compares the
  // length of an array, so a start that was sent twice would fail.
  await expect.poll(() => company.workTimes).toMatchObject([{ userId: 101 }]);
});
