/*
 * Plays one night shift through the app's screens against the test server and compares what both
 * end up with. prepare brings the company into a known state; then the helpers work the screens in
 * a fixed order, each leaving the view from which the next one starts. The acts run inside
 * diary.note under a name, and the final checks look up the same names with diary.expectTime, so a
 * renamed act has to be renamed in both places. Requests are compared separately through workOf,
 * once for her and once for the guard who follows on the same phone.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { restart } from 'phone/testing/trialPhone';
import type { Company } from 'server/company/Company';
import type { DevServer } from 'server/DevServer';
import { query } from 'tests/app/database';
import { goBack, grantEverything, holdTag, logOut, popupText, screenRests, tap, tapInPopup } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';
import { Diary } from 'tests/night/Diary';

type Kind = 'android' | 'ios';

const [BRANDT, VOGEL, NOWAK] = [101, 102, 103];
const [HIS_CARD, HER_CARD] = ['04A2B3C4', '04A2B3C5'];
const KEY = { id: 804, tag: '04E80104' };
const [GATE, FIRE_PANEL] = ['04D10A01', '04D10A02'];
const HIGH_RACK = { address: 'C4:7C:8D:1A:20:01', name: 'BlueUp-01-2001' };
const DEFECTS = { jobId: 405, text: 7017, photo: 7019 };
const [DOOR, INTRUDER] = ['Die Tür klemmt', 'Jemand steht hinter Rampe 3'];
const LONGEST_WAIT = { timeout: 60_000 };

/** What a phone sends without being asked. */
const BY_ITSELF = /^(device|notifications?|positions|user)\b/;
/**
 * Kept in the order in which workOf sorts, because toEqual compares position by position:
 * 'tourcase/#' stands before 'tourcases' since a slash sorts before an s. Repeated routes stay in
 * the list, so a request that is lost or sent twice makes the comparison fail.
 */
const HER_WORK = [
  'auth/logout',
  'checkpointcases',
  'formcase/#/formfieldcase/#/image',
  'incident/#/files',
  'incidents',
  'jobcase/#/done',
  'keycases',
  'memo/#/version/#/open',
  'tourcase/#',
  'tourcase/#/tourpointcase/#',
  'tourcase/#/tourpointcase/#',
  'tourcase/#/tourpointcase/#',
  'tourcases',
  'worktimetrack/start',
];

/** Half of it without a connection. At the end the server knows all of it as it was, and her relief nothing. */
export async function playNight(kind: Kind): Promise<void> {
  const app = await startApp({ kind, clock: '2026-03-02T21:50' });
  const { page, server, clock } = app;
  const { company } = server;
  const diary = new Diary(server.now);
  const network = (type: 'none' | 'wifi') => page.evaluate((to) => window.phone.network.set(to), type);
  prepare(company, kind);

  try {
    await screen(page, 'login-view');
    await grantEverything(page);
    await holdTag(page, HER_CARD);
    await screen(page, 'start-view');
    await tap(page, 'Objekte');
    await tap(page, 'Zentrallager');
    await diary.note('work time', () => clockInAtBeacon(page));
    await clock.pass('10 s'); // the server has heard of it

    // From here until the wifi is back, what she does can only wait on the phone. The three lists
    // are checked to be still empty just before the connection returns.
    await network('none');
    await diary.note('key', () => takeKey(page, 'Vogel, Katrin'));
    await diary.note('tour', () => startTour(page));
    await diary.note('gate', () => holdTag(page, GATE));
    await diary.note('high rack', () => visited(page, 2)); // its beacon is still near
    await diary.note('fire panel', () => holdTag(page, FIRE_PANEL));
    await diary.note('form', () => fillForm(page));
    await visited(page, 3);
    await diary.note('incident', () => reportIncident(page));
    // The points, the form and the incident are still unsent at this moment. The count of 3
    // afterwards has to come from what the phone kept.
    await restart(page);
    await visited(page, 3);
    await clock.pass('3 min');
    expect([company.jobCases, company.incidents, company.tourCases]).toEqual([[], [], []]);
    await network('wifi');
    // The poll may start before the incident is there: undefined has no length, so the check fails
    // and is tried again until the picture has followed as well.
    await expect.poll(() => company.incidents[0]?.files, LONGEST_WAIT).toHaveLength(1);

    server.raiseEvent('MEMO::NEW');
    const [memo] = company.memos;
    await diary.note('memo', () => readMemo(page, memo.title));
    await expect.poll(() => memo.opened, LONGEST_WAIT).toHaveProperty(String(NOWAK));

    // Only the Android run has kept an alarm profile, see prepare. On both kinds no dialog may be
    // open when the tour is paused.
    if (kind === 'android') {
      await clock.pass('29 min');
      await answerWarning(page);
    }
    expect(await page.locator('[role=alertdialog]').count()).toBe(0);
    await diary.note('pause', () => pauseTour(page));
    await leave(page);

    await holdTag(page, HIS_CARD);
    await screen(page, 'start-view');
    await expectNothingOfHer(page);
    await diary.note('hand-over', () => takeKey(page, 'Nowak, Aleksandra'));
    await leave(page);

    expect(workOf(server, 'nowak')).toEqual(HER_WORK);
    expect(workOf(server, 'guard')).toEqual(['auth/logout', 'keycases']);
    expectTruth(company, diary);
    expect(Object.keys(memo.opened)).toEqual([String(NOWAK)]);
    diary.expectTime('memo', memo.opened[NOWAK]);
    expect(app.faults).toEqual([]);
  } finally {
    await app.close();
  }
}

