/*
 * Shows the time on a window's timer as a translated text: TIME_LEFT while the timer is started,
 * IN_TIME in any other state. DurationFormat puts the milliseconds into words.
 */
import { Component, Input, inject } from '@angular/core';
import { DurationFormat } from 'core/utils/dateUtils/DurationFormat';
import type { TimerSnapshot } from 'core/utils/timer/TimerSnapshot';
import { TimerState } from 'core/utils/timer/TimerState';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** How long until a window opens, or closes: `<countdown [timer]="task.occurrence.timer" />`. */
@Component({
  selector: 'countdown',
  imports: [TranslatePipe],
  template: `{{
    (timer.state === started ? 'TIME_LEFT' : 'IN_TIME') | translate: { time: format.humanize(timer.display.ms) }
  }}`,
})
export class CountdownDirective {
  @Input({ required: true }) timer!: TimerSnapshot;
  protected readonly format = inject(DurationFormat);
  /**
   * A template reaches only members of its class, not an imported enum.
   */
  protected readonly started = TimerState.STARTED;
}
