import { Injectable, inject } from '@angular/core';
import { Occurrence } from 'core/module/schedule/Occurrence';
import { ScheduleDAO } from 'core/module/schedule/ScheduleDAO';
import { Job } from 'core/module/task/job/Job';
import { TaskNotificationDialog } from 'core/module/task/notification/ui/TaskNotificationDialog';
import type { Task } from 'core/module/task/Task';
import type { TaskBucket } from 'core/module/task/TaskBucket';
import { Tour } from 'core/module/task/tour/Tour';
import * as _ from 'core/utils/_';
import { AudioService } from 'core/utils/audio/AudioService';
import { HookService } from 'core/utils/HookService';
import { CurrentLogin } from 'core/utils/http/CurrentLogin';
import { isUnanswered } from 'core/utils/http/isUnanswered';
import { onNextAnswer } from 'core/utils/http/onNextAnswer';
import { Log } from 'core/utils/log/Log';
import { StateService } from 'core/utils/navigation/StateService';
import { NotificationService } from 'core/utils/notifications/NotificationService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { service } from 'core/utils/service';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { CoolDownService } from 'core/utils/time/CoolDownService';
import { Time } from 'core/utils/time/Time';
import type { NativeTimer } from 'core/utils/timer/NativeTimer';
import { NativeTimerService } from 'core/utils/timer/NativeTimerService';
import { ScheduleType } from 'core/utils/timer/ScheduleType';
import { TimerService } from 'core/utils/timer/TimerService';
import { translate } from 'core/utils/translation/translate';

/** A window of which the user is to be told before it opens. */
interface Reminder {
  task: Task;
  window: Occurrence;
}

const COOL_DOWN = 'taskNotification';
const SILENCE_MS = 60 * 60_000;
const MOST_ALERTS = 5;
const ALERTS_WITHIN_MS = 60_000;

/** What is due so soon comes in one alert, a moment later. */
const AT_ONCE_MS = 2000;
const GROUP_AFTER_MS = 1000;

/** Reminds the user of jobs and tours before they can be done, also while the phone is in his pocket. */
@Injectable({ providedIn: 'root' })
export class TaskNotificationService {
  /** By the id of the task: its next reminder. */
  readonly oTimers = new Map<number, NativeTimer>();
  private readonly audio = inject(AudioService);
  private readonly coolDown = inject(CoolDownService);
  private readonly dialog = inject(TaskNotificationDialog);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly login = inject(CurrentLogin);
  private readonly nativeTimers = inject(NativeTimerService);
  private readonly notifications = inject(NotificationService);
  private readonly schedules = inject(ScheduleDAO);
  private readonly states = inject(StateService);
  private readonly status = inject(HardwareStatus);
  private readonly time = inject(Time);
  private readonly timers = inject(TimerService);
  private readonly vibration = inject(VibrationService);
  private group?: ReturnType<typeof setTimeout>;

  constructor() {
    this.coolDown.addCoolDownConfig(COOL_DOWN, SILENCE_MS, MOST_ALERTS, ALERTS_WITHIN_MS);
  }

  /** For each login. A session that is restored in a cellar has them when the server answers again. */
  async start(): Promise<void> {
    const login = this.login.id;
    try {
      this.feed(await this.schedules.getNotifications());
    } catch (error) {
      void this.log.warn('No reminders of tasks', error);
      if (isUnanswered(error) && login === this.login.id) onNextAnswer(() => void this.start());
    }
  }

  /** The phone's own timers end with the session. */
  stop(): void {
    clearTimeout(this.group);
    this.timers.remove(ScheduleType.NOTIFICATION);
    this.timers.remove(ScheduleType.NOTIFICATION_DETAILS);
    this.oTimers.clear();
  }

