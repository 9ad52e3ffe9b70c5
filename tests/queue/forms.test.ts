// @vitest-environment jsdom
import '@angular/compiler';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { clock } from 'phone/testing/clock';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import { openJobCase } from 'server/routes/jobCases';
import { FormDAO } from 'core/module/task/form/FormDAO';
import { FormCaseDAO } from 'core/module/task/form/FormCaseDAO';
import type { FormFieldOptionCase } from 'core/module/task/form/FormFieldOptionCase';
import { Job } from 'core/module/task/job/Job';
import { JobCase } from 'core/module/task/job/JobCase';
import { JobCaseDAO } from 'core/module/task/job/JobCaseDAO';
import { TaskCaseAbortMessage } from 'core/module/task/TaskCaseAbortMessage';
import { ZoneSyncService } from 'core/module/zone/ZoneSyncService';
import { registerDataClasses } from 'core/start/models';
import { Image } from 'core/utils/camera/Image';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { service } from 'core/utils/service';
import { serialisableCopy } from 'core/utils/storage/database/adapter/serialisableCopy';
import { Serializer } from 'core/utils/storage/Serializer';
import { usePhoneTransfer } from 'tests/queue/PhoneTransfer';
import { TestPhone } from 'tests/queue/TestPhone';

/**
 * Follows a form from the entries on the phone to the job case on the server, through lost
 * connections, refusals, full storage and restarts. A fresh server, a phone with a logged-in guard
 * and a new jobCase stand ready before each test. The tests change jobCase through entry() and
 * choose(), hand it to the JobCaseDAO, and poll with until() for what newCases(), saved() and
 * writes() read from the server. The variables are shared, and restart() puts another object into
 * jobCase, so entries have to be looked up again afterwards.
 */
const DEFECTS = 701;
const [DATE, TIME, KIND, DONE, TEXT, LAMPS, PHOTO, SIGNATURE] = [7012, 7013, 7015, 7016, 7017, 7018, 7019, 7020];

let server: DevServer;
let phone: TestPhone;
let jobCase: JobCase;

/**
 * Tries again as long as the check throws. A check that merely returns false would count as
 * passed, so conditions have to be wrapped in expect().
 */
const until = (check: () => unknown) => vi.waitFor(check, { timeout: 60_000, interval: 10 });
const cases = () => service(JobCaseDAO);
/**
 * Looks the field up at each call, because restart() and a form mapped from the server replace the
 * objects.
 */
const entry = (fieldId: number) => jobCase.formCase!.fieldCases!.find(({ field }) => field!.id === fieldId)!;
const photo = (name: string) => new Image({ path: `file:///cache/${name}.jpg` });
/**
 * Values go to the options by position, and an option without one is set to undefined. A string
 * serves an option that takes text, such as the last one of DONE.
 */
const choose = (fieldId: number, ...values: (boolean | string | undefined)[]) =>
  (entry(fieldId).value as FormFieldOptionCase[]).forEach((option, index) => (option.value = values[index]));

function begin(): JobCase {
  // The form comes from the server's own company data, so the field ids in the entries are those
  // the server knows.
  const form = service(FormDAO).map(server.company.forms.find(({ id }) => id === DEFECTS)!);
  const job = new Job({ id: 405, name: 'Defects', form });
  return new JobCase({ task: job, formCase: service(FormCaseDAO).createCase(form), parent: { id: 11 } });
}

/** The app is killed; what the session had stored of the form is built again. */
function restart(): void {
  const stored = serialisableCopy(jobCase);
  // The transfer was set up for the app that is now gone, so the new one needs it again before
  // anything is sent.
  usePhoneTransfer(phone.restart());
  jobCase = service(Serializer).deserialize(stored) as JobCase;
}

/**
 * Skips the three job cases the company starts with.
 */
const newCases = () => server.company.jobCases.slice(3);
const saved = () => {
  const fields = newCases()[0]?.formCase?.fields ?? [];
  return Object.fromEntries(
    fields.map(({ fieldId, value, options, photo: picture }) => {
      const chosen = options?.filter(({ checked }) => checked).map((one) => one.value);
      return [fieldId, picture?.content.toString().match(/\w+(?=\.jpg)/)?.[0] ?? chosen ?? value];
    }),
  );
};
/**
 * Leaves out requests that ended in an error, so that only writes which took effect are compared.
 */
