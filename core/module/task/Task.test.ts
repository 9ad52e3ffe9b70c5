import { Occurrence } from 'core/module/schedule/Occurrence';
import { ShiftCase } from 'core/module/shifts/ShiftCase';
import { Job } from 'core/module/task/job/Job';
import { TaskBucket } from 'core/module/task/TaskBucket';
import { TaskHistoryStorage } from 'core/module/task/TaskHistoryStorage';
import { User } from 'core/module/user/User';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { CURRENT_USER } from 'core/utils/tokens/CURRENT_USER';
import { TestBed } from '@angular/core/testing';

const MINUTE = 60_000;
const window = (start: number, end: number, more?: Partial<Occurrence>) =>
  new Occurrence({ start: start * MINUTE, end: end * MINUTE, amount: 1, ...more });

let updates: number;
const pass = (minutes: number) => {
  vi.setSystemTime(Date.now() + minutes * MINUTE);
  service(HookService).execute('TICK');
};

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  TestBed.configureTestingModule({
    providers: [{ provide: CURRENT_USER, useValue: { getCurrent: () => new User({ id: 7 }) } }],
  });
  updates = 0;
  service(HookService).register('TASK_SCHEDULE_UPDATE', () => updates++);
});
afterEach(() => {
  vi.useRealTimers();
});

describe('A task that is due in windows', () => {
  const state = ({ occurrence }: Job) => occurrence?.timer?.state;

  it('opens and closes with them, and moves on to the next', () => {
    const [first, second] = [window(5, 15), window(60, 70)];
    const job = new Job({ schedule: [first, second] });
    expect([state(job), updates]).toEqual(['not_started', 1]);
    pass(5);
    expect([state(job), updates]).toEqual(['started', 2]);
    pass(10);
    expect([job.occurrence, job.prevOccurrence, state(job)]).toEqual([second, first, 'not_started']);
    pass(60);
    expect([job.schedule, job.occurrence, state(job)]).toEqual([undefined, second, 'expired']);
  });

  it('is done for a window when it was done as often as it should', () => {
    const job = new Job({ schedule: [window(-5, 15, { amount: 2 }), window(60, 70)] });
    const first = job.occurrence!;
    job.setToDone();
    expect([job.occurrence, job.isProcessed()]).toEqual([first, false]);
    job.setToNotDone('Locked', 'Nobody there');
    expect(job.occurrence).not.toBe(first);
    expect(job.cases).toMatchObject([{ aborted: { reason: 'Locked', notes: 'Nobody there' } }, { aborted: undefined }]);
  });

  it('is still to be done in the next window when a form has outlasted the last one', () => {
    const [first, second] = [window(-5, 15), window(60, 70)];
    const job = new Job({ schedule: [first, second] });
    pass(20);
    job.setToDone();
    expect([job.occurrence, state(job), job.cases?.length]).toEqual([second, 'not_started', 1]);
    pass(45);
    expect(new TaskBucket({ tasks: [job] }).available.started).toEqual([job]);
  });

  it('stays done after its last window, also when the session had stored it as open', () => {
    const job = new Job({ schedule: [window(-5, 15)] });
    job.setToDone();
    job.occurrence!.timer!.state = 'started';
    const bucket = new TaskBucket({ tasks: [job] });
    for (let time = 0; time < 2; time++) bucket.update();
    expect([bucket.available.all, job.cases?.length]).toEqual([[], 1]);
    job.initTimer();
    bucket.update();
    expect(bucket.notAvailable.expired).toEqual([job]);
  });

  it('is over when others have done it in its last window', () => {
    const job = new Job({ schedule: [window(-5, 15, { cases: [new Job().newCase()] })] });
    expect([state(job), new TaskBucket({ tasks: [job] }).available.all]).toEqual(['expired', []]);
  });

  it('skips windows that were over before they could be armed', () => {
    const job = new Job({ schedule: [window(-30, -20), window(-10, -5), window(10, 20)] });
    expect([state(job), job.schedule?.length]).toEqual(['not_started', 1]);
  });

  it('is reported to the server only some seconds after its window has opened', () => {
    const allowed = (second: number) => {
      const occurrence = new Occurrence({ timer: { start: { sec: -second } } as Occurrence['timer'] });
      const stamp = occurrence.calculateAllowedSyncTimestamp();
      return stamp && stamp - Date.now();
    };
    expect([-3, 0, 4, 5].map(allowed)).toEqual([undefined, 5000, 1000, undefined]);
  });
});

it('Tasks are listed by what can be done now, the most urgent first', () => {
  const task = (name: string, ...schedule: Occurrence[]) =>
    new Job({ name, schedule: schedule.length ? schedule : undefined });
  const done = task('done', window(-5, 10, { amount: 1, cases: [] }));
  done.occurrence!.cases = done.cases = [done.newCase()];
  const bucket = new TaskBucket({
    tasks: [
      task('b'),
      task('ends late', window(-5, 60)),
      task('ends soon', window(-5, 10)),
      task('a'),
      task('Z'),
      done,
      task('later', window(90, 100)),
      task('next', window(30, 40)),
      task('over', window(-20, -10)),
    ],
  });
  const names = (list: { name?: string }[]) => list.map(({ name }) => name);
  const { available, notAvailable } = bucket;
  expect(names(available.always)).toEqual(['Z', 'a', 'b']);
  expect(names(available.started)).toEqual(['ends soon', 'ends late']);
  expect(names(available.all)).toEqual(['b', 'ends late', 'ends soon', 'a', 'Z']);
  expect(names(notAvailable.notStarted)).toEqual(['next', 'later']);
  expect(names(notAvailable.expired)).toEqual(['over']);
  const { all } = available;
  bucket.tasks = [];
  bucket.update();
  expect(all).toEqual([]);
});

it('What a user has done is known for eight hours, the three latest times', () => {
  const [job, other] = [new Job({ id: 1 }), new Job({ id: 2 })];
  const history = service(TaskHistoryStorage);
  for (let time = 0; time < 4; time++) job.setToDone();
  job.setToNotDone('Locked');
  history.add(job);
  const found = history.find(new Job({ id: 1 }))!;
  expect(found.map(({ aborted }) => !!aborted)).toEqual([true, false, false]);
  expect(found[0].timestamp).toBe(job.cases![0].timestamp);

  pass(8 * 60);
  expect(history.find(job)).toBeUndefined();
  other.setToDone();
  history.add(other);
  expect(Object.keys(history.get()!)).toEqual(['2']);
});

it('A task knows the shifts that it belongs to', () => {
  const task = { id: 1, name: 'Lock the gate', assignment: { zones: [] } };
  const [mine, others] = [new ShiftCase(), new ShiftCase()];
  mine.shift = { jobs: [task], tours: [task] } as unknown as ShiftCase['shift'];
  const job = new Job({ id: 1 });
  job.applyShiftCases([others, mine]);
  expect(job.shiftCases).toEqual([mine, mine]);
});