  /** Arms the next reminder of every task anew. */
  private feed(bucket: TaskBucket): void {
    const due: Reminder[] = [];
    this.timers.together(() => {
      for (const task of bucket.tasks) {
        const window = nextReminded(task);
        if (!window) continue;
        const ms = window.notification!.start! - ageOf(task);
        if (ms < AT_ONCE_MS) due.push({ task, window });
        else this.arm({ task, window }, ms, bucket);
      }
    });
    clearTimeout(this.group);
    if (due.length) this.group = setTimeout(() => this.alert(due, bucket), GROUP_AFTER_MS);
  }

  private arm(reminder: Reminder, ms: number, bucket: TaskBucket): void {
    const id = reminder.task.id!;
    const alert = () => {
      this.oTimers.delete(id);
      this.alert([reminder], bucket);
    };
    void this.nativeTimers
      .timeout(alert, ms, `tn${id}`, { log: { bulk: false } })
      .then((timer) => this.oTimers.set(id, timer));
  }

  private alert(reminders: Reminder[], bucket: TaskBucket): void {
    if (!this.states.isLoggedIn()) return;
    const tasks = _.removeDuplicatesById(reminders.map(copyForDisplay));
    // Once for each window, however often the task is to be done in it.
    for (const { window } of reminders) window.notification = undefined;
    this.feed(bucket);
    if (this.coolDown.isCooling(COOL_DOWN)) return;

    const isSeen = this.status.view.active;
    this.getAttention(isSeen);
    if (isSeen) return this.show(tasks);
    const { APP_RESUMED, RESET_APP } = this.hooks.HOOK;
    for (const task of tasks) {
      this.notify(task);
      this.hooks.register(APP_RESUMED, () => this.show([task]), { cleanupOnExecution: true, cleanupHook: RESET_APP });
    }
  }

  private getAttention(isSeen: boolean): void {
    if (this.time.tempLock('task-notification', 1000)) return;
    if (!isSeen) void this.audio.play(this.audio.SOUNDS.NOTIFICATION);
    this.vibration.vibrate(isSeen ? 500 : 1000);
  }

  private show(tasks: Task[]): void {
    if (!this.states.isLoggedIn()) return;
    this.timers.tick(); // They stand still in the background.
    if (this.dialog.isOpened) this.dialog.addTasks(tasks);
    else void this.dialog.show(tasks, () => this.timers.remove(ScheduleType.NOTIFICATION_DETAILS));
  }

  private notify(task: Task): void {
    const title = task instanceof Job ? 'JOB_IS_SOON_AVAILABLE' : 'TOUR_IS_SOON_AVAILABLE';
    const opensAt = new Date(Date.parse(task.timestamp) + task.occurrence!.start!);
    const text = `${task.name}, \n${_.formatMoment(opensAt, 'HH:mm - DD.MM.YYYY')}`;
    void this.notifications.show(translate(title), text, this.notifications.CHANNEL.AGENDA);
  }
}

/** How long ago the server told of it: all its times count from there. */
function ageOf({ timestamp }: Task): number {
  return Date.now() - Date.parse(timestamp);
}

/** Windows that have opened need no reminder any more. They are sorted by theirs. */
function nextReminded(task: Task): Occurrence | undefined {
  const age = ageOf(task);
  return task.schedule?.find(({ start = 0, notification }) => notification?.start !== undefined && start > age);
}

/** With the one window, and a countdown that ends with the dialog. */
function copyForDisplay({ task, window: { start, end, amount } }: Reminder): Task {
  const { id, name, description, assignment, timestamp } = task;
  const TaskClass = task instanceof Job ? Job : Tour;
  return new TaskClass({
    id,
    name,
    description,
    assignment,
    timestamp,
    scheduleType: ScheduleType.NOTIFICATION_DETAILS,
    schedule: [new Occurrence({ start, end, amount })],
  });
}

/** Start-up step. */
export function startTaskReminders(): void {
  const hooks = service(HookService);
  const { LOGIN_COMPLETE, RESET_APP } = hooks.HOOK;
  hooks.register(LOGIN_COMPLETE, () => void service(TaskNotificationService).start());
  hooks.register(RESET_APP, () => service(TaskNotificationService).stop());
}
