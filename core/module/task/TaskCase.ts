import type { Place } from 'core/module/scannable/checkpoint/CheckPoint';
import type { Task } from 'core/module/task/Task';
import type { TaskCaseAbortMessage } from 'core/module/task/TaskCaseAbortMessage';
import type { User } from 'core/module/user/User';
import { Model } from 'core/utils/model/Model';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

/** One execution of a task. */
export abstract class TaskCase extends Model {
  /** Not set until the server has confirmed it. */
  id?: number;
  timestamp!: string;
  /** When it was begun or last changed. */
  editTimestamp?: string;
  task?: Task;
  /** Where it is done. */
  parent?: Place;
  /** Set when the task was not done. */
  aborted?: TaskCaseAbortMessage;
  user?: Partial<User>;
  /** Of the request that creates it on the server. */
  requestTicket?: RequestTicket;
}