/**
 * Empties the work lists so that expectTruth can compare them whole, and adds an open key case,
 * which puts the former holder's name on the screen when she takes the key.
 */
function prepare(company: Company, kind: Kind): void {
  for (const list of [company.tourCases, company.jobCases, company.incidents, company.workTimes]) list.length = 0;
  const taken = new Date('2026-03-02T06:10').toISOString();
  company.keyCases.push({ id: company.createId(), keyId: KEY.id, userId: VOGEL, taken });
  for (const field of company.forms[0].formFields) field.required = false;
  const actions = { azStart: true, azEnd: false, ozStart: false, ozEnd: false, logout: false };
  Object.assign(
    company.checkpoints.find(({ id }) => id === 1104)!,
    { actions },
  );
  // The profile decides about the warning that playNight waits for: on Android it stays, with its
  // connection check off, and on iOS it is removed, so answerWarning is not called there.
  const settings = company.settingsOf(NOWAK);
  if (kind === 'ios') settings.alarmprofile = undefined;
  else settings.alarmprofile!.checkConnection = false; // the cellars of this site are known
  // Taking the checkpoint from every job first leaves a single job bound to one, so the night
  // brings up one form and expectTruth can expect exactly one job case.
  for (const job of company.jobs) job.checkpointId = undefined;
  company.jobs.find(({ id }) => id === DEFECTS.jobId)!.checkpointId = 1102;
}

/** The requests that changed something, without their ids. */
function workOf({ requests }: DevServer, username: string): string[] {
  return requests
    .filter(({ method, status, user }) => method !== 'GET' && status === 100 && user === username)
    .map(({ route }) => route.replace(/\d+/g, '#'))
    .filter((route) => !BY_ITSELF.test(route))
    .sort();
}

function expectTruth(company: Company, diary: Diary): void {
  const { workTimes, jobCases, incidents, tourCases, positions, alarms } = company;
  expect(workTimes).toMatchObject([{ userId: NOWAK, end: null }]);
  const keyCases = company.keyCases.filter(({ keyId }) => keyId === KEY.id);
  expect(keyCases.map(({ userId }) => userId)).toEqual([VOGEL, NOWAK, BRANDT]);
  const [, hers, his] = keyCases;

  expect(jobCases).toMatchObject([{ userId: NOWAK, status: 'done', jobId: DEFECTS.jobId }]);
  const field = (id: number) => jobCases[0].formCase!.fields.find(({ fieldId }) => fieldId === id)!;
  expect(field(DEFECTS.text).value).toBe(DOOR);
  expect(field(DEFECTS.photo).photo?.content.length).toBeGreaterThan(1000);

  expect(incidents).toMatchObject([{ userId: NOWAK, notes: INTRUDER, tourId: 301 }]);
  expect(incidents[0].files.map(({ content }) => content.length > 1000)).toEqual([true]);

  expect(tourCases).toMatchObject([{ userId: NOWAK, status: 'paused' }]);
  const [{ points, created, breaks }] = tourCases;
  // Points stand in the order of the tour, not of her visits: she reached the first, the fourth
  // and then the second, which gives true at 0, 1 and 3. The times below use the same indexes.
  expect(points.map(({ visited }) => visited)).toEqual([true, true, false, true, false]);

  // The sets are equal only if there is at least one position of hers and none of anybody else; an
  // empty list would fail too.
  expect(new Set(positions.map(({ userId }) => userId))).toEqual(new Set([NOWAK])); // he is not followed
  expect(alarms).toEqual([]);

  // The keys must be the names given to diary.note. The memo is not among them because playNight
  // checks its time itself.
  const times = {
    'work time': workTimes[0].start,
    key: hers.taken,
    tour: created,
    gate: points[0].created,
    'fire panel': points[1].created,
    'high rack': points[3].created,
    form: jobCases[0].created,
    incident: incidents[0].created,
    pause: breaks[0].start,
    'hand-over': his.taken,
  };
  for (const [act, time] of Object.entries(times)) diary.expectTime(act, time);
  // One act closes her case and opens his, so both carry exactly the same time.
  expect(hers.returned).toBe(his.taken);
}

