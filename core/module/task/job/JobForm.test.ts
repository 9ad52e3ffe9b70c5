/*
 * Runs the job form against a development server and follows what was entered through kills,
 * logouts, reloads and failing connections. The typical path is to open the site, show a form,
 * answer fields, then pause, submit or discard it, with a restart or hooks in between, and to
 * compare the open cases of the site, the queue and the records of the server. Failures are set
 * with server.fail and end when the function it returned is called. The helpers look up the
 * current site at each call, because a restart or reload puts other objects in its place.
 */
import { TestBed } from '@angular/core/testing';
import { endWork, GUARD, PATIENCE, restart, startWork } from 'core/module/testing/guardAtWork';
import { OpenWork } from 'core/module/login/OpenWork';
import type { FormCase } from 'core/module/task/form/FormCase';
import { FormCaseDAO } from 'core/module/task/form/FormCaseDAO';
import type { Job } from 'core/module/task/job/Job';
import type { JobCase } from 'core/module/task/job/JobCase';
import { JobDAO } from 'core/module/task/job/JobDAO';
import { JobForm } from 'core/module/task/job/JobForm';
import { JobFormDraftStorage } from 'core/module/task/job/JobFormDraftStorage';
import { TaskHistoryStorage } from 'core/module/task/TaskHistoryStorage';
import { Tour } from 'core/module/task/tour/Tour';
import { TourCase } from 'core/module/task/tour/TourCase';
import { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { ZoneSyncService } from 'core/module/zone/ZoneSyncService';
import { Image } from 'core/utils/camera/Image';
import { HookService } from 'core/utils/HookService';
import { startUnsentChanges, UnsentChanges } from 'core/utils/http/UnsentChanges';
import { service } from 'core/utils/service';
import { Session, type SessionPool } from 'core/utils/storage/session/Session';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { SyncService } from 'core/utils/sync/SyncService';
import { SyncRequestIndexedUserStorage } from 'core/utils/sync/SyncRequestIndexedUserStorage';
import type { DevServer } from 'server/DevServer';

const WAREHOUSE = 11;
const DEFECTS = 405;
const [DATE, TEXT, LAMPS, PHOTO] = [7012, 7017, 7018, 7019];
/**
 * Never settles. As the answer of a mocked syncRequest it keeps a report from ever getting its
 * ticket.
 */
const never = new Promise<never>(() => undefined);

let server: DevServer;

const site = () => service(ZoneDAO).getCurrent()!;
const open = () => service(ZoneDAO).get({ id: WAREHOUSE }, never);
const openCases = ({ jobs }: Zone = site()) => jobs!.cases as JobCase[];
const defects = () => site().jobs!.tasks.find(({ id }) => id === DEFECTS) as Job;
const entry = (formCase: FormCase | undefined, fieldId: number) =>
  formCase!.fieldCases!.find(({ field }) => field!.id === fieldId)!;
/**
 * In the order date, text, lamps, with '' for a value that is null or undefined: ['', 'mine', 5]
 * is a form without a date. The photo is not among them.
 */
const texts = (formCase: FormCase | undefined) => [DATE, TEXT, LAMPS].map((id) => entry(formCase, id).value ?? '');
/**
 * Tests take an empty list as the sign that nothing waits to be sent any more.
 */
const queued = async () =>
  (await service(SyncService).getQueuedRequests()).map(({ options }) => options?.description.type);

/**
 * The injection context lets the constructor use inject(). With isRestored and empty params, the
 * form has to come from what the session has kept.
 */
function show(params: { job?: Job; zone?: Zone; jobCase?: JobCase }, isRestored = false): JobForm {
  const form = TestBed.runInInjectionContext(() => new JobForm());
  form.open(params, isRestored);
  return form;
}

/**
 * The field case takes the value first, then the form is told. A field that the form does not have
 * fails at once, as entry gives undefined for it.
 */
function answer(form: JobForm, fieldId: number, value: string | number | Image | null): void {
  const fieldCase = entry(form.formCase, fieldId);
  fieldCase.answer(value);
  form.update(fieldCase);
}

/** The app was killed with this session, and nobody wants it back. */
async function logInAnew(stored: SessionPool): Promise<void> {
  // The old session is handed over under the id of the guard, and the running one keeps nothing
  // but its token. LOGIN_VALID then brings back the unsent work, which is over when no key with
  // 'unsent' is left in localStorage. The site is opened after that, so that it is loaded with
  // this work already known.
  service(OpenWork).keep({ ...stored, user: { id: GUARD } }, Date.now());
  service(Session).set({ token: service(Session).get()['token'] });
  service(HookService).execute('LOGIN_VALID');
  const isBack = () => expect(Object.keys(localStorage).filter((key) => key.includes('unsent'))).toEqual([]);
  await vi.waitFor(isBack, PATIENCE);
  await open();
}

beforeEach(async () => {
  server = await startWork();
});

afterEach(async () => {
  // Mocks are lifted first, so that the end of the work runs on the real services.
  vi.restoreAllMocks();
  await endWork(server);
});

describe('The form of a job', () => {
  it('that others have begun is gone on with after a kill, and discarded to what it was when it was opened', async () => {
    await open();
    const [jobCase] = openCases();
    const before = texts(jobCase.formCase);
    const form = show({ jobCase });
    // Neither answer is saved with pause, so it is the stored session that has to carry them over
    // the kill.
    answer(form, DATE, null);
    answer(form, TEXT, 'changed');
    await restart();

    const restored = show({}, true);
    // Another object than before the restart: the values below were read from storage, and not
    // left over in memory.
    expect(restored.formCase).not.toBe(jobCase.formCase);
    expect([entry(restored.formCase, DATE).value, entry(restored.formCase, TEXT).value]).toEqual([null, 'changed']);
    restored.discard();
    restored.close();
    await restart();
    expect(texts(openCases()[0].formCase)).toEqual(before);
    // The key under which JobCaseSessionStorage keeps the form that is being filled in. Discarding
    // has to free it, and to send nothing.
    expect(site()._cases['jobcase']).toBeUndefined();
    expect(await queued()).toEqual([]);
  });

  it('gives way to an earlier one, comes back when that is discarded, and is emptied where that is empty', async () => {
    await open();
    const first = show({ job: defects() });
    answer(first, TEXT, 'mine');
    answer(first, LAMPS, 5);
    await first.pause();
    first.close();
    const jobCase = openCases().at(-1)!;
    // Pausing already counts the job as processed, and puts the case at the end of the list with
    // its job attached.
    expect([defects().isProcessed(), jobCase.task]).toEqual([true, defects()]);

    // Case 4902 is the source here, and is found again below as copiedFrom in what the server
    // received.
    const takeOver = async (form: JobForm) => {
      const earlier = await form.listEarlier(never);
      form.takeOver(earlier.find(({ id }) => id === 4902)!.formCase!);
    };
    const second = show({ job: defects(), jobCase });
    expect(second.canTakeOver).toBe(true);
    await takeOver(second);
    await restart();
    // The takeover itself survives the restart. Discarding it afterwards goes back to the form as
    // it was paused, with 'mine' and 5.
    const restored = show({}, true);
    expect(entry(restored.formCase, TEXT).value).toMatch(/^Tor 2/);
    restored.discard();
    restored.close();
    expect(texts(openCases().at(-1)!.formCase)).toEqual(['', 'mine', 5]);

    const third = show({ job: defects(), jobCase: openCases().at(-1) });
    await takeOver(third);
    expect(await third.submit()).toBe('FORM_CLOSED');
    third.close();
    // The submitted form has left the list, and the one that others had begun remains.
    expect(openCases()).toHaveLength(1);
    const sent = () => server.company.jobCases.at(-1)!;
    await vi.waitFor(() => expect(sent().status).toBe('done'), PATIENCE);
    expect(sent().copiedFrom).toBe(4902);
    const value = (id: number) => sent().formCase!.fields.find(({ fieldId }) => fieldId === id)!.value;
    // The lamps were 5 before the takeover. The earlier form has no value there, so the server
    // must get none instead of the old 5.
    expect([value(TEXT), value(LAMPS)]).toEqual([expect.stringMatching(/^Tor 2/), undefined]);
  });

  it.each([
    ['the session has expired', ['BEFORE_LOGOUT', 'RESET_APP']],
    ['another site was opened', ['ZONE_EXIT']],
  ])('is kept with its photo when %s, and only when something was entered', async (_why, hooks) => {
    await open();
    // Without a connection the requests stay in the queue, where they can be counted.
    server.fail({ kind: 'disconnect' });
    // Two forms of the same job, of which the second alone gets an answer. One start and one image
    // in the queue mean that the untouched form has left nothing.
    const [untouched, form] = [show({ job: defects() }), show({ job: defects() })];
    answer(form, PHOTO, new Image({ path: 'file:///1.jpg' }));
    for (const one of [untouched, form]) one.keep();
    for (const hook of hooks) service(HookService).execute(hook, site());
    for (const one of [untouched, form]) one.close();
    await vi.waitFor(async () => {
      // He logs in again, until what was on its way to the queue is there.
      if (hooks.includes('RESET_APP')) service(HookService).execute('LOGIN_VALID');
      expect(await queued()).toEqual(['SYNC_JOB_START', 'FORMFIELD_IMAGE_UPLOAD']);
    }, PATIENCE);
  });
});

it('A form goes to the site whose list has shown its job, and to a tour only from there', async () => {
  await open();
  site()._cases['tourcase'] = new TourCase({ task: new Tour({ id: 301 }) }); // left when the app died
  // The form names zone 12 while site 11 is the current one, with a tour case left in it. The
  // report has to carry 12, and no tourId.
  await show({ job: defects(), zone: new Zone({ id: 12 }) }).submit();
  const sent = () => server.requests.find(({ route }) => route.startsWith('jobcase/'))?.body;
  await vi.waitFor(() => expect(sent()).toMatchObject({ zoneId: 12 }), PATIENCE);
  expect(sent()).not.toHaveProperty('tourId');
});

it('A form that was saved or submitted stays so when its site is loaded before the server knows of it', async () => {
  // With the sync replaced by one that does nothing, it can not alter the site between the steps.
  vi.spyOn(service(ZoneSyncService), 'sync').mockResolvedValue();
  const reload = async () => {
    await service(ZoneDAO).unsetCurrent();
    await open();
  };
  await open();
  // Every request to this route is refused until mend is called, so the server keeps its old state
  // of the form throughout the reloads.
  const mend = server.fail({ kind: 'status', status: 500, route: 'jobcase/*' });
  const saved = show({ jobCase: openCases()[0] });
  answer(saved, TEXT, 'new');
  await saved.pause();
  saved.close();
  // Loaded anew once in the running app and once after a restart: the saved text has to outlast
  // both.
  await reload();
  await restart();
  await reload();
  expect(texts(openCases()[0].formCase)).toContain('new');

  const submitted = show({ jobCase: openCases()[0] });
  answer(submitted, LAMPS, 9);
  await submitted.submit();
  submitted.close();
  await reload();
  // For the server case 4903 is still open, as nothing got through. Listing it again would ask for
  // a form that was already submitted.
  expect(openCases()).toEqual([]);
  mend();
  const sent = () => server.company.jobCases.find(({ id }) => id === 4903)!;
  const value = (id: number) => sent().formCase!.fields.find(({ fieldId }) => fieldId === id)!.value;
  service(HookService).execute('LOGIN_VALID'); // without the pause after a failure
  // The text comes from the pause and the lamps from the later submit: the second request must not
  // cost the first its change.
  await vi.waitFor(() => expect([sent().status, value(TEXT), value(LAMPS)]).toEqual(['done', 'new', 9]), PATIENCE);
});

it('What was entered and not saved waits for its user when his session is not restored', async () => {
  // The age moves the time of the old session into the past. All but the token is dropped from the
  // running one, so that entries have to come back by way of OpenWork.
  const loseSession = async (age = 0) => {
    const stored = await service(SessionSerializer).read();
    service(OpenWork).keep({ ...stored, user: { id: GUARD } }, Date.now() - age);
    service(Session).set({ token: service(Session).get()['token'] });
    await open();
  };
  await open();
  const begun = show({ job: defects() });
  answer(begun, TEXT, 'mine');
  answer(begun, PHOTO, new Image({ path: 'file:///1.jpg' }));
  await loseSession();
  // A draft belongs to its user: under the next id there is none.
  expect(new JobFormDraftStorage(GUARD + 1).get()).toBeUndefined();
  // The draft came from a new form of the job, so it must not slip into the case that others have
  // begun. Opening the job without a case brings it back, photo included.
  expect(texts(show({ jobCase: openCases()[0] }).formCase)).not.toContain('mine');
  const { formCase } = show({ job: defects() });
  expect(texts(formCase)).toEqual(['', 'mine', '']);
  expect(entry(formCase, PHOTO).value).toEqual(expect.any(Image));
  expect(formCase!.isEdited()).toBe(true);
  // The form before has used up the draft, so the next one of the same job begins empty.
  expect(texts(show({ job: defects() }).formCase)).toEqual(['', '', '']);

  // Somebody else has gone on with it meanwhile.
  const shared = show({ jobCase: openCases()[0] });
  answer(shared, DATE, null);
  answer(shared, TEXT, 'changed');
  const { fields } = server.company.jobCases.find(({ id }) => id === 4903)!.formCase!;
  fields.find(({ fieldId }) => fieldId === LAMPS)!.value = 7;
  await loseSession();
  show({ jobCase: openCases()[0] });
  await restart();
  // Merged field by field: the emptied date and 'changed' are his own, while the lamps, which he
  // did not touch, take the 7 from the server.
  expect(texts(show({}, true).formCase)).toEqual(['', 'changed', 7]);

  answer(show({ job: defects() }), TEXT, 'yesterday');
  // After 13 hours the draft is not offered any more, and the form begins empty.
  await loseSession(13 * 60 * 60 * 1000);
  expect(texts(show({ job: defects() }).formCase)).toEqual(['', '', '']);
});

it('Later entries of a form that was begun here wait for its user, also when the server has got to know it', async () => {
  vi.spyOn(service(ZoneSyncService), 'sync').mockResolvedValue();
  startUnsentChanges();
  // Emptied, so that the form begun below is the single open case.
  server.company.jobCases.length = 0;
  const mend = server.fail({ kind: 'disconnect', route: 'jobcase/*/start' });
  await open();
  const begun = show({ job: defects() });
  answer(begun, TEXT, 'one');
  await begun.pause();
  begun.close();
  await restart(); // the site is stored by now
  // Entered after the pause and not saved, so this 2 is in the session and in no request.
  answer(show({ jobCase: openCases()[0] }), LAMPS, 2);

  // In the first round the start still waits, and the case has no id. In the second it has
  // arrived, and the case comes with the id of the server. The late 2 has to return both times.
  for (const isKnown of [false, true]) {
    if (isKnown) {
      mend();
      await vi.waitFor(async () => expect(await queued()).toEqual([]), PATIENCE);
    }
    expect(server.company.jobCases).toHaveLength(isKnown ? 1 : 0);
    await logInAnew(await service(SessionSerializer).read());
    expect(openCases().map(({ id }) => id !== undefined)).toEqual([isKnown]);
    expect(texts(show({ jobCase: openCases()[0] }).formCase)).toEqual(['', 'one', 2]);
  }
});

it('What still waits for the server at a logout is shown again after the next login, and then forgotten', async () => {
  vi.spyOn(service(ZoneSyncService), 'sync').mockResolvedValue();
  startUnsentChanges();
  const logOutAndIn = async () => {
    // Each end is followed by a new login, except LOGOUT, after which RESET_APP comes first. The
    // saved form has to outlast all of them in a row.
    for (const end of ['LOGOUT', 'RESET_APP', 'LOGIN_FAILED', 'LOGIN_STARTED'] as const) {
      service(HookService).execute(end);
      if (end === 'LOGOUT') continue;
      service(Session).set({}); // as at the beginning of every login
      service(TokenSessionStorage).setToken(server.sessions.open(GUARD));
      service(HookService).execute('LOGIN_VALID');
      await vi.waitFor(() => expect(Object.keys(localStorage).filter((key) => key.includes('unsent'))).toEqual([]));
    }
    await open();
  };
  await open();
  const mend = server.fail({ kind: 'status', status: 500, route: 'jobcase/*' });
  const saved = show({ jobCase: openCases()[0] });
  answer(saved, TEXT, 'new');
  await saved.pause();
  saved.close();
  await logOutAndIn();
  expect(texts(openCases()[0].formCase)).toContain('new');

  // A login that is given up while the queue is being read.
  service(HookService).execute('RESET_APP');
  service(HookService).execute('LOGIN_VALID');
  // Not awaited yet, so that LOGIN_FAILED falls into the middle of it. Had the interrupted return
  // counted as finished, 'new' would be lost at the next login.
  const comeBack = service(UnsentChanges).comeBack();
  service(HookService).execute('LOGIN_FAILED');
  await comeBack;
  await logOutAndIn();
  expect(texts(openCases()[0].formCase)).toContain('new');

  mend();
  service(HookService).execute('LOGIN_VALID'); // without the pause after a failure
  await vi.waitFor(async () => expect(await queued()).toEqual([]), PATIENCE);
  const sent = server.company.jobCases.find(({ id }) => id === 4903)!;
  sent.formCase!.fields.find(({ fieldId }) => fieldId === TEXT)!.value = 'changed in the office';
  await logOutAndIn();
  // Nothing waits any more, so the kept change has to be gone. Otherwise it would cover the newer
  // text of the office with 'new'.
  expect(texts(openCases()[0].formCase)).toContain('changed in the office');
});

it('A form that was begun here stays as it was left when its site is loaded, whatever the server knows of it', async () => {
  vi.spyOn(service(ZoneSyncService), 'sync').mockResolvedValue();
  const reload = async () => {
    await service(ZoneDAO).unsetCurrent();
    await restart();
    await open();
  };
  const save = async (changes: [number, string | number | Image][]) => {
    // Goes on with the first open case where there is one, and begins a form otherwise. Repeated
    // saves thus land in the same case.
    const jobCase = openCases().at(0);
    const form = show(jobCase ? { jobCase, job: defects() } : { job: defects() });
    for (const [fieldId, value] of changes) answer(form, fieldId, value);
    await form.pause();
    form.close();
  };
  const shown = () => openCases().map(({ formCase }) => texts(formCase));
  server.company.jobCases.length = 0;
  await open();

  const mendFirst = server.fail({ kind: 'disconnect', route: 'jobcase/*/start' });
  await save([[TEXT, 'one']]);
  await reload();
  expect(shown()).toEqual([['', 'one', '']]);
  await save([[LAMPS, 2]]);
  await reload();
  // The server knows nothing of the form so far. Two saves still make one case, with the text of
  // the first and the lamps of the second.
  expect(shown()).toEqual([['', 'one', 2]]);

  // The server gets to know the form, and not what was changed since.
  mendFirst();
  const mend = server.fail({ kind: 'disconnect', route: 'jobcase/*' });
  await vi.waitFor(() => expect(server.company.jobCases).toHaveLength(1), PATIENCE);
  await reload();
  // One case and not two: what the server tells of the form is joined with the one begun here, and
  // the 2 that it has not received yet stays.
  expect(shown()).toEqual([['', 'one', 2]]);
  await save([
    [TEXT, 'two'],
    [PHOTO, new Image({ path: 'file:///1.jpg' })],
  ]);
  await reload();
  expect(shown()).toEqual([['', 'two', 2]]);

  mend();
  const value = (id: number) =>
    server.company.jobCases[0].formCase!.fields.find(({ fieldId }) => fieldId === id)!.value;
  await vi.waitFor(() => expect([value(TEXT), value(LAMPS)]).toEqual(['two', 2]), PATIENCE);
  await vi.waitFor(async () => {
    await reload(); // the answer may still be on its way
    // In the end the case bears the id of the server, and no second one without an id is left
    // beside it.
    expect(openCases().map(({ id }) => id)).toEqual([server.company.jobCases[0].id]);
  }, PATIENCE);
  expect(shown()).toEqual([['', 'two', 2]]);
});

it('What was done when the app was killed is open again as long as its report is not in the queue', async () => {
  await open();
  await restart(); // the site is stored by now
  const plain = site().jobs!.tasks.find((job) => !(job as Job).form)!.id;
  // Looked up by id at each call, since the jobs are other objects after a restart. The first is
  // done directly through JobDAO, the second by submitting its form.
  const jobs = () => [plain, DEFECTS].map((wanted) => site().jobs!.tasks.find(({ id }) => id === wanted) as Job);
  const timesDone = () => jobs().map(({ cases }) => cases?.length ?? 0);
  const finish = () => Promise.all([service(JobDAO).setToDone(jobs()[0], site()), show({ job: defects() }).submit()]);

  // No request gets its ticket. The jobs are done in memory at once, but keepDone goes on waiting
  // and does not reach the history.
  const queue = vi.spyOn(service(SyncService), 'syncRequest').mockReturnValue(never);
  // Not awaited, as it would not come to an end.
  void finish();
  expect(timesDone()).toEqual([1, 1]);
  await restart();
  expect(timesDone()).toEqual([0, 0]);
  expect(jobs().map((job) => service(TaskHistoryStorage).find(job))).toEqual([undefined, undefined]);

  queue.mockRestore();
  await finish();
  await restart();
  // This time finish was awaited, so both reports were in the queue before the restart, and the
  // jobs stay done.
  expect(timesDone()).toEqual([1, 1]);
});

it.each([
  ['paused', 'pause', 'JOB_SAVED_NOTIFICATION_TITLE', 'open'],
  ['submitted', 'submit', 'JOB_DONE_NOTIFICATION_TITLE', 'done'],
] as const)(
  'A form that was %s when the app died, and comes back to the screen, is not sent a second time',
  async (_how, decision, told, status) => {
    await open();
    await restart();
    const form = show({ job: defects() });
    answer(form, TEXT, 'once');
    expect(await form.findSent()).toBeUndefined();
    await restart(); // the form is stored by now
    // The session as it was before the decision. Putting it back later plays an app that died
    // after the form was sent, but before its own state was written.
    const written = await service(SessionSerializer).load();
    const known = server.company.jobCases.length;
    await show({}, true)[decision]();
    await vi.waitFor(async () => expect(await queued()).toEqual([]), PATIENCE);
    // The token is taken from the running session, everything else from the older one, in which
    // the form is still being filled in.
    service(Session).set({ ...written, token: service(Session).get().token });
    service(HookService).execute('LOGIN_VALID');

    const restored = show({}, true);
    expect(entry(restored.formCase, TEXT).value).toBe('once');
    expect(await restored.findSent()).toBe(told);
    // The case that others have begun is listed in any case. A paused form comes beside it, which
    // makes 2, and a submitted one does not.
    expect([defects().isProcessed(), openCases().length]).toEqual([true, status === 'open' ? 2 : 1]);
    restored.close();
    await vi.waitFor(async () => expect(await queued()).toEqual([]), PATIENCE);
    // Exactly one case more than before: a second sending would make the list longer and fail
    // here.
    expect(server.company.jobCases.slice(known)).toMatchObject([{ status }]);
  },
);

it.each([
  ['paused', 'pause', 'JOB_SAVED_NOTIFICATION_TITLE', 'open'],
  ['submitted', 'submit', 'JOB_DONE_NOTIFICATION_TITLE', 'done'],
] as const)(
  'A form that was %s when the app died, and whose session is not restored, is not sent a second time',
  async (_how, decision, told, status) => {
    startUnsentChanges();
    await open();
    await restart();
    answer(show({ job: defects() }), TEXT, 'once');
    // Read before the decision, as above, but handed over by logInAnew. The form therefore comes
    // back as a draft of the job and not as a restored form.
    const stored = await service(SessionSerializer).read();
    const known = server.company.jobCases.length;
    await show({}, true)[decision]();
    await vi.waitFor(async () => expect(await queued()).toEqual([]), PATIENCE);

    await logInAnew(stored);
    const draft = show({ job: defects() });
    expect([draft.isDraft, await draft.findSent()]).toEqual([true, told]);
    expect(openCases()).toHaveLength(status === 'open' ? 2 : 1);
    draft.close();
    // Closing the draft that was found to be sent has used it up, so its text is not offered
    // again.
    expect(texts(show({ job: defects() }).formCase)).toEqual(['', '', '']);
    await vi.waitFor(async () => expect(await queued()).toEqual([]), PATIENCE);
    expect(server.company.jobCases.slice(known)).toMatchObject([{ status }]);
  },
);

it('What was done in its window is not to be done again when its site is loaded before the server knows', async () => {
  vi.spyOn(service(ZoneSyncService), 'sync').mockResolvedValue();
  const [once, twice] = [1, 2].map((amount) => {
    // Copies of the job under the ids 451 and 452, without a form. Their windows last a whole day
    // and follow each other without a gap; the first has to be done once in each, the second
    // twice.
    const job = { ...server.company.jobs.find(({ id }) => id === DEFECTS)!, id: 450 + amount, formId: undefined };
    server.company.jobs.push({ ...job, schedule: { everyMinutes: 1440, openMinutes: 1440, amount } });
    return job.id;
  });
  const find = (wanted: number) => site().jobs!.tasks.find(({ id }) => id === wanted) as Job;
  const reload = async () => {
    await service(ZoneDAO).unsetCurrent();
    await restart();
    await open();
    return [once, twice].map((id) => [
      site().jobs!.available.all.includes(find(id)),
      find(id).occurrence?.cases?.length,
    ]);
  };
  await open();
  const mend = server.fail({ kind: 'disconnect', route: 'jobcase/*/done' });
  for (const id of [once, twice]) await service(JobDAO).setToDone(find(id), site());
  // The first one waits for its next window.
  const expected = [
    [false, 0],
    [true, 1],
  ];
  // The first job is not available, and its occurrence is the next window with 0 cases. The second
  // stays available with 1 of 2.
  expect(await reload()).toEqual(expected);
  mend();
  const isKnown = (id: number) => server.company.jobCases.some(({ jobId }) => jobId === id);
  await vi.waitFor(() => expect([once, twice].every(isKnown)).toBe(true), PATIENCE);
  // The same once the server tells of the jobs itself: addUnsentMarks raises a window to its count
  // and does not add to it, so a count of 1 beside 1 known case changes nothing.
  expect(await reload()).toEqual(expected);
});

it('On a full phone nobody reads that his form is saved', async () => {
  await open();
  vi.spyOn(SyncRequestIndexedUserStorage.prototype, 'add').mockRejectedValue(new Error('database or disk is full'));
  // The request could not be stored, so pause must not give the title that tells of a saved form.
  expect(await show({ job: defects() }).pause()).toBeUndefined();
  vi.restoreAllMocks();
  expect(await show({ job: defects() }).pause()).toBe('JOB_SAVED_NOTIFICATION_TITLE');
});

it('A site opens also when one of its open forms is broken', async () => {
  const [good] = server.company.jobCases.filter(({ status }) => status === 'open');
  // A second open case of the same form. The mapping fails for the first call alone, so this one
  // has to be listed although the other is dropped.
  server.company.jobCases.push({ ...good, id: 4904 });
  vi.spyOn(service(FormCaseDAO), 'map').mockImplementationOnce(() => {
    throw new Error('A damaged form');
  });
  await open();
  expect(openCases().map(({ id }) => id)).toEqual([4904]);
});

describe('An open form whose job is gone', () => {
  const abandoned = () => server.company.jobCases.find(({ id }) => id === 4903)!;

  beforeEach(() => {
    // With its job moved to site 12, case 4903 stays open at a site that no longer lists the job.
    server.company.jobs.find(({ id }) => id === DEFECTS)!.zoneId = 12;
  });

  it('is given up in the name of whoever opens the site', async () => {
    await open();
    await vi.waitFor(() => expect(abandoned().status).toBe('undone'), PATIENCE);
    expect([abandoned().reason, abandoned().notes]).toEqual([
      'Other reason.',
      'The form entry was automatically canceled.',
    ]);
  });

  it('stays when the jobs of the site could not be understood', async () => {
    // mapJobsOfZone catches this and gives an empty bucket. No job is found then either, but
    // because of the failure, so the form must not be given up for it.
    vi.spyOn(service(JobDAO), 'map').mockImplementationOnce(() => {
      throw new Error('A damaged job');
    });
    await open();
    expect(openCases()).toEqual([]);
    expect(await queued()).toEqual([]);
    expect(abandoned().status).toBe('open');
  });
});
