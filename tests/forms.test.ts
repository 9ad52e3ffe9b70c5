/*
 * Fills in a job's form through the app's screens and checks that the entries outlast a lost
 * connection, a kill of the app, an expired session, reloads and a reminder. The first three tests
 * work on the phone fixture: begin empties the stored job cases, opens the app and leads to the
 * form. The last one starts an app of its own with a set clock. Fields are addressed by their
 * labels on the screen, and by their ids in what the server has received.
 */
import type { Page } from 'playwright-core';
import { expect, it, vi } from 'vitest';
import { grantEverything, logIn, photographOverKill, screenRests, tap, tapInPopup } from 'tests/app/guard';
import { useKillablePhone } from 'tests/app/killablePhone';
import { startApp } from 'tests/app/startApp';

const FIRE_PANEL = '04D10A02';
const [DATE, TIME, KIND, DONE, TEXT, LAMPS, PHOTO, SIGNATURE] = [7012, 7013, 7015, 7016, 7017, 7018, 7019, 7020];
/** The job with the form. */
const DEFECTS = 405;
const LONGEST_WAIT = { timeout: 60_000 };

const phone = useKillablePhone();

/**
 * hasText accepts a part of the label, so the name must fit one field; with two matches, an action
 * on the locator would fail.
 */
const entry = (page: Page, name: string) =>
  page.locator('form-entry .field', { has: page.locator('.field-label', { hasText: name }) });

async function pickDate(page: Page, name: string): Promise<void> {
  await entry(page, name).locator('date-picker button').click();
  // Takes the tenth day shown, whatever date that is, so the test can check the format of the
  // answer but not a fixed date.
  await page.locator('date-dialog .day').nth(9).click();
  await screenRests(page);
}

/**
 * A single answer is taken with the tap on its row, while several are confirmed with a button.
 * With one answer for a multiple choice, the dialog would be left unconfirmed.
 */
async function choose(page: Page, name: string, ...answers: string[]): Promise<void> {
  await entry(page, name).locator('[role=combobox]').click();
  for (const answer of answers) await page.locator('select-dialog .row', { hasText: answer }).click();
  if (answers.length > 1) await tap(page, 'Übernehmen');
  await screenRests(page);
}

/**
 * Draws one stroke, as the second hover moves the mouse while its button is down. The image in the
 * field shows that the signature was taken over.
 */
async function sign(page: Page): Promise<void> {
  await entry(page, 'Unterschrift').locator('button').click();
  const pad = page.locator('canvas[signature-pad]');
  await pad.hover({ position: { x: 40, y: 40 } }); // waits until the dialog stands still
  await page.mouse.down();
  await pad.hover({ position: { x: 200, y: 90 } });
  await page.mouse.up();
  await page.locator('signature-pad-view ion-button').last().click();
  await entry(page, 'Unterschrift').locator('img').waitFor();
}

async function takePhoto(page: Page): Promise<void> {
  await entry(page, 'Foto').locator('button').click();
  await page.locator('camera-choice button').first().click();
}

/** What the guard reads in each field. */
const shown = (page: Page) =>
  page.locator('form-entry .field').evaluateAll((fields) =>
    Object.fromEntries(
      fields.map((field) => {
        // An input counts before a picture, and a picture before a written answer. The answer's
        // text is split at line breaks, so two chosen options become an array of two, and one
        // option an array of one. Because of ??, an empty input stays '' instead of falling
        // through to the next kind.
        const input = field.querySelector<HTMLInputElement>('input, textarea');
        const answer = field.querySelector<HTMLElement>('.answer .answer:not(.muted)');
        const picture = field.querySelector('img') && 'picture';
        const name = field.querySelector<HTMLElement>('.field-label')!.innerText;
        return [name, input?.value ?? picture ?? answer?.innerText.trim().split(/\s*\n\s*/) ?? ''];
      }),
    ),
  );

/** From the list of the site's jobs. */
async function openForm(page: Page, action: string): Promise<void> {
  const task = page.locator('jobs-view task', { hasText: 'Mängel melden' }).first();
  // The action buttons are used after a tap on the title; their text tells a new form from one
  // that is continued.
  await task.locator('.title').click();
  await task.locator('ion-button', { hasText: action }).click();
  await page.waitForSelector('form-view:not(.ion-page-invisible) form');
  await screenRests(page);
}

/** As at the largest customers: hundreds of other forms. */
function enlargeSite(): void {
  const { jobs } = phone.server.company;
  const pattern = jobs.find(({ id }) => id === DEFECTS)!;
  // Adds 400 jobs with the ids 5000 to 5399. Their other name keeps openForm from picking one of
  // them. The copies are shallow, so nested values are shared with the pattern.
  for (let id = 5000; id < 5400; id++) jobs.push({ ...pattern, id, name: `Prüfung ${id}` });
}

