/*
 * Plays a guard who asks for absences, changes and withdraws them, hands in photos and follows
 * notices that come by push message. Each test starts an app and a server of its own, works on the
 * screen, and checks the outcome both there and in server.company, which shows the server's
 * current data. Within a test the steps build on each other, so their order matters. Lost
 * connections and answers are staged with server.fail.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import {
  goBack,
  grantEverything,
  logIn,
  logOut,
  photographOverKill,
  screenRests,
  tap,
  tapInPopup,
} from 'tests/app/guard';
import { type RunningApp, startApp } from 'tests/app/startApp';

let app: RunningApp;

/** The guard is abroad. There the clocks go ahead on Sunday, 8 March 2026; those of the company do not. */
beforeEach(async () => {
  // This is 11:00 on Friday in New York, five hours behind UTC; from Sunday on it is four hours.
  // The absences below run until Monday so that the change falls inside them.
  app = await startApp({ clock: '2026-03-06T16:00:00Z', context: { timezoneId: 'America/New_York' } });
  await grantEverything(app.page);
  await logIn(app.page);
});

afterEach(() => app.close());

/**
 * Places count from 0, so place 1 is the end of the absence. The day is matched from start to end
 * of its text, since a bare 9 would also hit 19 and 29.
 */
const pick = async (page: Page, place: number, day: RegExp) => {
  await page.locator('date-picker button').nth(place).click();
  await page.locator('date-dialog .day', { hasText: day }).click();
};

it('an absence over the change of the clocks is asked for abroad, read without a connection, and withdrawn', async () => {
  const { page, server } = app;
  const { absences } = server.company;
  // The new absence will stand at this index, whatever the company has already.
  const before = absences.length;
  await tap(page, 'Abwesenheiten');
  await tap(page, 'Neue Abwesenheit');
  await page.click('single-choice button');
  await page.locator('select-dialog').getByText('Urlaub', { exact: true }).click();
  await pick(page, 1, /^\s*9\s*$/);
  await page.fill('textarea', 'Familienfeier');
  // From Friday, 6 March, to Monday, 9 March, there are four calendar days; two are left without
  // the weekend.
  await page.waitForSelector('absence-editor fact-list >> text=2 Tage');
  await tap(page, 'Antrag senden');

  const mine = page.locator('absence', { hasText: '06.03.2026 – 09.03.2026' });
  await mine.waitFor();
  // Whole days are saved without an offset, so they name the same dates in every time zone.
  const saved = { start: '2026-03-06T00:00:00', end: '2026-03-09T00:00:00', notes: 'Familienfeier' };
  expect(absences.slice(before)).toMatchObject([saved]);

  await mine.locator('button').click();
  await screenRests(page);
  await tap(page, 'Bearbeiten');
  await page.click('input[role=switch]');
  await page.waitForSelector('time-picker >> text=19:00');
  await page.waitForSelector('absence-editor fact-list');
  await tap(page, 'Antrag senden');
  await page.waitForSelector('absence-details >> text=09.03.2026, 19:00');
  // Times of day are saved in UTC instead: 11:00 on 6 March is 16:00 there, five hours on, but
  // 19:00 on 9 March is 23:00, only four hours on. One offset for both would put the end an hour
  // out.
  expect(absences[before]).toMatchObject({ start: '2026-03-06T16:00:00.000Z', end: '2026-03-09T23:00:00.000Z' });

  await tap(page, 'Kommentare');
  await tap(page, 'Neuer Kommentar');
  await page.fill('comment-form textarea', 'Bin am Dienstag zurück.');
  await tap(page, 'Senden');
  await expect.poll(() => absences[before].comments.length).toBe(1);
  await page.waitForTimeout(1000); // the session is on the phone
  // After this the reloaded app has nothing but what the phone has kept, so the absence and its
  // comment must come from there.
  server.fail({ kind: 'disconnect' });
  await page.reload();
  await page.waitForSelector('absence-details >> text=09.03.2026, 19:00');
  await tap(page, 'Kommentare');
  await page.waitForSelector('comments >> text=Bin am Dienstag zurück.');
  await goBack(page);
  // The entry now shows times as well, so the text that `mine` looks for no longer fits it.
  await page.locator('absence', { hasText: '06.03.2026, 11:00 – 09.03.2026, 19:00' }).locator('button').click();
  await screenRests(page);

  server.recover();
  await tap(page, 'Antrag zurückziehen');
  await tapInPopup(page, 'Zurückziehen');
  await page.waitForSelector('absences-view absence');
  await mine.waitFor({ state: 'detached' });
  await expect.poll(() => absences.length).toBe(before);
});

