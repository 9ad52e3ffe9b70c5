/*
 * Turns the server's schedule records into jobs and tours that carry their places, windows and
 * countdown group. Both mappings go through mapTasks and differ in the group and in where the
 * windows come from: agenda windows stand on the task record itself, reminders in a separate list
 * that is joined by task id. At start-up, hooks are registered that end the countdowns of the ZONE
 * group.
 */
import { Injectable, inject } from '@angular/core';
import { Occurrence } from 'core/module/schedule/Occurrence';
import { OccurrenceNotification } from 'core/module/schedule/OccurrenceNotification';
import type { OccurrenceRecord } from 'core/module/schedule/OccurrenceRecord';
import { ScheduleBroker } from 'core/module/schedule/ScheduleBroker';
import type { ReminderRecord, ScheduledTaskRecord, ScheduleRecord } from 'core/module/schedule/ScheduleRecord';
import { ScheduleRule } from 'core/module/schedule/ScheduleRule';
import { placesOfTasks } from 'core/module/schedule/placesOfTasks';
import { Job } from 'core/module/task/job/Job';
import { JobCase } from 'core/module/task/job/JobCase';
import type { Task } from 'core/module/task/Task';
import { TaskBucket } from 'core/module/task/TaskBucket';
import { Tour } from 'core/module/task/tour/Tour';
import { TourCase } from 'core/module/task/tour/TourCase';
import * as _ from 'core/utils/_';
import { HookService } from 'core/utils/HookService';
import { DAO } from 'core/utils/http/DAO';
import { service } from 'core/utils/service';
import { ScheduleType } from 'core/utils/timer/ScheduleType';
import { TimerService } from 'core/utils/timer/TimerService';

/** When the tasks are due. */
@Injectable({ providedIn: 'root' })
export class ScheduleDAO extends DAO {
  private readonly broker = inject(ScheduleBroker);
  private readonly timers = inject(TimerService);

  /** All that the user can do, at any site. */
  async getSchedules(canceller?: PromiseLike<unknown>): Promise<TaskBucket> {
    return new TaskBucket({ tasks: this.mapAgenda(await this.broker.getSchedules(canceller)) });
  }

  /** The tasks of which the user is reminded. Fails when his session ends meanwhile. */
  async getNotifications(): Promise<TaskBucket> {
    const bucket = new TaskBucket();
    const load = () => this.broker.getNotifications();
    // Mapping starts countdowns, so it happens only in this callback: when the session ends before
    // the reply, loadLatest rejects and no task is built.
    await this.loadLatest('notifications', load, (record) => (bucket.tasks = this.mapNotifications(record)));
    bucket.update();
    return bucket;
  }

  mapAgenda(record: ScheduleRecord): Task[] {
    return this.mapTasks(record, ScheduleType.AGENDA, (task) => ({
      scheduleRules: task.scheduleRules?.map((rule) => new ScheduleRule(rule)),
      schedule: this.mapOccurrences(task, task.occurrences),
    }));
  }

  mapNotifications(record: ReminderRecord): Task[] {
    // Reminders whose task is not in the record are never looked up and fall away; a task without
    // reminders finds undefined here and gets no schedule.
    const byTask = _.groupBy(record.notifications ?? [], ({ task_id }) => String(task_id));
    return this.mapTasks(record, ScheduleType.NOTIFICATION, (task) => ({
      schedule: this.mapOccurrences(task, byTask[task.id]),
    }));
  }

  /** Nothing when there are no windows. Those with an earlier reminder come first, those without any before them. */
  mapOccurrences(
    task: { id?: number; type?: string },
    records: readonly OccurrenceRecord[] | null | undefined,
  ): Occurrence[] | undefined {
    const CaseClass = task.type === 'jobs' ? JobCase : TourCase;
    const windows = (records ?? [])
      .filter(({ startDiff }) => _.isDefined(startDiff))
      .map(({ startDiff, endDiff, amount, dueCaseFrameId, notificationDiff, notification_id, actualAmount }) => {
        const notification = _.isDefined(notificationDiff)
          ? new OccurrenceNotification({ id: notification_id, start: notificationDiff })
          : undefined;
        // The server sends only a number, so that many blank cases stand in for the real ones.
        // With an amount of 3 and an actualAmount of 2 the window is still left; at 3 it is used
        // up. Without the number, cases stays undefined and only time ends the window.
        const cases = _.isDefined(actualAmount)
          ? Array.from({ length: actualAmount }, () => new CaseClass())
          : undefined;
        return new Occurrence({ start: startDiff!, end: endDiff, amount, dueCaseFrameId, notification, cases });
      });
    // The order matters beyond display: Schedulable takes the first entry as the current window
    // and gives the countdown to that one alone.
    return windows.length ? _.sortBy(windows, [({ notification }) => notification?.start ?? 0]) : undefined;
  }

  /** The countdowns of a site's tasks end with it. */
  invalidateZoneSchedule(): void {
    // The path of a countdown begins with the scheduleType of its task, so this leaves those of
    // the agenda and the reminders running.
    this.timers.remove(ScheduleType.ZONE);
  }

  private mapTasks(
    { tasks, tree }: ScheduleRecord,
    scheduleType: ScheduleType,
    scheduleOf: (record: ScheduledTaskRecord) => Pick<Task, 'schedule' | 'scheduleRules'>,
  ): Task[] {
    const places = placesOfTasks(tree);
    const mapped: Task[] = [];
    // Creating a task can start its countdown, so the whole list is built within one call. The
    // callback has run by the time mapped is returned.
    this.timers.together(() => {
      for (const record of tasks ?? []) {
        const { id, name, description, type } = record;
        const TaskClass = type === 'jobs' ? Job : Tour;
        // A task that stands nowhere in the tree gets empty lists, so that readers of the
        // assignment need no check.
        const assignment = places.get(id) ?? { zones: [], checkpoints: [] };
        mapped.push(new TaskClass({ id, name, description, scheduleType, assignment, ...scheduleOf(record) }));
      }
    });
    return mapped;
  }
}

/** Start-up step. An expired session ends without leaving the site. */
export function startSchedules(): void {
  const hooks = service(HookService);
  for (const hook of [hooks.HOOK.ZONE_EXIT, hooks.HOOK.RESET_APP]) {
    // The DAO is looked up when the hook fires, so registering does not create it at start-up.
    hooks.register(hook, () => service(ScheduleDAO).invalidateZoneSchedule());
  }
}
