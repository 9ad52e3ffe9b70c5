/*
 * Shows one task's place, state and countdown, all derived at each read from the task and its
 * current occurrence. Nothing is stored here, so a change of the timer's state shows at the next
 * change detection.
 */
import { Component, Input } from '@angular/core';
import { CountdownDirective } from 'core/module/schedule/ui/CountdownDirective';
import { DueDateDirective } from 'core/module/schedule/ui/DueDateDirective';
import type { Task } from 'core/module/task/Task';
import { TimerState } from 'core/utils/timer/TimerState';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

const LABELS = {
  [TimerState.STARTED]: { text: 'AVAILABLE', colour: 'balanced' },
  [TimerState.NOT_STARTED]: { text: 'SOON_AVAILABLE', colour: 'calm' },
  [TimerState.EXPIRED]: { text: 'EXPIRED', colour: 'energized' },
} as const;

/** Where and when a task can be done, below its name: `<scheduled-task [entry]="task" />`. */
@Component({
  selector: 'scheduled-task',
  imports: [CountdownDirective, DueDateDirective, TranslatePipe],
  templateUrl: './ScheduledTaskDirective.html',
})
export class ScheduledTaskDirective {
  @Input({ required: true }) entry!: Task;

  get place(): string | undefined {
    // The first zone wins; a checkpoint names the place only when there is no zone, and without
    // either there is no place.
    const { zones, checkpoints } = this.entry.assignment;
    return (zones.at(0) ?? checkpoints.at(0))?.name;
  }

  get label() {
    const state = this.entry.occurrence?.timer?.state;
    return state && LABELS[state];
  }

  /** Nothing when it is over. */
  get timer() {
    // An ended window still has its label, EXPIRED, but no countdown.
    const timer = this.entry.occurrence?.timer;
    return timer?.state === TimerState.EXPIRED ? undefined : timer;
  }
}
