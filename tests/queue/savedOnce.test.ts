// @vitest-environment jsdom
import '@angular/compiler';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import { Incident } from 'core/module/incident/Incident';
import { IncidentDAO } from 'core/module/incident/IncidentDAO';
import { IncidentDraftStorage } from 'core/module/incident/IncidentDraftStorage';
import { IncidentExit } from 'core/module/incident/IncidentExit';
import { IncidentSessionStorage } from 'core/module/incident/IncidentSessionStorage';
import type { Job } from 'core/module/task/job/Job';
import { JobCaseSessionStorage } from 'core/module/task/job/JobCaseSessionStorage';
import { JobForm } from 'core/module/task/job/JobForm';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { configurationSteps } from 'core/start/configuration';
import { Image } from 'core/utils/camera/Image';
import { State, type StateName } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { SessionLoaderStorage } from 'core/utils/storage/session/SessionLoaderStorage';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { usePhoneTransfer } from 'tests/queue/PhoneTransfer';
import { onScreen, type ShiftApp } from 'tests/randomShifts/ShiftApp';
import { ShiftPhone } from 'tests/randomShifts/ShiftPhone';

/**
 * The zone in which all papers are written. `TEXT` and `PHOTO` are the ids of the two form fields
 * that `entry` looks for.
 */
const SITE = 11;
const [TEXT, PHOTO] = [7017, 7019];
const FOUR_HOURS = 4 * 60 * 60 * 1000;
const PATIENCE = { timeout: 60_000, interval: 20 };
/**
 * Never settles, so whatever waits for it while the zone is fetched isn't set off.
 */
const never = new Promise<never>(() => undefined);

/** What a guard writes and saves. */
interface Paper {
  /**
   * Where the app is sent before `write` is called.
   */
  screen: StateName;
  /** Gives the tap on the button. */
  write(app: ShiftApp, words: string): Promise<() => Promise<unknown>>;
  /** He is back, and saves what he finds on the screen, unless the app knows better. */
  goOn(app: ShiftApp, words: string): Promise<unknown>;
  /** How many photos the server has of each paper with these words. */
  received(words: string): number[];
  /**
   * What `received` must give for a paper that arrived whole.
   */
  photos: number;
}

/**
 * One server for a whole test, while each death gets a phone of its own. That is why the words
 * carry a number: papers of earlier rounds are still on the server.
 */
let server: DevServer;
let api: string;

const site = (app: ShiftApp) => app.get(ZoneDAO).get({ id: SITE }, never);
const entry = ({ formCase }: JobForm, id: number) => formCase!.fieldCases!.find(({ field }) => field?.id === id)!;

/**
 * A job case left in the session decides how the form opens: with it, the form gets no job and
 * restores itself; without it, it starts from the first job that has a form.
 */
async function openForm(app: ShiftApp): Promise<JobForm> {
  const isRestored = !!app.get(JobCaseSessionStorage).get();
  const job = ((await site(app)).jobs!.tasks as Job[]).find((one) => one.form)!;
  const form = onScreen(app, JobForm);
  form.open(isRestored ? {} : { job }, isRestored);
  return form;
}

const form: Paper = {
  screen: State.ZONE_JOB_FORM,
  photos: 1,
  async write(app, words) {
    const open = await openForm(app);
    entry(open, TEXT).answer(words);
    entry(open, PHOTO).answer(new Image({ path: 'file:///1.jpg' }));
    for (const id of [TEXT, PHOTO]) open.update(entry(open, id));
    // Handed back without being called, so that the death can be set up after the form is filled
    // in and before it is saved.
    return () => open.submit();
  },
  async goOn(app, words) {
    const open = await openForm(app);
    // A form found as sent is not submitted again. Otherwise it is submitted only if the text is
    // still on the screen; if it isn't, nothing is sent by hand.
    return (await open.findSent()) ?? (entry(open, TEXT).value === words && open.submit());
  },
  // One number for each form with these words: [1] is one form with its photo, [] is none, and [1,
  // 1] would be the same form twice.
  received(words) {
    const fields = server.company.jobCases.map(({ formCase }) => formCase?.fields ?? []);
    const his = fields.filter((all) => all.some(({ value }) => value === words));
    return his.map((all) => all.filter(({ photo }) => photo).length);
  },
};

