import type { OccurrenceRecord } from 'core/module/schedule/OccurrenceRecord';
import type { ScheduleRule } from 'core/module/schedule/ScheduleRule';

/** A job or tour of the user, wherever it is done. */
export interface ScheduledTaskRecord {
  id: number;
  name?: string;
  description?: string;
  /** "jobs" for a job, anything else for a tour. */
  type?: string;
  scheduleRules?: Partial<ScheduleRule>[] | null;
  occurrences?: OccurrenceRecord[] | null;
}

export interface ScheduleRecord {
  tasks?: ScheduledTaskRecord[];
  /** Customers, sites and checkpoints. A node of the type "task" stands wherever the task can be done. */
  tree?: unknown;
}

export interface ReminderRecord extends ScheduleRecord {
  /** Of all tasks, each with a `task_id`. */
  notifications?: OccurrenceRecord[];
}
