/*
 * Checks how agenda and reminder records become tasks with places, windows and countdowns. One
 * tree of customers, zones and tags feeds both mappings, and the storage is set up for one
 * logged-in user before each test. The DAO and the timers are looked up at each call, because
 * every test has an injector of its own.
 */
import { TestBed } from '@angular/core/testing';
import { ScheduleBroker } from 'core/module/schedule/ScheduleBroker';
import { ScheduleDAO } from 'core/module/schedule/ScheduleDAO';
import type { ReminderRecord } from 'core/module/schedule/ScheduleRecord';
import { Job } from 'core/module/task/job/Job';
import type { Task } from 'core/module/task/Task';
import { Tour } from 'core/module/task/tour/Tour';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';
import { TimerService } from 'core/utils/timer/TimerService';

const MINUTE = 60_000;
const node = (type: string, id: number, name: string, ...children: object[]) => ({ type, id, name, children });
const leaf = (id: number) => node('task', id, `Task ${id}`);

/** Task 1 can be done at two sites, task 2 at two checkpoints of one. */
const tree = [
  node(
    'customer',
    10,
    'Hasselbach',
    node('zone', 11, 'Warehouse', leaf(1), node('tag.blb', 21, 'Gate', leaf(2)), node('tag.gps', 22, 'Yard', leaf(2))),
    node('zone', 12, 'Hall', leaf(1)),
  ),
  node('zone', 13, 'Nobody’s', leaf(3)),
];

const dao = () => service(ScheduleDAO);
const timers = () => service(TimerService).getTimers().length;

beforeEach(() => {
  TestBed.configureTestingModule({ providers: testStorage({ user: () => ({ id: 7 }) }) });
});

it('The agenda tells where each task can be done, and in which windows', () => {
  const window = { startDiff: MINUTE, endDiff: 2 * MINUTE, amount: 1 };
  const [job, tour, other] = dao().mapAgenda({
    tasks: [
      { id: 1, type: 'jobs', occurrences: [window], scheduleRules: [{ amount: 2 }] },
      { id: 2, type: 'tours' },
      { id: 3, type: 'jobs', occurrences: [{ ...window, startDiff: null }] },
    ],
    tree,
  });
  expect([job instanceof Job, tour instanceof Tour]).toEqual([true, true]);
  const [hasselbach, warehouse] = [
    { id: 10, name: 'Hasselbach' },
    { id: 11, name: 'Warehouse' },
  ];
  expect(job.assignment).toEqual({
    zones: [
      { ...warehouse, parent: hasselbach },
      { id: 12, name: 'Hall', parent: hasselbach },
    ],
    checkpoints: [],
  });
  expect(tour.assignment.checkpoints).toEqual([
    { id: 21, name: 'Gate', parent: warehouse },
    { id: 22, name: 'Yard', parent: warehouse },
  ]);
  // Zone 13 stands at the top of the tree, so its parent has neither id nor name; toEqual takes
  // undefined fields for missing ones.
  expect(other.assignment.zones).toEqual([{ id: 13, name: 'Nobody’s', parent: {} }]);
  // 60 000 ms become 60 seconds. The only window of task 3 has no startDiff and is dropped, which
  // leaves no schedule rather than an empty one.
  expect([job.occurrence?.timer?.start.sec, job.scheduleRules?.[0].amount, other.schedule]).toEqual([60, 2, undefined]);
  expect(dao().mapAgenda({})).toEqual([]);

  service(HookService).execute('RESET_APP');
  dao().invalidateZoneSchedule();
  // The one left is the agenda countdown of task 1, the only task here with a usable window.
  expect(timers()).toBe(1); // only those of a site end with it
});

describe('Reminders', () => {
  const reminder = (task_id: number, notificationDiff?: number) => {
    return { task_id, startDiff: 20 * MINUTE, endDiff: 30 * MINUTE, notificationDiff, notification_id: 5 };
  };
  // The reminder for task 9 has no task in the list and must vanish. Those of task 1 come
  // unsorted, and the last has no time of its own.
  const record: ReminderRecord = {
    tasks: [{ id: 1, type: 'jobs' }, { id: 2 }],
    notifications: [reminder(1, 10 * MINUTE), reminder(9, 1), reminder(1, MINUTE), reminder(1)],
    tree,
  };

  it('belong to their tasks, the earliest first', () => {
    const [job, tour] = dao().mapNotifications(record);
    const starts = ({ schedule }: Task) => schedule?.map(({ notification }) => notification?.start);
    // Without a reminder time a window sorts as 0, so it precedes the ones at 1 and 10 minutes.
    expect([starts(job), starts(tour)]).toEqual([[undefined, MINUTE, 10 * MINUTE], undefined]);
  });

  it('that come after the end of the session belong to nobody', async () => {
    // The reply is held back by hand, so that the session can end between request and answer.
    let answer!: (record: ReminderRecord) => void;
    const reply = new Promise<ReminderRecord>((resolve) => (answer = resolve));
    vi.spyOn(service(ScheduleBroker), 'getNotifications').mockReturnValue(reply);
    const loaded = dao().getNotifications();
    service(HookService).execute('RESET_APP');
    answer(record);
    await expect(loaded).rejects.toBeDefined();
    // Mapping the record would have started a countdown for task 1; none may be there.
    expect(timers()).toBe(0);
  });
});
