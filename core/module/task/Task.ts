import type { Place } from 'core/module/scannable/checkpoint/CheckPoint';
import { Schedulable } from 'core/module/schedule/Schedulable';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import type { TaskCase } from 'core/module/task/TaskCase';
import { TaskCaseAbortMessage } from 'core/module/task/TaskCaseAbortMessage';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { TimerState } from 'core/utils/timer/TimerState';

/** What a guard does on a schedule or on demand: a job or a tour. */
export abstract class Task extends Schedulable {
  id?: number;
  name?: string;
  description?: string;
  /** The newest first. */
  cases?: TaskCase[];
  /** The user's next shifts to which it belongs. */
  shiftCases?: ShiftCase[];
  /** Where it can be done. */
  assignment: { zones: Place[]; checkpoints: Place[] } = { zones: [], checkpoints: [] };

  /** An execution of this task. */
  abstract newCase(fields?: Partial<Pick<TaskCase, 'timestamp' | 'task' | 'aborted'>>): TaskCase;

  /** Records an execution, by default an empty one. */
  pushSchedule(taskCase: TaskCase = this.newCase()): void {
    (this.cases ??= []).unshift(taskCase);
    // A form may outlast its window. It is no reason to leave out the next one.
    const isAhead = this.occurrence?.timer?.state === TimerState.NOT_STARTED;
    if (this.occurrence && !isAhead) (this.occurrence.cases ??= []).unshift(taskCase);
    this.initTimer();
  }

  setToDone(): void {
    this.pushSchedule();
    this.announce();
  }

  setToNotDone(reason?: string, notes?: string): void {
    this.pushSchedule(this.newCase({ aborted: new TaskCaseAbortMessage({ reason, notes }) }));
    this.announce();
  }

  /** It counts as done for now. */
  isProcessed(): boolean {
    if (!this.cases?.length) return false;
    if (!this.occurrence) return true;
    const { cases, amount } = this.occurrence;
    return !!cases && cases.length === (amount || 1);
  }

  applyShiftCases(shiftCases: readonly ShiftCase[]): void {
    const isMine = ({ id }: Pick<Task, 'id'>) => id === this.id;
    this.shiftCases = shiftCases.flatMap((one) =>
      [one.shift?.jobs, one.shift?.tours].filter((tasks) => tasks?.some(isMine)).map(() => one),
    );
  }

  private announce(): void {
    const hooks = service(HookService);
    hooks.execute(hooks.HOOK.TASK_PROCESSED, this);
  }
}
