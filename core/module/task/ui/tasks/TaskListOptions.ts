import type { Task } from 'core/module/task/Task';
import type { TaskCase } from 'core/module/task/TaskCase';

/** What a screen hands to its lists of tasks. */
export interface TaskListOptions {
  /** To highlight, and to scroll to when it is not due yet. */
  markedTaskId?: number | null;
  /** Begins a task that can be done now. */
  execute?(task: Task): unknown;
  /** Goes on with an open case. */
  resume?(taskCase: TaskCase): unknown;
}
