import type { Place } from 'core/module/scannable/checkpoint/CheckPoint';
import type { Task } from 'core/module/task/Task';
import type { TaskCaseAbortMessage } from 'core/module/task/TaskCaseAbortMessage';
import type { User } from 'core/module/user/User';
import { Model } from 'core/utils/model/Model';
import { service } from 'core/utils/service';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { CURRENT_USER } from 'core/utils/tokens/CURRENT_USER';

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

  /** Begun by whoever is logged in. */
  isOwn(): boolean {
    return this.user?.id === service(CURRENT_USER).getCurrent()?.id;
  }
}
