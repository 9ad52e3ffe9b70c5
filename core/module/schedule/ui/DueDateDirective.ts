import { Component, Input, OnChanges } from '@angular/core';
import { formatDate } from 'core/utils/filters/FormatDatePipe';
import type { TimerSnapshot } from 'core/utils/timer/TimerSnapshot';
import { TimerState } from 'core/utils/timer/TimerState';
import { LabelPipe } from 'core/utils/translation/LabelPipe';

/** When a window opens or has opened: `<due-date [timer]="task.occurrence.timer" />`. */
@Component({
  selector: 'due-date',
  imports: [LabelPipe],
  template: `{{ (timer.state === started ? 'AVAILABLE_SINCE' : 'AVAILABLE_FROM') | label }} {{ date }}`,
})
export class DueDateDirective implements OnChanges {
  @Input({ required: true }) timer!: TimerSnapshot;
  protected readonly started = TimerState.STARTED;
  protected date = '';

  /** The moment stays, while the seconds until then run. The next window has a timer of its own. */
  ngOnChanges(): void {
    const start = new Date(Date.now() + (this.timer.start.sec ?? 0) * 1000);
    this.date = formatDate(start.toISOString(), 'HH:mm - DD.MM.YYYY');
  }
}
