import type { Place } from 'core/module/scannable/checkpoint/CheckPoint';
import type { Task } from 'core/module/task/Task';
import type { TaskCase } from 'core/module/task/TaskCase';
import * as _ from 'core/utils/_';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { TimerState } from 'core/utils/timer/TimerState';
import type { KeyOrText } from 'core/utils/translation/translate';

/** What the screens print around the tasks. */
interface BucketLabel {
  /** Above the open cases. */
  cases?: KeyOrText;
  type?: 'Zone' | 'CheckPoint';
  /** A heading as it is: the name of a site or checkpoint. */
  name?: string;
  /** Before the bucket, in a list of buckets. */
  divider?: KeyOrText;
  /** In place of the actions, as long as the bucket is disabled. */
  disabledText?: KeyOrText;
  availablePrefix?: KeyOrText;
  soonAvailablePrefix?: KeyOrText;
}

/** The tasks of one place or list, by whether they can be done now. A task may lie in several buckets. */
export class TaskBucket extends Model {
  tasks: Task[] = [];
  /** They cannot be done yet: the checkpoint is still to be scanned. */
  disabled = false;
  parent?: Place;
  /** Begun and not finished, such as a form. */
  cases: TaskCase[] = [];
  readonly available = { all: [] as Task[], started: [] as Task[], always: [] as Task[] };
  readonly notAvailable = { expired: [] as Task[], notStarted: [] as Task[] };
  label: BucketLabel = {
    cases: undefined,
    type: undefined,
    name: undefined,
    divider: undefined,
    disabledText: undefined,
    availablePrefix: undefined,
    soonAvailablePrefix: undefined,
  };

  constructor(parameters?: Partial<TaskBucket>, serialized?: boolean) {
    super(SerializerMapping.TaskBucket);
    this.construct(parameters, serialized);
  }

  /** By whoever is logged in, and not finished. What others have begun does not count. */
  hasBegun(task: Task): boolean {
    return this.cases.some((one) => one.task?.id === task.id && one.isOwn());
  }

  /** Sorts the tasks anew, into the same lists: the screens show these. */
  update(): void {
    const { all, started, always } = this.available;
    const { expired, notStarted } = this.notAvailable;
    for (const list of [all, started, always, expired, notStarted]) list.length = 0;

    for (const task of this.tasks) {
      if (typeof task?.isProcessed !== 'function') continue;
      const isProcessed = task.isProcessed();
      const state = task.occurrence?.timer?.state;
      // What was done in the window stays done, however often this runs.
      if (state === TimerState.STARTED && !isProcessed) task.cases = undefined;

      if (!task.occurrence?.timer) always.push(task);
      else if (state === TimerState.STARTED && !isProcessed) started.push(task);
      else if (state === TimerState.EXPIRED) expired.push(task);
      else if (state === TimerState.NOT_STARTED) notStarted.push(task);
      if (always.at(-1) === task || started.at(-1) === task) all.push(task);
    }
    always.sort((a, b) => compare(a.name, b.name));
    started.sort((a, b) => compare(a.occurrence?.timer?.end.sec, b.occurrence?.timer?.end.sec));
    notStarted.sort((a, b) => compare(a.occurrence?.timer?.start.sec, b.occurrence?.timer?.start.sec));
  }

  protected override setup(): void {
    this.update();
  }
}

/** Texts by their characters' codes. What is missing is equal to everything. */
function compare<T extends string | number>(a: T | undefined, b: T | undefined): number {
  if (!_.isDefined(a) || !_.isDefined(b) || a === b) return 0;
  return a < b ? -1 : 1;
}
