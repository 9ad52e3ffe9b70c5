/*
 * Plays one long shift on a single phone and then compares the server's records with what the
 * guard did. `prepare` shapes the data before the phone logs in, `hold` imitates cards and tags,
 * and `clock` moves the time ahead. Moments are noted from `server.now()` while the guard works
 * and compared at the end, because part of the work is sent much later. The steps build on each
 * other: the tour, the reload, the logout and the relief's login need the state left by the step
 * before.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { Company } from 'server/company/Company';
import { goBack, grantEverything, popupText, screenRests, tap, tapInPopup } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';

const NOWAK = 103;
const [HIS_CARD, HER_CARD] = ['04A2B3C4', '04A2B3C5'];
const KEY = { id: 804, tag: '04E80104' };
const [GATE, FIRE_PANEL] = ['04D10A01', '04D10A02'];
const HIGH_RACK = { address: 'C4:7C:8D:1A:20:01', name: 'SN2001' };
const [TEXT, PHOTO] = [7017, 7019];
const LONGEST_WAIT = { timeout: 60_000 };
const MINUTE = 60_000;

/**
 * Ionic keeps a page in the document while it is hidden, so finding the element alone would not
 * show that it is on screen.
 */
const screen = (page: Page, name: string) => page.waitForSelector(`${name}:not(.ion-page-invisible)`);

// Not steady yet: on a quick machine the warning of the time alarm is not there when it is looked for.
it.runIf(process.env.NIGHT)(
  'a night of a guard, half of it without a connection, and her relief on the same phone',
  async () => {
    const app = await startApp({ clock: '2026-03-02T21:50' });
    const { page, server, clock } = app;
    const { company } = server;
    prepare(company);
    // The distance in milliseconds, in either direction. A missing time gives NaN, which fails
    // `toBeLessThan`, so it cannot pass unnoticed.
    const since = (time: string | undefined, moment: number) => Math.abs(Date.parse(time!) - moment);
    const network = (type: 'none' | 'wifi') => page.evaluate((to) => window.phone.network.set(to), type);
    const hold = async (tag: string) => {
      await page.waitForTimeout(2600); // the app takes the same tag every 2.5 seconds
      await page.evaluate((id) => window.phone.nfc.scan(id), tag);
    };

    try {
      await grantEverything(page);
      await hold(HER_CARD);
      await screen(page, 'start-view');
      await tap(page, 'Objekte');
      await tap(page, 'Zentrallager');
      await page.evaluate((beacon) => window.phone.bluetooth.layDown(beacon), HIGH_RACK);
      await tap(page, 'Beacons');
      await tap(page, 'Stempeluhr');
      await tap(page, /tarten/);
      const began = server.now();
      await page.locator('modal-header button').last().click();

      // From here the key, the tour, the form and the incident are kept on the phone until the
      // connection returns.
      await network('none');
      await hold(KEY.tag);
      await page.locator('assign-key-modal ion-button', { hasText: 'Entnehmen' }).click();
      await page.waitForSelector('assign-key-modal', { state: 'detached' });
      const tookKey = server.now();

      await tap(page, 'Rundgänge');
      await page.locator('tours-view task .title').first().click();
      await tap(page, 'Rundgang starten');
      await hold(GATE);
      // The counter stands at 2 after the gate and at 3 after the fire panel and its form, which
      // fits the three visited points expected on the server at the end.
      await page.waitForSelector('tour-view :text("2 von 5")');
      await hold(FIRE_PANEL);
      await fillForm(page);
      await page.waitForSelector('tour-view :text("3 von 5")');
      await screenRests(page);
      await reportIncident(page);
      const reported = server.now();
      // Makes the offline work ten minutes old before it is sent. If the server recorded the time
      // of arrival, the checks against `reported` and `tookKey` would miss their limit of one
      // minute.
      await clock.pass('10 min');
      expect([company.jobCases, company.incidents, company.tourCases]).toEqual([[], [], []]);
      await network('wifi');
      await expect.poll(() => company.incidents, LONGEST_WAIT).toHaveLength(1);

      server.raiseEvent('MEMO::NEW');
      await tap(page, 'Mitteilungen');
      await page.locator('memos-dialog .row').first().click();
      // Whichever stands first by now.
      await expect.poll(() => company.memos.some(({ opened }) => NOWAK in opened), LONGEST_WAIT).toBe(true);
      await page.locator('modal-header button').last().click();

      // Together 29.5 minutes without a sign from the guard, enough to bring up the warning.
      // Resetting it in time means that no alarm reaches the server.
      await clock.pass('29 min');
      await clock.pass('30 s');
      expect(await popupText(page)).toContain('Alarm');
      await tapInPopup(page, /zurücksetzen/i);
      expect(company.alarms).toEqual([]);

      await page.waitForTimeout(1000); // the session is on the phone
      // The reload has to bring her back into the running tour with its count unchanged.
      await page.reload();
      await page.waitForSelector('tour-view :text("3 von 5")');
      await goBack(page);
      // Leaving the tour asks what to do with it. Pausing is what the server has to show as
      // `paused` later.
      await tapInPopup(page, 'Pausieren');
      await screen(page, 'tours-view');
      for (const above of ['zone-view', 'zones-view', 'start-view']) {
        await goBack(page);
        await screen(page, above);
      }
      await page.locator('start-view .row').last().click();
      await tapInPopup(page, 'Ja');
      await screen(page, 'login-view');

      await hold(HIS_CARD);
      await screen(page, 'start-view');
      // The count is taken at once, without waiting, so no popup may be open when his start screen
      // appears.
      expect(await page.locator('[role=alertdialog]').count()).toBe(0); // her tour is none of his business
      expect(await page.innerText('body')).not.toContain('Nowak');
      expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('Nowak');

      // Read after the relief has logged in, so the guard's entries must carry her id although she
      // has left the phone.
      const { workTimes, keyCases, jobCases, incidents, tourCases } = company;
      expect(workTimes).toMatchObject([{ userId: NOWAK }]);
      expect(since(workTimes[0].start, began)).toBeLessThan(MINUTE);
      const taken = keyCases.filter(({ keyId }) => keyId === KEY.id);
      expect(taken).toMatchObject([{ userId: NOWAK }]);
      expect(since(taken[0].taken, tookKey)).toBeLessThan(MINUTE);
      expect(jobCases).toMatchObject([{ userId: NOWAK, status: 'done', jobId: 405 }]);
      const field = (id: number) => jobCases[0].formCase!.fields.find(({ fieldId }) => fieldId === id)!;
      expect(field(TEXT).value).toBe('Die Tür klemmt');
      // A length above 1000 shows that a picture was sent and not just an empty entry.
      expect(field(PHOTO).photo?.content.length).toBeGreaterThan(1000);
      expect(incidents).toMatchObject([{ userId: NOWAK, notes: 'Jemand steht hinter Rampe 3', tourId: 301 }]);
      expect(since(incidents[0].created, reported)).toBeLessThan(MINUTE);
      expect(tourCases).toMatchObject([{ userId: NOWAK, status: 'paused' }]);
      expect(tourCases[0].points.filter(({ visited }) => visited)).toHaveLength(3);
      expect(company.alarms).toEqual([]);
      expect(app.faults).toEqual([]);
    } finally {
      await app.close();
    }
  },
  600_000,
);

