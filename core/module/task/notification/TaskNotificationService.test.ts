import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ScheduleBroker } from 'core/module/schedule/ScheduleBroker';
import type { ReminderRecord } from 'core/module/schedule/ScheduleRecord';
import { startTaskReminders, TaskNotificationService } from 'core/module/task/notification/TaskNotificationService';
import type { Task } from 'core/module/task/Task';
import { HookService } from 'core/utils/HookService';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { ModalService } from 'core/utils/modal/ModalService';
import { Screens } from 'core/utils/navigation/Screens';
import { State } from 'core/utils/navigation/State';
import { NotificationService } from 'core/utils/notifications/NotificationService';
import { service } from 'core/utils/service';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { testStorage } from 'core/utils/storage/testing/storage';
import { restartHeartbeatOnReset } from 'core/utils/timer/NativeTimerService';

@Component({ template: '' })
class AnyScreen {}

const MINUTE = 60_000;

interface Window {
  task: number;
  /** In minutes from the login. */
  remind: number;
  start?: number;
  amount?: number;
}

let shown: string[][];
let closeDialog: () => void;
let notices: string[];

const pass = (minutes: number) => vi.advanceTimersByTimeAsync(minutes * MINUTE);
const execute = (hook: 'RESET_APP' | 'APP_RESUMED' | 'LOGIN_COMPLETE' | 'RESPONSE') =>
  service(HookService).execute(hook);

function remindersOf(windows: Window[]): ReminderRecord {
  const notifications = windows.map(({ task, remind, start = remind + 10, amount = 1 }) => ({
    task_id: task,
    startDiff: start * MINUTE,
    endDiff: (start + 5) * MINUTE,
    notificationDiff: remind * MINUTE,
    amount,
  }));
  const tasks = [...new Set(windows.map(({ task }) => task))].map((id) => ({ id, name: `Job ${id}`, type: 'jobs' }));
  return { tasks, notifications };
}

async function logIn(windows: Window[]): Promise<void> {
  vi.spyOn(service(ScheduleBroker), 'getNotifications').mockResolvedValue(remindersOf(windows));
  execute('LOGIN_COMPLETE');
  await pass(0.05);
}

beforeEach(async () => {
  vi.useFakeTimers();
  [shown, notices] = [[], []];
  TestBed.configureTestingModule({ providers: testStorage({ user: () => ({ id: 7 }) }) });
  service(Screens).register({ START: { component: AnyScreen }, LOGIN: { component: AnyScreen } });
  await service(Screens).go(State.START);
  vi.spyOn(service(ModalService), 'create').mockImplementation(({ scopeParams, fnOnClose }) => {
    shown.push((scopeParams as Task[]).map(({ name }) => name!));
    closeDialog = () => fnOnClose?.();
    return Promise.resolve(undefined);
  });
  vi.spyOn(service(NotificationService), 'show').mockImplementation((_title, text) => {
    notices.push(text!);
    return Promise.resolve();
  });
  startTaskReminders();
  restartHeartbeatOnReset();
});
afterEach(() => {
  execute('RESET_APP');
  vi.useRealTimers();
});

it('Reminders that are due at the login come together, the others in their time, each window once', async () => {
  await logIn([
    { task: 1, remind: -5 },
    { task: 2, remind: -1, amount: 6 },
    { task: 3, remind: 30 },
    { task: 3, remind: -20, start: -2 }, // open already
    { task: 1, remind: 60 },
  ]);
  expect(shown).toEqual([['Job 1', 'Job 2']]);
  expect([...service(TaskNotificationService).oTimers.keys()].sort()).toEqual([1, 3]);
  closeDialog();
  await pass(29.9);
  expect(shown).toHaveLength(1);
  await pass(0.1);
  expect(shown[1]).toEqual(['Job 3']);
  closeDialog();
  await pass(300);
  expect(shown.slice(2)).toEqual([['Job 1']]);
});

it('In the background they are notices, and wait in the dialog', async () => {
  await logIn([1, 2, 3].map((task) => ({ task, remind: 5 })));
  service(HardwareStatus).view.active = false;
  await pass(5);
  service(HardwareStatus).view.active = true;
  expect([shown, notices.map((text) => text.split(',')[0])]).toEqual([[], ['Job 1', 'Job 2', 'Job 3']]);
  const create = vi.mocked(service(ModalService).create);
  execute('APP_RESUMED');
  expect(create).toHaveBeenCalledTimes(1);
  const tasks = create.mock.lastCall![0].scopeParams as Task[];
  expect(tasks.map(({ id }) => id).sort()).toEqual([1, 2, 3]);
  expect(Math.round(tasks[0].occurrence!.timer!.start.sec! / 60)).toBe(10);
});

it('A flood of them is silenced for an hour, and loses none of those that come later', async () => {
  await logIn([0.1, 0.2, 0.3, 0.4, 0.5, 0.6, 10, 75].map((remind, index) => ({ task: index + 1, remind })));
  for (let step = 0; step < 80; step++) {
    await pass(1);
    if (shown.length) closeDialog();
  }
  const names = vi
    .mocked(service(ModalService).create)
    .mock.calls.flatMap(([{ scopeParams }]) => (scopeParams as Task[]).map(({ id }) => id));
  expect(names.sort()).toEqual([1, 2, 3, 4, 5, 8]);
});

it('Who starts the app in a cellar is reminded when he is back, unless his session is over', async () => {
  const lost = new HTTPReject({ status: -1 });
  const load = vi.spyOn(service(ScheduleBroker), 'getNotifications').mockRejectedValue(lost);
  execute('LOGIN_COMPLETE');
  await pass(1);
  execute('RESPONSE'); // the next request is lost again
  await pass(1);
  load.mockResolvedValue(remindersOf([{ task: 1, remind: 5 }]));
  for (let time = 0; time < 2; time++) execute('RESPONSE');
  await pass(5.1);
  expect([load.mock.calls.length, shown]).toEqual([3, [['Job 1']]]);

  load.mockRejectedValue(lost);
  execute('LOGIN_COMPLETE');
  await pass(1);
  execute('RESET_APP');
  execute('RESPONSE');
  expect(load).toHaveBeenCalledTimes(4);
});

it('Nobody is reminded after his session', async () => {
  await logIn([{ task: 1, remind: 5 }]);
  execute('RESET_APP');
  expect(service(TaskNotificationService).oTimers.size).toBe(0);
  await pass(10);
  expect(shown).toEqual([]);
});
