import { Injectable } from '@angular/core';
import type { Task } from 'core/module/task/Task';
import type { TaskCase } from 'core/module/task/TaskCase';
import { TaskCaseAbortMessage } from 'core/module/task/TaskCaseAbortMessage';
import { LocalStorageUser } from 'core/utils/storage/LocalStorageUser';

interface Execution {
  timestamp: string;
  /** Set when the task was not done; the reason is not kept. */
  aborted?: object;
}

type History = Record<string, Execution[]>;

const KEPT_MS = 8 * 60 * 60 * 1000;
const KEPT_CASES = 3;

/** The latest executions of the user's tasks: the server does not tell of them when a site is loaded again. */
@Injectable({ providedIn: 'root' })
export class TaskHistoryStorage extends LocalStorageUser<History> {
  /** For one turn of the app: a site asks for the history of a thousand tasks at once. */
  private read?: { history: History };

  constructor() {
    super('task_history');
  }

  add({ id, cases }: Task): void {
    if (!cases) return;
    const all = Object.entries(this.get() ?? {}).map(([task, list]) => [task, recent(list)] as const);
    const history = Object.fromEntries(all.filter(([, list]) => list.length));
    const entry = ({ timestamp, aborted }: TaskCase) => ({ timestamp, ...(aborted && { aborted: {} }) });
    history[id!] = cases.slice(0, KEPT_CASES).map(entry);
    this.read = undefined;
    this.set(history);
  }

  /** For what its user had begun: the start has counted as done. A task that is to be done again stays so. */
  addAborted(taskCase: TaskCase): void {
    const { task, aborted } = taskCase;
    if (!task || !taskCase.isOwn()) return;
    const earlier = task.cases ?? this.find(task); // the lists forget them while a task can be done
    if (!earlier?.length) return;
    task.cases = [task.newCase({ aborted }), ...earlier];
    this.add(task);
  }

  find(task: Task): TaskCase[] | undefined {
    const list = recent(this.history()[task.id!] ?? []);
    if (!list.length) return undefined;
    return list.map(({ timestamp, aborted }) =>
      task.newCase({ timestamp, task, ...(aborted && { aborted: new TaskCaseAbortMessage() }) }),
    );
  }

  private history(): History {
    if (!this.read) {
      this.read = { history: this.get() ?? {} };
      queueMicrotask(() => (this.read = undefined));
    }
    return this.read.history;
  }
}

function recent(list: Execution[]): Execution[] {
  return list.filter(({ timestamp }) => Date.now() - Date.parse(timestamp) < KEPT_MS);
}