const writes = () => server.requests.filter(({ route, error }) => /^(jobcase|formcase)\//.test(route) && !error);

beforeEach(async () => {
  registerDataClasses();
  server = await createServer({ clock });
  phone = new TestPhone(`${await server.listen()}/api/`);
  usePhoneTransfer(phone.app);
  await phone.app.logIn('guard');
  jobCase = begin();
});

afterEach(async () => {
  vi.restoreAllMocks();
  phone.close();
  await server.close();
});

it('Before a site is loaded the server gets what was done there, however much waits in front of it', async () => {
  phone.isOnline = false;
  for (let number = 0; number < 30; number++) await phone.app.report(`Report ${number}`);
  await cases().createPausedCase(jobCase);
  const subtitle = vi.spyOn(service(AnimationService), 'changeSubtitle');
  // Not awaited, because the promise handed in never settles; the subtitle is what shows how far
  // the sync has come.
  void service(ZoneSyncService).sync(new Promise(() => undefined));
  await until(() => expect(subtitle).toHaveBeenCalledWith('ZONE_SYNC_ACTIVE'));
});

describe('A form', () => {
  it('that was filled in without a connection and over a restart arrives once, as it was submitted', async () => {
    phone.isOnline = false;
    entry(DATE).answer('2026-03-02');
    entry(TIME).answer('22:15');
    entry(TEXT).answer('The door');
    entry(PHOTO).answer(photo('first'));
    choose(KIND, undefined, true, undefined, undefined);
    choose(DONE, true, false, undefined, 'told the caretaker');
    // However often somebody taps.
    await Promise.all([cases().createPausedCase(jobCase), cases().createPausedCase(jobCase)]);

    // Takes the answer back: TIME must be missing from what arrives, like TEXT, which is emptied
    // further down.
    entry(TIME).answer(null);
    entry(PHOTO).answer(photo('second'));
    entry(LAMPS).answer(3);
    entry(SIGNATURE).answer('data:image/png;base64,AAAA');
    await cases().continueCase(jobCase);
    entry(TEXT).answer('');
    restart();
    expect(jobCase.formCase!.fieldCases!.map(({ value }) => value === null).filter(Boolean)).toHaveLength(2);
    await cases().finishCase(jobCase);
    // Even the finished form is still only on the phone, so all that arrives later comes out of
    // the queue after the restart.
    expect(newCases()).toEqual([]);

    phone.isOnline = true;
    // The photo is the last of the expected writes, so once it is there the rest can be compared
    // without further waiting.
    await until(() => expect(saved()[PHOTO]).toBe('second'));
    expect(newCases()).toMatchObject([{ status: 'done', jobId: 405, zoneId: 11, userId: 101 }]);
    expect(saved()).toEqual({
      [DATE]: '2026-03-02',
      [KIND]: ['Tür oder Tor'],
      [DONE]: ['Abgesperrt', 'told the caretaker'],
      [LAMPS]: 3,
      [PHOTO]: 'second',
      [SIGNATURE]: 'data:image/png;base64,AAAA',
    });
    // Ids are replaced by 0 because they are given out during the test. Two taps, one save and the
    // submission have become one start and one done, and the first photo was never uploaded.
    expect(writes().map(({ method, route }) => `${method} ${route.replace(/\d+/g, '0')}`)).toEqual([
      'POST jobcase/0/start',
      'PUT jobcase/0/done',
      'POST formcase/0/formfieldcase/0/image',
    ]);
  });

  it('keeps the newest entries when an older save stumbles, and no photo that was taken away again', async () => {
    await cases().createPausedCase(jobCase);
    await until(() => expect(newCases()).toHaveLength(1));
    // fail() returns a function that lifts this one fault. The fault on formcase stays until
    // server.recover(), so the entries can get through while the photo can't.
    const recover = server.fail({ kind: 'status', status: 500, route: 'jobcase/*' });
    server.fail({ kind: 'status', status: 500, route: 'formcase/*' });
    entry(TEXT).answer('old');
    entry(PHOTO).answer(photo('secret'));
    await cases().continueCase(jobCase);
    // Waits until the upload has been tried, so that the photo is taken away from a request
    // already under way and not from one that never began.
    await until(() => expect(server.requests.some(({ route }) => route.startsWith('formcase/'))).toBe(true));
    recover();
    entry(TEXT).answer('new');
    entry(PHOTO).answer(undefined);
    await cases().continueCase(jobCase);
    await until(() => expect(saved()[TEXT]).toBe('new'));
    server.recover();
    // Turns the clock on so that a wait after the failures need not pass in real time.
    phone.moveClock(15_000);
    await until(async () => expect(await phone.app.queue.getQueuedRequests()).toEqual([]));
    // The photo must be missing although its upload had been queued; KIND and DONE are empty lists
    // because nothing was ticked.
    expect(saved()).toEqual({ [TEXT]: 'new', [KIND]: [], [DONE]: [] });
  });

  it('shows its photo when it comes back from the server without it, and the photo can be taken away', async () => {
    server.fail({ kind: 'disconnect', route: 'formcase/*/formfieldcase/*/image' });
    entry(PHOTO).answer(photo('gate'));
    await cases().createPausedCase(jobCase);
    await until(() => expect(server.requests.some(({ route }) => route.startsWith('formcase/'))).toBe(true));
    const { formCase } = openJobCase(server.company, newCases()[0]);
    // The server's form has no photo, as its upload keeps failing. The ticket of the job case
    // links the form with what still waits on the phone, and from there the photo is put back.
    jobCase.formCase = service(FormCaseDAO).mapOpen(formCase, jobCase.requestTicket);
    expect(entry(PHOTO).value).toMatchObject({ path: 'file:///cache/gate.jpg' });

    entry(PHOTO).answer(undefined);
    await cases().continueCase(jobCase);
    server.recover();
    phone.moveClock(15_000);
    await until(async () => expect(await phone.app.queue.getQueuedRequests()).toEqual([]));
    // Had the queued upload survived the removal, it would have arrived after recover() and the
    // photo would be back.
    expect(saved()[PHOTO]).toBeUndefined();
  });

  it.each([
    ['the reply is known', ['done']],
    ['the reply is lost, and it begins anew', ['open', 'done']],
  ])('that was begun on a full phone is submitted as it is, although the app has died: %s', async (reply, statuses) => {
    // Without room the request can't be stored, yet it is sent, since the phone is online.
    phone.databases.isFull = true;
    await cases().createPausedCase(jobCase);
    await until(() => expect(newCases()).toHaveLength(1));
    await until(async () => expect(await phone.app.queue.getQueuedRequests()).toEqual([]));
    phone.databases.isFull = false;
    // Has to go before the restart, or the new app would still learn from it that the job case was
    // already sent. Without it the form is begun a second time and the first case stays open.
    if (reply.includes('lost')) localStorage.removeItem('qlm_user_101_sent_rows');
    restart();
    await until(async () => expect(await phone.app.queue.getQueuedRequests()).toEqual([]));
    entry(TEXT).answer('The door');
    await cases().finishCase(jobCase);
    await until(() => expect(newCases().map(({ status }) => status)).toEqual(statuses));
    // The last case is the submitted one in both variants: the only one, or the second after the
    // open one.
    expect(
      newCases()
        .at(-1)!
        .formCase!.fields.find(({ fieldId }) => fieldId === TEXT)!.value,
    ).toBe('The door');
  });

  it('keeps the entries that were saved when the next ones found no room and the app has died', async () => {
    phone.isOnline = false;
    await cases().createPausedCase(jobCase);
    entry(TEXT).answer('saved');
    expect((await cases().continueCase(jobCase)).isStored()).toBe(true);
    phone.databases.isFull = true;
    entry(TEXT).answer('no room');
    expect((await cases().continueCase(jobCase)).isStored()).toBe(false);

    server.fail({ kind: 'disconnect', route: 'jobcase/*' });
    phone.isOnline = true;
    // The end of the pattern keeps out start and done, so this waits for an attempt to save the
    // entries themselves. Only then is the app killed.
    await until(() => expect(server.requests.some(({ route }) => /^jobcase.\d+$/.test(route))).toBe(true));
    phone.databases.isFull = false;
    restart();
    server.recover();
    // The rebuilt jobCase still contains "no room", but nobody saves it again. What arrives
    // therefore comes from the stored request, which the failed save must not have damaged.
    await until(() => expect(saved()[TEXT]).toBe('saved'));
  });

  it.each(['continueCase', 'finishCase'] as const)(
    'that the server has refused is created anew by %s, with its photo',
    async (step) => {
      // Only the first start is refused; the one that the later step brings about goes through.
      server.fail({ kind: 'refusal', code: 'NOT_ALLOWED', route: 'jobcase/*/start', times: 1 });
      entry(PHOTO).answer(photo('gate'));
      await cases().createPausedCase(jobCase);
      // An empty queue without a new case shows that the refused request was given up and is not
      // repeated.
      await until(async () => expect(await phone.app.queue.getQueuedRequests()).toEqual([]));
      expect(newCases()).toEqual([]);
      await cases()[step](jobCase);
      await until(() => expect(saved()[PHOTO]).toBe('gate'));
      expect(newCases()).toHaveLength(1);
    },
  );

  it('that is given up before the server knows of it is begun and given up there', async () => {
    phone.isOnline = false;
    // Not awaited, so that the abort is requested while the creation is still being stored. The
    // server must nevertheless get the start first, or there would be no case to abort.
    const creation = cases().createPausedCase(jobCase);
    jobCase.aborted = new TaskCaseAbortMessage({ reason: 'No time', notes: 'Alarm' });
    await Promise.all([creation, cases().abortCase(jobCase)]);
    phone.isOnline = true;
    await until(() => expect(newCases()).toMatchObject([{ status: 'undone', reason: 'No time', notes: 'Alarm' }]));
  });
});