/** Neither on the screen nor in what the phone keeps for the one who is logged in. */
async function expectNothingOfHer(page: Page): Promise<void> {
  expect(await page.locator('[role=alertdialog]').count()).toBe(0); // her tour is none of his business
  const seen = await page.innerText('body');
  expect(seen).toContain('Jonas');
  expect(seen).toContain('Die Arbeitszeit läuft nicht');
  expect(seen).not.toContain('Nowak');
  // JSON.stringify leaves letters such as ü as they are, so both sentences can be searched for in
  // the joined text.
  const records = await page.evaluate(() => JSON.stringify(localStorage));
  const session = await query(page, 'app.db', 'SELECT store FROM session');
  for (const words of [DOOR, INTRUDER]) expect(records + JSON.stringify(session)).not.toContain(words);
}

async function screen(page: Page, name: string): Promise<void> {
  await page.waitForSelector(`${name}:not(.ion-page-invisible)`);
  await screenRests(page);
}

const visited = (page: Page, count: number) => page.waitForSelector(`tour-view :text("${count} von 5")`);

async function closeDialog(page: Page): Promise<void> {
  await page.locator('modal-header button').last().click();
  await page.waitForSelector('modal-header', { state: 'detached' });
}

/**
 * The beacon is not taken away afterwards, which is why the tour later counts the high rack
 * without a step of its own.
 */
async function clockInAtBeacon(page: Page): Promise<void> {
  await page.evaluate((beacon) => window.phone.bluetooth.layDown(beacon), HIGH_RACK);
  await tap(page, 'Beacons');
  await tap(page, 'Stempeluhr');
  await tap(page, /tarten/);
  await closeDialog(page);
}

/**
 * The holder is whoever has the key so far. Waiting for the name before the click proves that the
 * phone knows it, also without a connection; waiting for the modal to go keeps the whole act
 * inside the diary's note.
 */
async function takeKey(page: Page, holder: string): Promise<void> {
  await holdTag(page, KEY.tag);
  await page.waitForSelector(`assign-key-modal >> text=${holder}`);
  await page.locator('assign-key-modal ion-button', { hasText: 'Entnehmen' }).click();
  await page.waitForSelector('assign-key-modal', { state: 'detached' });
}

async function startTour(page: Page): Promise<void> {
  await tap(page, 'Rundgänge');
  await page.locator('tours-view task .title').first().click();
  await tap(page, 'Rundgang starten');
}

async function fillForm(page: Page): Promise<void> {
  await page.waitForSelector('form-view:not(.ion-page-invisible) form');
  await page.locator('form-view textarea').fill(DOOR);
  // Has to be set before a picture is asked for. reportIncident takes one too and does not set it
  // again, so it relies on this having run before on the same page.
  await page.evaluate(() => (window.phone.camera.automaticAnswer = 'take'));
  await page.locator('form-entry', { hasText: 'Foto' }).locator('button').first().click();
  await page.locator('camera-choice button').first().click();
  await page.locator('form-entry img').waitFor();
  await tap(page, 'Formular absenden');
  await tapInPopup(page, 'Ja');
}

async function reportIncident(page: Page): Promise<void> {
  await screenRests(page);
  await tap(page, 'Ereignis erfassen');
  await page.locator('incident-view single-choice button').click();
  await page.locator('select-dialog .row', { hasText: 'Unbefugte Person' }).click();
  await screenRests(page);
  await page.locator('incident-view textarea').fill(INTRUDER);
  await page.locator('incident-view [camera-dialog]').click();
  await page.locator('camera-choice button').first().click();
  await page.waitForSelector('incident-view .thumbnail img');
  await page.locator('incident-view ion-button', { hasText: 'Speichern' }).click();
  await screen(page, 'tour-view');
}

async function readMemo(page: Page, title: string): Promise<void> {
  await tap(page, 'Mitteilungen');
  await page.locator('memos-dialog .row', { hasText: title }).click();
  await page.waitForSelector('memo-text >> text=Nordtor');
  await closeDialog(page);
}

/** Of the time alarm, a minute before it goes off; an iPhone has none. */
async function answerWarning(page: Page): Promise<void> {
  await expect.poll(() => popupText(page), LONGEST_WAIT).toContain('Alarm');
  await tapInPopup(page, /zurücksetzen/i);
  await page.waitForSelector('[role=alertdialog]', { state: 'detached' });
}

async function pauseTour(page: Page): Promise<void> {
  await goBack(page);
  await tapInPopup(page, 'Pausieren');
  await screen(page, 'tours-view');
  // Walks back the way that led to the tour, one view at a time. Each has to be on the screen
  // before the next step back, and the last one is the start view, from which she logs out.
  for (const above of ['zone-view', 'zones-view', 'start-view']) {
    await goBack(page);
    await screen(page, above);
  }
}

async function leave(page: Page): Promise<void> {
  await logOut(page);
  await screen(page, 'login-view');
}