function prepare(company: Company): void {
  // The lists are emptied in place, so whoever already holds one of them sees it empty too.
  for (const list of [company.tourCases, company.jobCases, company.incidents, company.workTimes]) list.length = 0;
  // With no required fields, `fillForm` can submit the form after filling in just the text and the
  // photo.
  for (const field of company.forms[0].formFields) field.required = false;
  // Replaces the actions of checkpoint 1104, leaving `azStart` as the single one switched on.
  const actions = { azStart: true, azEnd: false, ozStart: false, ozEnd: false, logout: false };
  Object.assign(
    company.checkpoints.find(({ id }) => id === 1104)!,
    { actions },
  );
  company.settingsOf(NOWAK).alarmprofile!.checkConnection = false; // the cellars of this site are known
  // Takes every job off its checkpoint first and then ties job 405 to 1102. In the reverse order
  // the loop would undo that, and the expected single job case would not be for 405.
  for (const job of company.jobs) job.checkpointId = undefined;
  company.jobs.find(({ id }) => id === 405)!.checkpointId = 1102;
}

async function fillForm(page: Page): Promise<void> {
  await page.waitForSelector('form-view:not(.ion-page-invisible) form');
  await page.locator('form-view textarea').fill('Die Tür klemmt');
  // Set before the camera is opened, so that it answers by itself and the test does not wait for a
  // person.
  await page.evaluate(() => (window.phone.camera.automaticAnswer = 'take'));
  await page.locator('form-entry', { hasText: 'Foto' }).locator('button').first().click();
  await page.locator('camera-choice button').first().click();
  // The picture must be in the form before it is sent, or the entry could go out without it.
  await page.locator('form-entry img').waitFor();
  await tap(page, 'Formular absenden');
  await tapInPopup(page, 'Ja');
}

async function reportIncident(page: Page): Promise<void> {
  await tap(page, 'Ereignis erfassen');
  await page.locator('incident-view single-choice button').click();
  await page.locator('select-dialog .row', { hasText: 'Unbefugte Person' }).click();
  // Waits for the closing selection dialog to come to rest before the text field behind it is
  // used.
  await screenRests(page);
  await page.locator('incident-view textarea').fill('Jemand steht hinter Rampe 3');
  await page.locator('incident-view ion-button', { hasText: 'Speichern' }).click();
  await screen(page, 'tour-view');
}
