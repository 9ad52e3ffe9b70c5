import type { Task } from 'core/module/task/Task';
import type { TaskCase } from 'core/module/task/TaskCase';

/** What a screen hands to its lists of tasks. */
export interface TaskListOptions {
  /** To highlight and to scroll to. */
  markedTaskId?: number | null;
  /** The phone may fill in forms. */
  hasFormsModule?: boolean;
  /** Begins a task that can be done now. */
  execute?(task: Task): unknown;
  /** It cannot be done, or an open case of it is given up. */
  abort?(task: Task, taskCase?: TaskCase): unknown;
  /** Goes on with an open case. */
  resume?(taskCase: TaskCase): unknown;
}
