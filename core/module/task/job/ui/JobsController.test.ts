import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { Occurrence } from 'core/module/schedule/Occurrence';
import { Form } from 'core/module/task/form/Form';
import { Job } from 'core/module/task/job/Job';
import { JobBroker } from 'core/module/task/job/JobBroker';
import { JobCase } from 'core/module/task/job/JobCase';
import { JobCaseDAO } from 'core/module/task/job/JobCaseDAO';
import { JobsController, type JobsParams } from 'core/module/task/job/ui/JobsController';
import { TaskBucket } from 'core/module/task/TaskBucket';
import { TaskCaseAbortMessage } from 'core/module/task/TaskCaseAbortMessage';
import { TaskHistoryStorage } from 'core/module/task/TaskHistoryStorage';
import { TaskNotDoneDialog } from 'core/module/task/ui/tasks/task/abortDialog/TaskNotDoneDialog';
import { User } from 'core/module/user/User';
import { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { HookService } from 'core/utils/HookService';
import { Screens } from 'core/utils/navigation/Screens';
import type { Direction, ScreenParams } from 'core/utils/navigation/ScreenState';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { NFCService } from 'core/utils/nfc/NFCService';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';

@Component({ template: '' })
class AnyScreen {}

const CHECKPOINT = { type: 'CheckPoint' } as const;
const bucket = (tasks: Job[], label: Partial<TaskBucket['label']> = {}) =>
  new TaskBucket({ tasks, label: { ...label } });
const later = () => new Job({ schedule: [new Occurrence({ start: 60_000, end: 120_000, amount: 1 })] });
const over = () => new Job({ schedule: [new Occurrence({ start: -60_000, end: -30_000, amount: 1 })] });

let scans: string[];
let screen: JobsController;
let hasFormsModule: boolean;
let isStored: boolean;

const current = () => service(Screens).current?.name;
const settled = () => vi.advanceTimersByTimeAsync(1000);
const isScanned = async () => {
  await settled();
  scans = [];
  service(NFCService).onTagScanned('tag 22');
  return scans.length > 0;
};

async function enter(params: JobsParams, direction: Direction = 'forward'): Promise<void> {
  const goingBack = direction === 'back';
  const change = service(StateService).go(State.ZONE_JOBS, params as ScreenParams, { fast: true, goingBack });
  await settled();
  await change;
  screen = TestBed.runInInjectionContext(() => new JobsController());
  screen.beforeEnter();
  screen.afterEnter(direction);
}

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  hasFormsModule = isStored = true;
  const zone = new Zone({ id: 11 });
  const zones = { getCurrent: () => zone, update: () => Promise.resolve() };
  const take = () => Promise.resolve({ isStored: () => isStored });
  TestBed.configureTestingModule({
    providers: [
      ...testStorage({ user: () => ({ id: 7 }) }),
      { provide: CURRENT_ZONE, useValue: zones },
      { provide: DeviceDAO, useValue: { getSettings: () => ({ hasFormsModule }) } },
      { provide: JobBroker, useValue: { setToDone: take, setToNotDone: take } },
      { provide: ZoneDAO, useValue: zones },
    ],
  });
  const screens = [State.ZONE, State.ZONE_JOBS, State.ZONE_JOB_FORM];
  service(Screens).register(Object.fromEntries(screens.map((name) => [name, { component: AnyScreen }])));
  service(HookService).register('NFC_SCAN', (id: string) => scans.push(id));
});
afterEach(() => {
  screen.beforeLeave();
  screen.afterLeave();
  vi.useRealTimers();
});

describe('The list of jobs', () => {
  it('keeps its first part, and those of the others where something can be done', async () => {
    const [main, gate, yard] = [bucket([over()]), bucket([new Job()], CHECKPOINT), bucket([later()], CHECKPOINT)];
    const empty = new TaskBucket({ cases: [new JobCase()] });
    await enter({ jobs: [main, empty, gate, bucket([over()], CHECKPOINT), yard] });
    expect(screen.buckets).toEqual([main, gate, yard]);
    expect(screen.buckets.map(({ label }) => label.divider)).toEqual([undefined, 'CHECKPOINT_JOBS', undefined]);
    await enter({ jobs: [main] });
    expect(screen.buckets).toEqual([]);
    await enter({});
    expect(screen.buckets).toEqual([]);
  });

  it('is left when nothing remains to be done; a second tap does nothing', async () => {
    const [first, second] = [new Job({ id: 1 }), new Job({ id: 2 })];
    await enter({ zoneId: 11, jobs: [bucket([first, second])] });
    for (let tap = 0; tap < 2; tap++) void screen.execute(first);
    await settled();
    expect([first.cases?.length, current()]).toEqual([1, State.ZONE_JOBS]);
    void screen.execute(second);
    await settled();
    expect(current()).toBe(State.ZONE);
  });
});