async function begin(): Promise<Page> {
  // Emptied in place, because a new array would not be the one that others already hold.
  phone.server.company.jobCases.length = 0;
  const page = await phone.browser.open(phone.address);
  await openFirstForm(page);
  return page;
}

/**
 * Works on a page that is already open, so it also serves after a reload and for the app with its
 * own clock.
 */
async function openFirstForm(page: Page): Promise<void> {
  await grantEverything(page);
  await logIn(page, 'guard');
  for (const step of ['Objekte', 'Zentrallager', 'Aufgaben']) await tap(page, step);
  await openForm(page, 'Formular ausfüllen');
}

it('a form begun online, gone on with offline and over a kill of the app, arrives exactly as the screen showed it', async () => {
  const { company, requests } = phone.server;
  // The date is cleared later on, and the form is then sent without it.
  company.forms[0].formFields.find(({ id }) => id === DATE)!.required = false;
  enlargeSite();
  const page = await begin();
  // A tag scanned now must not lead away from the form: a toast mentions the open form, and the
  // entries below go on in the same screen.
  await page.evaluate((id) => window.phone.nfc.scan(id), FIRE_PANEL);
  await vi.waitFor(async () => {
    const toasts = await page.evaluate(() => window.phone.toasts.map(({ message }) => message));
    expect(toasts.at(-1)).toContain('das offene Formular');
  }, LONGEST_WAIT);
  await pickDate(page, 'Festgestellt am');
  await choose(page, 'Art des Mangels', 'Brandschutz');

  await page.evaluate(() => window.phone.network.set('none'));
  await entry(page, 'Beschreibung').locator('textarea').fill('Die Tür klemmt');
  await choose(page, 'Sofort erledigt', 'Abgesperrt', 'Haustechnik verständigt');
  await page.waitForTimeout(1500); // the text is on the phone
  await takePhoto(page);
  // takePhoto ends with the choice in the camera dialog; the picture itself comes with this call,
  // and has to be in its field afterwards.
  await photographOverKill(page);
  await entry(page, 'Foto').locator('img').waitFor();
  await screenRests(page);
  // Compares the whole form, with the fields left empty, so that an entry restored into the wrong
  // field would show as well.
  expect(await shown(page)).toEqual({
    'Festgestellt am': [expect.stringMatching(/^\d\d\.\d\d\.\d{4}$/)],
    Uhrzeit: '',
    'Art des Mangels': ['Brandschutz'],
    'Sofort erledigt': ['Abgesperrt', 'Haustechnik verständigt'],
    Beschreibung: 'Die Tür klemmt',
    'Betroffene Leuchten': '',
    Foto: 'picture',
    Unterschrift: '',
  });
  await tap(page, 'Eingaben speichern');
  await page.waitForSelector('jobs-view:not(.ion-page-invisible)');
  await screenRests(page);

  await openForm(page, 'Weiter ausfüllen');
  // Takes back the date picked earlier; shown must give '' for it from here on.
  await entry(page, 'Festgestellt am').locator('.link').last().click();
  // The first photo is replaced by a second one, so the number of uploads at the end tells whether
  // the deleted photo was sent too.
  await entry(page, 'Foto').locator('.thumbnail').click();
  await tap(page, 'Löschen');
  await page.evaluate(() => (window.phone.camera.automaticAnswer = 'take'));
  await takePhoto(page);
  await entry(page, 'Foto').locator('img').waitFor();
  await entry(page, 'Betroffene Leuchten').locator('input').fill('2');
  await sign(page);
  // Read just before sending, as the measure for what the server receives.
  const last = await shown(page);
  await tap(page, 'Formular absenden');
  await tapInPopup(page, 'Ja');
  await page.waitForSelector('jobs-view:not(.ion-page-invisible)');
  // There is still no connection, so the finished form must be waiting on the phone.
  expect(company.jobCases).toEqual([]);

  await page.evaluate(() => window.phone.network.set('wifi'));
  // Looked up anew on each call, because the job case appears at some time during the wait. Until
  // then the Map is built from undefined and is empty, so the polling goes on instead of failing
  // on a missing form.
  const fields = () => new Map(company.jobCases[0]?.formCase?.fields.map((field) => [field.fieldId, field]));
  await vi.waitFor(() => expect(fields().get(PHOTO)?.photo?.content.length).toBeGreaterThan(1000), LONGEST_WAIT);
  expect(company.jobCases).toMatchObject([{ status: 'done', jobId: 405, zoneId: 11, userId: 101 }]);
  // The cleared date and the untouched time count as '' when they have no value. The lamps were
  // typed as the text '2' and arrive as a number.
  const values = [DATE, TIME, TEXT, LAMPS].map((id) => fields().get(id)!.value ?? '');
  expect(values).toEqual(['', '', 'Die Tür klemmt', 2]);
  // Keeps the values of the checked options in their order, which gives the same kind of array
  // that shown makes from the lines of an answer.
  const chosen = (id: number) =>
    fields()
      .get(id)!
      .options!.flatMap(({ checked, value }) => (checked ? [value] : []));
  expect([chosen(KIND), chosen(DONE)]).toEqual([last['Art des Mangels'], last['Sofort erledigt']]);
  expect([last['Festgestellt am'], last.Foto]).toEqual(['', 'picture']);
  expect(fields().get(SIGNATURE)!.value).toMatch(/^data:image\/png/);
  // Of the photos only the one that he saw at the end.
  expect(requests.filter(({ route }) => route.startsWith('formcase/'))).toHaveLength(1);
});

