/*
 * Plays three long stories of a guard on a phone whose browser can be killed and opened again: a
 * case worked on without a network, photos during which the app is ended, and a plan kept for the
 * cellar. Each goes through the screens as a user would and then checks what has reached the
 * server or what the phone has opened. The tests read the server's data directly, so they have to
 * poll until the app has sent its part.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { grantEverything, logIn, photographOverKill, screenRests, setNetwork, tap, tapInPopup } from 'tests/app/guard';
import { useKillablePhone } from 'tests/app/killablePhone';

/**
 * For whatever has to travel between app and server first, which can take far longer than a change
 * on the screen.
 */
const LONGEST_WAIT = { timeout: 60_000 };

const phone = useKillablePhone();

const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();
/**
 * Finds a card by a part of its text. The full stop in 'Bauzaun steht.' matters: once the comment
 * reads 'Bauzaun steht seit 22 Uhr.', the old text no longer finds it.
 */
const card = (page: Page, text: string) => page.locator('comments fold-card', { hasText: text });
const write = async (page: Page, text: string) => {
  await page.fill('comment-form textarea', text);
  await page.click('comment-form ion-button[type=submit]');
};

it('a case is worked on in a cellar, from the new job of the office to its end, and a kill takes nothing of it', async () => {
  const { company } = phone.server;
  // The object of the server itself, not a copy, so the checks at the end see what the app has
  // sent.
  const [fence] = company.cases;
  let page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await logIn(page, 'guard');

  phone.server.raiseEvent('CASE::JOB::ASSIGNED');
  await page.locator('app-header .bubble', { hasText: 'Neue Aufgabe' }).click();
  await tap(page, 'Zaun hinter Rampe 3');
  await openTab(page, 'Kommentare');
  // The comments must have arrived before the network goes, or the cellar would have none to show.
  await page.waitForSelector('comments >> text=Der Zaunbauer kommt am Freitag.');
  await setNetwork(page, 'none');

  for (const text of ['Bauzaun steht.', 'Doppelt']) {
    await tap(page, 'Neuer Kommentar');
    await write(page, text);
  }
  // The network has been off since before both comments were written. Changing one and deleting
  // the other therefore concerns comments that the server does not know yet.
  await card(page, 'Bauzaun steht.').locator('button').first().click();
  await tap(page, 'Bearbeiten');
  await write(page, 'Bauzaun steht seit 22 Uhr.');
  await card(page, 'Doppelt').locator('button').first().click();
  await tap(page, 'Löschen');
  await tapInPopup(page, 'Ja');
  await card(page, 'Doppelt').waitFor({ state: 'detached' });

  await openTab(page, 'Dateien');
  // From here on the simulated camera takes the picture by itself.
  await page.evaluate(() => (window.phone.camera.automaticAnswer = 'take'));
  await tap(page, 'Foto anhängen');
  await tap(page, 'Foto aufnehmen');
  await page.waitForSelector('files2 >> text=Wird hochgeladen');

  for (const job of ['Loch mit Bauzaun sichern', 'Zaunbauer einlassen']) {
    await openTab(page, 'Aufgaben');
    await tap(page, job);
    await tap(page, 'Aufgabe starten');
    await tap(page, 'Erledigt');
    await page.waitForSelector('case-job >> text=Fortsetzen');
    await page.locator('modal-header button').first().click();
    // The next round taps a tab of the case below, so the closed job has to be out of the way
    // first.
    await screenRests(page);
  }
  await tap(page, 'Vorgang abschließen');
  await tapInPopup(page, 'Ja');
  await page.waitForSelector('fact-list >> text=Abgeschlossen');
  await page.waitForTimeout(1000); // the session is on the phone
  await phone.browser.kill();
  // Only the comment of the office is there. Whatever reaches the server later must therefore have
  // survived the kill on the phone.
  expect(fence.comments).toHaveLength(1);

  page = await phone.browser.open(phone.address);
  // No login this time: the app has to come back with the user and his work.
  await page.locator('start-view .row', { hasText: 'Vorgänge' }).click();
  await screenRests(page);
  await tap(page, 'Zaun hinter Rampe 3');
  await page.waitForSelector('fact-list >> text=Abgeschlossen');
  await openTab(page, 'Kommentare');
  await card(page, 'Bauzaun steht seit 22 Uhr.').waitFor();
  await setNetwork(page, 'wifi');

  await expect.poll(() => fence.status, LONGEST_WAIT).toBe('FINISHED');
  // Read at once and not polled, so the jobs must have reached the server no later than the end of
  // the case.
  expect(fence.jobs.map(({ status }) => status)).toEqual(['FINISHED', 'FINISHED', 'FINISHED']);
  const comments = () => fence.comments.map(({ message }) => message);
  const written = ['Der Zaunbauer kommt am Freitag.', 'Bauzaun steht seit 22 Uhr.'];
  // Compares the whole list, so a comment sent twice, the old wording or the deleted comment would
  // all fail here.
  await expect.poll(comments, LONGEST_WAIT).toEqual(written);
  await expect.poll(() => company.files.at(-1), LONGEST_WAIT).toMatchObject({ caseId: fence.id });
  await openTab(page, 'Dateien');
  await page.waitForSelector(`files2 >> text=${company.files.at(-1)!.name}`);
  // The file is listed under the name it has on the server, and the note about the upload has to
  // go away.
  await page.waitForSelector('files2 >> text=Wird hochgeladen', { state: 'detached' });
});

