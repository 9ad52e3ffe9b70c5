/*
 * Writes incidents through the app's screen and checks that the chosen type, text and photos
 * outlast a lost connection, kills of the app, an expired session and a logout by tag. The tests
 * use the phone fixture and change its company data directly to set up the case they need. The
 * first two follow an incident until it is in the company's list; the third looks at the draft
 * that is back on the screen after a new login.
 */
import type { Page } from 'playwright-core';
import { expect, it, vi } from 'vitest';
import { noActions } from 'server/company/checkpoints';
import {
  goBack,
  grantEverything,
  holdTag,
  logIn,
  photographOverKill,
  screenRests,
  tap,
  tapInPopup,
} from 'tests/app/guard';
import { useKillablePhone } from 'tests/app/killablePhone';

const CHEMICALS = '04D10A03';
const HIGH_RACK = { address: 'C4:7C:8D:1A:20:01', name: 'SN2001' };
const LONGEST_WAIT = { timeout: 60_000 };

const phone = useKillablePhone();

/**
 * Leaves out an incident page that is in the document but not displayed.
 */
const screen = 'incident-view:not(.ion-page-invisible)';
/**
 * Counts the photos beyond the first: two photos show '+ 1' and three show '+ 2'.
 */
const photoCount = (page: Page, more: number) => page.waitForSelector(`${screen} .count:has-text("+ ${more}")`);

/**
 * Searches the recorded messages together, so the text need not be in the latest toast.
 */
async function heard(page: Page, text: string): Promise<void> {
  const toasts = () => page.evaluate(() => window.phone.toasts.map(({ message }) => message).join());
  await expect.poll(toasts, LONGEST_WAIT).toContain(text);
}

async function chooseType(page: Page, name: string): Promise<void> {
  await page.locator(`${screen} single-choice button`).click();
  await page.locator('select-dialog .row', { hasText: name }).click();
  await screenRests(page);
}

async function takePhoto(page: Page): Promise<void> {
  await page.locator(`${screen} [camera-dialog]`).click();
  await page.locator('camera-choice button').first().click();
}