const incident: Paper = {
  screen: State.ZONE_INCIDENT,
  photos: 2,
  async write(app, message) {
    const zone = await site(app);
    const type = zone.incidentTypes.find((one) => !one.form);
    // The id follows from the words, 'paper 3' giving 'paper-3', so each round has its own.
    const begun = new Incident({ zone, type, requestId: message.replace(' ', '-') });
    // Taken before the message and the pictures are set, so it stands for the incident as it was
    // when still blank.
    begun.begunAs = app.get(IncidentExit).hashOf(begun);
    Object.assign(begun, { message, attachedPicturePaths: ['file:///1.jpg', 'file:///2.jpg'] });
    await app.get(IncidentSessionStorage).set(begun);
    return () => app.get(IncidentDAO).saveIncident(begun);
  },
  async goOn(app, words) {
    const zone = await site(app);
    // A function, so the draft is taken only when the session has no incident.
    const draft = () => new Incident({ zone, ...new IncidentDraftStorage().take(zone) });
    const found = app.get(IncidentSessionStorage).get() ?? draft();
    const incidents = app.get(IncidentDAO);
    return (await incidents.finishSaved(found)) || (found.message === words && incidents.saveIncident(found));
  },
  // An incident without files counts as 0 and so still shows in the list, instead of looking as if
  // it had never arrived.
  received: (words) =>
    server.company.incidents.filter(({ notes }) => notes === words).map(({ files }) => files?.length ?? 0),
};

beforeEach(async () => {
  for (const configure of configurationSteps) configure();
  server = await createServer();
  api = `${await server.listen()}/api/`;
  for (const zone of server.company.zones) Object.assign(zone.gpsSettings, { incident: false, job: false });
});

afterEach(() => server.close());

/** What becomes of the session that the app has died in, and whether its guard opens the paper again. */
type End = 'restored' | 'over' | 'left';

/** False when it was saved before it came to that statement. */
async function dieWhileSaving(paper: Paper, words: string, number: number, end: End): Promise<boolean> {
  const isRestored = end === 'restored';
  const phone = new ShiftPhone(api);
  try {
    await phone.app.open();
    await phone.app.logIn('guard');
    usePhoneTransfer(phone.app);
    await site(phone.app);
    await phone.app.get(StateService).go(paper.screen, { zoneId: SITE }, { fast: true });
    const save = await paper.write(phone.app, words);
    await phone.app.get(SessionSerializer).read(); // all of it is on the phone
    // Nothing can reach the server before the death, so the paper has to survive on the phone.
    phone.isOnline = false;
    let count = 0;
    // `++count` comes last, so only writes outside the log are counted, and the test is true for
    // exactly one of them. Reads and log entries don't shift the numbers.
    const test = (sql: string) => /^(INSERT|UPDATE|DELETE)/.test(sql) && !sql.includes('log_v2') && ++count === number;
    // Odd numbers die before their statement, even ones after it: 1 before the first write, 2
    // after the second, 3 before the third.
    phone.app.killAt = { moment: number % 2 ? 'before' : 'after', statement: { test } as RegExp };
    const { death } = phone.app;
    // The save wins the race only if it has fewer writes than `number`. That tells the callers to
    // stop.
    if (await Promise.race([death, save().then(() => true)])) return false;

    const times = phone.app.get(SessionLoaderStorage);
    // Puts the last change of the session four hours back, so the app that starts next doesn't
    // take it up and the guard has to log in again.
    if (!isRestored) times.set({ change: new Date(Date.now() - FOUR_HOURS).toISOString() });
    phone.isOnline = true;
    phone.restart();
    await phone.app.open();
    usePhoneTransfer(phone.app);
    expect(phone.app.loggedIn).toBe(isRestored);
    if (!isRestored) await phone.app.logIn('guard');
    if (end !== 'left') await paper.goOn(phone.app, words);
    await vi.waitFor(async () => {
      expect(await phone.app.queue.getQueuedRequests()).toEqual([]);
      // Both are right here: nothing, if the app died before the paper was in the queue, or one
      // paper with all its photos. One without its photos, or a second copy, is not.
      if (end === 'left') expect([[], [paper.photos]]).toContainEqual(paper.received(words));
    }, PATIENCE);
    return true;
  } finally {
    phone.close();
  }
}

it.each<[string, End, Paper]>([
  ['A form', 'restored', form],
  ['A form', 'over', form],
  ['An incident', 'restored', incident],
  ['An incident', 'over', incident],
])(
  '%s arrives once with its photos, wherever the app dies while it is saved, with a session that is %s then',
  async (_what, session, paper) => {
    let number = 1;
    while (await dieWhileSaving(paper, `paper ${number}`, number, session)) {
      // The number stands on both sides only so that a failure shows at which write the app had
      // died.
      expect([number, paper.received(`paper ${number}`)]).toEqual([number, [paper.photos]]);
      number++;
    }
    // At least three deaths must have taken place. Otherwise a save that makes no writes would end
    // the loop at once and pass with nothing tried.
    expect(number).toBeGreaterThan(3);
  },
);

it.each([
  ['A form', form],
  ['An incident', incident],
])('%s that was in the queue when the app died gets its photos, though nobody opens it again', async (_what, paper) => {
  let number = 1;
  // The loop needs no check of its own, as `dieWhileSaving` looks at what arrived when the end is
  // 'left'.
  while (await dieWhileSaving(paper, `left ${number}`, number, 'left')) number++;
  expect(number).toBeGreaterThan(3);
});