it('a photo goes to its case or job when Android ends the app behind the camera, not to the incident below', async () => {
  const { files, cases } = phone.server.company;
  const page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await logIn(page, 'guard');
  // Leaves an incident open below the case. It is the wrong place where a photo could end up after
  // the restart.
  for (const step of ['Objekte', 'Zentrallager', 'Ereignis erfassen']) await tap(page, step);
  const openCase = async () => {
    await page.click('app-header button.cases');
    await tap(page, 'Zaun hinter Rampe 3');
  };
  // Serves the case and the job alike, as both have the tab and the photo button; it takes
  // whichever is open.
  const attachPhoto = async () => {
    await openTab(page, 'Dateien');
    await page.click('photo-button ion-button');
    await tap(page, 'Foto aufnehmen');
    await photographOverKill(page);
  };
  await openCase();
  await attachPhoto();
  await expect.poll(() => files.at(-1), LONGEST_WAIT).toMatchObject({ caseId: cases[0].id });
  // After the kill the app shows the incident again, so the case has to be opened a second time.
  await page.waitForSelector('incident-view');
  await screenRests(page);

  await openCase();
  await openTab(page, 'Aufgaben');
  await tap(page, 'Loch mit Bauzaun sichern');
  await attachPhoto();
  await tapInPopup(page, 'Weiter'); // the second kill in a few minutes
  // Until the second photo arrives, the last file is still the first one, which was checked by its
  // caseId; the poll waits for one that carries the id of the job.
  await expect.poll(() => files.at(-1), LONGEST_WAIT).toMatchObject({ caseJobId: cases[0].jobs[0].id });
  await screenRests(page);
  expect(await page.locator('incident-view .thumbnail').count()).toBe(0);
});

it('a large plan whose first download broke off opens in the cellar', async () => {
  const { company } = phone.server;
  const [{ zoneId }] = company.files;
  const plan = { id: 999, zoneId, name: 'Fluchtwege', file_name: 'fluchtwege.pdf', description: '' };
  // A PDF by its name only: 20,000,000 zero bytes are enough, as the test checks the download and
  // the type with which the file is opened, not its content.
  company.files.push({ ...plan, content: Buffer.alloc(20_000_000) });
  // Breaks off only the first request for the file, so that the second attempt below gets through.
  phone.server.fail({ kind: 'disconnect', route: 'file/999', times: 1 });

  const page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await logIn(page, 'guard');
  await tap(page, 'Objekte');
  await tap(page, 'Zentrallager');
  await page.locator('zone-view .row', { hasText: 'Dateien' }).click();
  const choose = async (action: string) => {
    await page.locator('files fold-card', { hasText: 'Fluchtwege' }).locator('button.link').click();
    await page.locator('file-options button', { hasText: action }).click();
  };
  await choose('Offline speichern');
  const toasts = () => page.evaluate(() => window.phone.toasts.map(({ message }) => message));
  await expect.poll(toasts, LONGEST_WAIT).toContain('Die Datei konnte nicht geladen werden');
  await choose('Offline speichern');
  await page.getByLabel('Offline verfügbar').waitFor();

  // The network goes only after the label has shown that the file is on the phone, so opening it
  // cannot fall back on a download.
  await setNetwork(page, 'none');
  await choose('Datei öffnen');
  const opened = () => page.evaluate(() => window.phone.openedFiles.map(({ mimeType }) => mimeType));
  await expect.poll(opened, LONGEST_WAIT).toEqual(['application/pdf']);
});