it('a sick note arrives although Android ends the app behind the camera and the answer is lost', async () => {
  const { page, server } = app;
  const { absences, files } = server.company;
  const before = absences.length;
  for (const step of ['Abwesenheiten', 'Neue Abwesenheit']) await tap(page, step);
  await page.click('single-choice button');
  await page.locator('select-dialog').getByText('Krankheit', { exact: true }).click();
  await pick(page, 1, /^\s*9\s*$/);
  await page.fill('textarea', 'Grippe');
  await page.click('image-field button');
  await tap(page, 'Foto aufnehmen');
  await photographOverKill(page);
  await page.waitForSelector('absence-editor .thumbnail');
  await screenRests(page);
  // The app has been ended and started again since these were entered, so they show that the draft
  // was kept.
  expect(await page.innerText('absence-editor single-choice')).toContain('Krankheit');
  expect(await page.inputValue('absence-editor textarea')).toBe('Grippe');
  await goBack(page);
  await tapInPopup(page, 'Nein'); // it is not thrown away without a question

  // The server carries out this one request and has the absence, but the app does not learn of it
  // and must let the guard send again.
  server.fail({ kind: 'lostAnswer', route: 'myabsences', method: 'POST', times: 1 });
  await page.waitForSelector('absence-editor fact-list');
  await tap(page, 'Antrag senden');
  await expect.poll(() => absences.length).toBe(before + 1);
  await page.fill('absence-editor textarea', 'Grippe, mit Attest');
  await tap(page, 'Antrag senden');
  const mine = page.locator('absence', { hasText: '06.03.2026 – 09.03.2026' });
  await mine.waitFor();
  // With arrays, toMatchObject compares the length too: the second sending must have changed the
  // stored absence, not added another.
  expect(absences.slice(before)).toMatchObject([{ end: '2026-03-09T00:00:00', notes: 'Grippe, mit Attest' }]);
  const photos = () => files.filter(({ absenceId }) => absenceId === absences[before].id).length;
  await expect.poll(photos).toBe(1);

  await mine.locator('button').click();
  await screenRests(page);
  for (const step of ['Anhänge', 'Foto anhängen', 'Foto aufnehmen']) await tap(page, step);
  await photographOverKill(page);
  await tapInPopup(page, 'Weiter'); // the second kill in a few minutes
  await expect.poll(photos).toBe(2);
  await screenRests(page);
  await goBack(page);
  await tap(page, 'Neue Abwesenheit');
  expect(await page.inputValue('absence-editor textarea')).toBe('');
  // The photo belongs to the absence sent before and must not turn up in the next one.
  expect(await page.locator('absence-editor .thumbnail').count()).toBe(0);
});

it('a guard learns by push message what the office has decided, also before his login', async () => {
  const { page, server } = app;
  // The app registers for messages by itself after the login; a push has to wait for that.
  await expect.poll(() => server.company.messageTokens[101]).toBeDefined();
  const push = (subject: string) => {
    const { message } = server.push(subject)!;
    // The test carries the message from the server to the phone. It is passed as an argument
    // because a function that runs in the page cannot see the variables of the test.
    return page.evaluate((sent) => window.phone.push.receive(sent), message);
  };
  await push('HAS_APPROVED_ABSENCE');
  const notice = page.locator('absence-notice');
  await notice.getByText('Katrin Vogel hat Ihren Abwesenheitsantrag genehmigt').waitFor();
  await notice.locator('absence button').click();
  await page.waitForSelector('absence-details >> text=Genehmigt');
  await screenRests(page);
  await notice.getByLabel('Schließen').click();
  await goBack(page);
  await goBack(page);

  await logOut(page);
  await page.waitForSelector('login-view:not(.ion-page-invisible)');
  // Nobody is logged in now, so the message first shows as a notification of the phone; the notice
  // in the app must be there after the next login.
  await push('HAS_CREATED_ABSENCE_COMMENT');
  const title = () => page.evaluate(() => window.phone.notifications.at(-1)?.title);
  await expect.poll(title).toBe('Kommentar zur Abwesenheit');
  await logIn(page);
  await notice.locator('absence button').click();
  await page.waitForSelector('comments >> text=Wer übernimmt deine Schlüssel?');

  // Forgets the requests so far, as an earlier shiftcases/exchange would otherwise satisfy the
  // check below.
  server.requests.length = 0;
  await push('SHIFT_WAS_ASSIGNED');
  const shifts = page.locator('shift-notice');
  await shifts.getByText('Katrin Vogel hat Sie für').waitFor();
  await expect.poll(() => server.requests.map(({ route }) => route)).toContain('shiftcases/exchange');
  await screenRests(page); // the list is loaded
  await shifts.locator('shift-case button').first().click();
  await page.waitForSelector('shift-case-details-view');
  // Opening the shift must have taken its notice away.
  expect(await page.locator('absence-notice, shift-notice').count()).toBe(0);

  await screenRests(page);
  for (const _screen of ['shift', 'shifts']) await goBack(page);
  await tap(page, 'Abwesenheiten');
  await tap(page, 'Neue Abwesenheit');
  await page.fill('absence-editor textarea', 'Familienfeier');
  await push('HAS_CREATED_ABSENCE_COMMENT');
  await notice.locator('absence button').click();
  await tapInPopup(page, 'Nein'); // what he has entered is not thrown away without a question
  expect(await page.inputValue('absence-editor textarea')).toBe('Familienfeier');
  // The refusal has left the notice standing, so it can be tapped a second time.
  await notice.locator('absence button').click();
  await tapInPopup(page, 'Ja');
  await page.waitForSelector('comments >> text=Wer übernimmt deine Schlüssel?');
});