it('On a full phone nobody reads that his job is reported', async () => {
  const told: string[] = [];
  service(HookService).register('TOAST', (text: string) => told.push(text));
  const [first, second] = [new Job({ id: 1 }), new Job({ id: 2 })];
  await enter({ jobs: [bucket([first, second, new Job({ id: 3 })])] });
  isStored = false;
  void screen.execute(first);
  await settled();
  expect([first.isProcessed(), told]).toEqual([true, []]);
  isStored = true;
  void screen.execute(second);
  await settled();
  expect(told).toHaveLength(1);
});

it('A form that was begun and given up does not count as done, unless a colleague began it or another is open', async () => {
  const history = service(TaskHistoryStorage);
  const job = new Job({ id: 1 });
  job.setToDone(); // as its start counts
  history.add(job);
  vi.spyOn(service(TaskNotDoneDialog), 'open').mockResolvedValue(new TaskCaseAbortMessage());
  vi.spyOn(service(JobCaseDAO), 'abortCase').mockResolvedValue({ isStored: () => true } as RequestTicket);
  await enter({ jobs: [bucket([job, new Job({ id: 2 })])] });
  const readsNotDone = async (userId: number) => {
    void screen.abort(job, new JobCase({ task: job, user: new User({ id: userId }) }));
    await settled();
    return [job.cases, history.find(job)].map((cases) => !!cases?.[0].aborted);
  };
  expect(await readsNotDone(8)).toEqual([false, false]);
  screen.buckets[0].cases = [new JobCase({ task: job, user: new User({ id: 7 }) })];
  expect(await readsNotDone(7)).toEqual([false, false]);
  screen.buckets[0].cases = [];
  job.cases = undefined; // as in a window that is open
  expect(await readsNotDone(7)).toEqual([true, true]);
});

describe('At a checkpoint', () => {
  const checkpoint = new Tag({ id: 21 });
  const done = (more?: Partial<Job>) => {
    const job = new Job({ id: 1, required: true, ...more });
    job.setToDone();
    return job;
  };

  it('required jobs are done again at each visit, before the next scan and before the list is left', async () => {
    const job = done();
    const jobs = [bucket([job, new Job({ id: 2 })], CHECKPOINT)];
    await enter({ jobs, checkpoint });
    expect(job.isProcessed()).toBe(false);
    service(NFCService).unlock(); // as a wait popup does at its end
    expect(await isScanned()).toBe(false);
    screen.checkRequiredJobs();
    await settled();
    expect([service(PopupService).open.length, current()]).toEqual([1, State.ZONE_JOBS]);
    service(PopupService).closeAll();

    void screen.execute(job);
    await settled();
    expect(await isScanned()).toBe(true);
    await enter(service(Screens).params, 'back'); // from a form
    expect(job.isProcessed()).toBe(true);
    service(StateService).direction = undefined; // the app was killed here
    screen.afterEnter('forward');
    expect(job.isProcessed()).toBe(true);
    screen.checkRequiredJobs();
    await settled();
    expect(current()).toBe(State.ZONE);
  });

  it('a single form opens by itself, and keeps nobody whose phone cannot fill it in', async () => {
    const job = done({ form: new Form({ id: 7 }) });
    await enter({ jobs: [bucket([job], CHECKPOINT)], checkpoint });
    await settled();
    expect(current()).toBe(State.ZONE_JOB_FORM);
    expect(service(Screens).params).toMatchObject({ zoneId: 11, jobId: 1, job, checkpoint });

    hasFormsModule = false;
    await enter({ jobs: [bucket([job], CHECKPOINT)], checkpoint });
    await settled();
    expect(current()).toBe(State.ZONE_JOBS);
    screen.checkRequiredJobs();
    await settled();
    expect(current()).toBe(State.ZONE);
  });
});