it('what was entered when the session expired is saved as an open form', async () => {
  const { server } = phone;
  const page = await begin();
  await entry(page, 'Beschreibung').locator('textarea').fill('Zwanzig Minuten Arbeit');
  server.expireTokens();
  await page.locator('form-view .row').click(); // asks the server for earlier forms
  await page.waitForSelector('login-view:not(.ion-page-invisible)');
  // Nothing has reached the server yet, so the open form found below must come from the time after
  // the second login.
  expect(server.company.jobCases).toEqual([]);
  await tapInPopup(page, 'OK');
  await logIn(page, 'guard');
  await vi.waitFor(
    () => expect(server.company.jobCases).toMatchObject([{ status: 'open', userId: 101 }]),
    LONGEST_WAIT,
  );
  const text = server.company.jobCases[0].formCase!.fields.find(({ fieldId }) => fieldId === TEXT);
  expect(text!.value).toBe('Zwanzig Minuten Arbeit');
});

it('what was not saved waits for its guard when he does not want to continue the last session', async () => {
  const page = await begin();
  await entry(page, 'Beschreibung').locator('textarea').fill('Zwanzig Minuten Arbeit');
  await page.waitForTimeout(1500); // the text is on the phone
  await page.reload();
  // After the first reload the form comes back by itself, without a question.
  await page.waitForSelector('form-view:not(.ion-page-invisible)');
  await page.reload(); // so soon that the app asks
  await tapInPopup(page, 'Nein');
  await openFirstForm(page);
  // Declining the old session must not discard the text: it is back when the same guard opens the
  // same form again.
  expect((await shown(page)).Beschreibung).toBe('Zwanzig Minuten Arbeit');
});

it('a reminder comes over an open form and asks before it leads away; what was saved is there afterwards', async () => {
  const app = await startApp({ clock: '2026-03-02T21:25' });
  try {
    const { page, server, clock } = app;
    const hourly = { everyMinutes: 60, openMinutes: 10, amount: 1, remindMinutes: 20 };
    const example = server.company.jobs.find(({ id }) => id === 404)!;
    // Copies an existing job into the zone of the form, with a schedule of its own. The clock runs
    // from 21:25 to 21:41, just past 21:40, which is 20 minutes before the full hour.
    server.company.jobs.push({ ...example, zoneId: 11, id: 451, name: 'Heizung ablesen', schedule: hourly });
    server.company.jobCases.length = 0;
    await openFirstForm(page);
    await entry(page, 'Beschreibung').locator('textarea').fill('Zwanzig Minuten Arbeit');
    await clock.pass('16 min');
    await page.locator('task-reminders .title', { hasText: 'Heizung ablesen' }).click();
    await tap(page, 'Zur Aufgabe');
    // The first answer stays in the form and the second saves it and leaves, so both ways out of
    // the question are tried with one reminder.
    await tapInPopup(page, 'Weiter ausfüllen');
    await tap(page, 'Zur Aufgabe'); // the reminder is still there
    await tapInPopup(page, 'Eingaben speichern');
    await page.locator('jobs-view task', { hasText: 'Heizung ablesen' }).locator('fold-card.marked').waitFor();
    await screenRests(page);
    await openForm(page, 'Weiter ausfüllen');
    expect((await shown(page)).Beschreibung).toBe('Zwanzig Minuten Arbeit');
  } finally {
    // This app does not belong to the phone fixture, so it is closed here even when a check has
    // failed.
    await app.close();
  }
});