it('an incident written on tour without a connection arrives once and complete, although the camera ended the app', async () => {
  const { company, requests } = phone.server;
  company.incidents.length = 0;
  company.jobs.find(({ id }) => id === 405)!.checkpointId = 1104; // a form waits at the beacon
  const page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await logIn(page, 'nowak');
  await tapInPopup(page, 'Fortsetzen'); // she was interrupted on a tour
  await page.waitForSelector('tour-view :text("2 von 5")');
  // The push is made once the server knows a token for user 103, the one who is logged in here.
  await expect.poll(() => company.messageTokens[103], LONGEST_WAIT).toBeDefined();
  await page.evaluate(
    (news) => window.phone.push.receive(news),
    phone.server.push('SHIFT_WAS_ASSIGNED', 'nowak')!.message,
  );
  await page.locator('shift-notice shift-case button').first().click();
  await heard(page, 'Gerade läuft ein Rundgang'); // the walk is not lost to it
  await page.locator('shift-notice').getByLabel('Schließen').click();
  await page.evaluate(() => window.phone.network.set('none'));
  // Takes the tour from two to three checkpoints without a connection, so the count comes from the
  // phone itself.
  await page.evaluate((id) => window.phone.nfc.scan(id), CHEMICALS);
  await page.waitForSelector('tour-view :text("3 von 5")');
  await screenRests(page);

  await tap(page, 'Ereignis erfassen');
  await chooseType(page, 'Unbefugte Person');
  await page.locator(`${screen} time-picker button`).click();
  // Sets both parts of the time to 00; the incident must later carry today's midnight and not the
  // time of writing.
  for (const part of ['first', 'last'] as const) await page.locator('time-popup input')[part]().fill('00');
  await tap(page, 'Übernehmen');
  await page.evaluate(() => (window.phone.camera.automaticAnswer = 'take'));
  await takePhoto(page);
  await page.waitForSelector(`${screen} .thumbnail img`);
  await page.waitForTimeout(2000); // the camera opens only so often
  await takePhoto(page);
  await photoCount(page, 1);

  // The beacon is met while the incident is open. The tour goes on to four of five behind it, and
  // the incident has to name this checkpoint instead of the tag scanned before.
  await page.evaluate((beacon) => window.phone.bluetooth.layDown(beacon), HIGH_RACK);
  await heard(page, 'Hochregal');

  // The first two photos were answered automatically; this one is left to photographOverKill.
  await page.evaluate(() => (window.phone.camera.automaticAnswer = undefined));
  await page.locator(`${screen} textarea`).fill('Jemand steht hinter Rampe 3');
  await takePhoto(page); // at once: the text was typed a moment ago
  await photographOverKill(page);
  await photoCount(page, 2);
  await screenRests(page);

  await goBack(page);
  await tapInPopup(page, 'Nein'); // it is not thrown away without a question
  // The second click must not save another incident: the comparison at the end accepts a list of
  // exactly one.
  await page.locator(`${screen} ion-button`, { hasText: 'Speichern' }).dblclick();
  await page.waitForSelector('tour-view :text("4 von 5")');
  expect(company.incidents).toEqual([]);

  // Counts the runs of eight word characters in the stored entry. It gives 3 while three copies
  // are queued, and undefined when the entry is missing or nothing in it matches.
  const copies = () => page.evaluate(() => localStorage.getItem('qlm_queued_files')?.match(/\w{8}/g)?.length);
  await expect.poll(copies, LONGEST_WAIT).toBe(3);
  // Comes after the three copies exist and before the connection returns, so the upload depends on
  // the app's own copies.
  await page.evaluate(() => window.phone.storage.clean()); // with the photos that the camera has left there
  await page.evaluate(() => window.phone.network.set('wifi'));
  await vi.waitFor(() => expect(company.incidents[0]?.files).toHaveLength(3), LONGEST_WAIT);
  await expect.poll(copies, LONGEST_WAIT).toBeUndefined();
  // Midnight in local time, written in UTC: one hour east of Greenwich this is 23:00 of the day
  // before. It fits as long as the test and the page share a time zone and the day has not
  // changed.
  const midnight = new Date(new Date().setHours(0, 0, 0, 0)).toISOString();
  expect(company.incidents).toMatchObject([
    {
      occurrenceTypeId: 602,
      notes: 'Jemand steht hinter Rampe 3',
      created: midnight,
      zoneId: 11,
      tourId: 301,
      scannableId: 1104, // the last one that she passed
      tourpointId: undefined,
      userId: 103,
    },
  ]);
  // One request for each photo, so none was uploaded twice.
  expect(requests.filter(({ route }) => /^incident\//.test(route))).toHaveLength(3);
});

it('the form of an incident that the site does not have is waited for, and stays over a kill of the app', async () => {
  const { company } = phone.server;
  company.incidents.length = 0;
  // With no required fields, the form can be sent with just its text.
  for (const field of company.forms[0].formFields) field.required = false;
  let page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await logIn(page, 'guard');
  for (const step of ['Objekte', 'Verwaltung', 'Ereignis erfassen']) await tap(page, step);
  await page.evaluate(() => window.phone.network.set('none'));
  // This type needs a form that the phone does not have, and without a connection it cannot be
  // fetched.
  await chooseType(page, 'Sachbeschädigung');
  await page.waitForSelector(`${screen} >> text=/wird geladen/`);
  expect(await page.locator(`${screen} ion-button`).count()).toBe(0); // no way past the form
  await page.evaluate(() => window.phone.network.set('wifi'));
  await tap(page, 'Weiter zum Formular');
  await page.locator('form-view textarea').fill('Die Scheibe hat einen Sprung');
  await page.waitForTimeout(2000); // the text is on the phone
  await phone.browser.kill();

  page = await phone.browser.open(phone.address);
  // Nothing is tapped after the restart: the app has to return to the form with its text by
  // itself.
  await expect.poll(() => page.inputValue('form-view textarea'), LONGEST_WAIT).toBe('Die Scheibe hat einen Sprung');
  await screenRests(page);
  await tap(page, 'Formular absenden');
  await tapInPopup(page, 'Ja');
  await page.waitForSelector('zone-view:not(.ion-page-invisible)');
  // The form arrives as a part of its incident, not as a job case of its own.
  await vi.waitFor(
    () => expect(company.incidents).toMatchObject([{ zoneId: 21, formCase: { formId: 701 } }]),
    LONGEST_WAIT,
  );
  const text = company.incidents[0].formCase!.fields.find(({ fieldId }) => fieldId === 7017);
  expect(text!.value).toBe('Die Scheibe hat einen Sprung');
  // A sent incident must not come back as a draft, so the type has to be unchosen again.
  await tap(page, 'Ereignis erfassen');
  expect(await page.locator(`${screen} single-choice`).innerText()).toContain('Bitte auswählen'); // a new one
});

it('what was written when the session expired, or when a tag ended it, is there after the next login', async () => {
  const { server } = phone;
  const entrance = '04D10C01'; // of another site: the server is asked
  const page = await phone.browser.open(phone.address);
  // Walked again after each login, because the draft is looked for at the same site.
  const openIncident = async () => {
    for (const step of ['Objekte', 'Zentrallager', 'Ereignis erfassen']) await tap(page, step);
  };
  await grantEverything(page);
  await logIn(page, 'guard');
  await openIncident();
  await chooseType(page, 'Offene Tür');
  await page.locator(`${screen} textarea`).fill('Tor 2 steht offen');
  // The app learns of this with its next request, which the scan of the unknown tag brings about.
  server.expireTokens();
  await page.evaluate((id) => window.phone.nfc.scan(id), entrance);
  await page.waitForSelector('login-view:not(.ion-page-invisible)');
  await tapInPopup(page, 'OK');
  await logIn(page, 'guard');
  await openIncident();
  expect(await page.inputValue(`${screen} textarea`)).toBe('Tor 2 steht offen');
  expect(await page.locator(`${screen} single-choice`).innerText()).toContain('Offene Tür');

  const checkpoint = server.company.checkpoints.find(({ identifier }) => identifier === entrance)!;
  // Changes the server's own checkpoint, so the tag that was merely looked up before now starts a
  // site time and logs the guard out.
  Object.assign(checkpoint, { actions: { ...noActions, ozStart: true, logout: true } });
  await page.locator(`${screen} textarea`).fill('Tor 2 klemmt');
  await holdTag(page, entrance);
  await page.waitForSelector('login-view:not(.ion-page-invisible)', LONGEST_WAIT);
  // The site time belongs to the zone of the tag, not to the site where the incident was being
  // written.
  expect(server.company.siteTimes.at(-1)).toMatchObject({ zoneId: 21 });
  await logIn(page, 'guard');
  await openIncident();
  // The later text must have replaced the draft kept from the first login.
  expect(await page.inputValue(`${screen} textarea`)).toBe('Tor 2 klemmt');
});
