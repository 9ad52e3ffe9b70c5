import { Component, inject } from '@angular/core';
import { DurationPipe } from 'core/utils/filters/DurationPipe';
import { PopupHandle } from 'core/utils/popup/PopupHandle';
import { ProgressBar } from 'core/utils/progress/ProgressBar';
import type { NativeTimer } from 'core/utils/timer/NativeTimer';
import { LabelPipe } from 'core/utils/translation/LabelPipe';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

const SOON_S = 90;

/** What the warning shows of the time alarm. */
export class TimeAlarmWarningView {
  isConnectionBad = false;
  /** How often the phone has tried to reach the server. */
  attempts = 0;
  private readonly secondsAtStart: number;

  constructor(private readonly timer: () => NativeTimer | undefined) {
    this.secondsAtStart = this.seconds;
  }

  get msLeft(): number | undefined {
    return this.timer()?.details.display.ms;
  }

  get percent(): number {
    return this.secondsAtStart ? (this.seconds / this.secondsAtStart) * 100 : 0;
  }

  get isSoon(): boolean {
    return this.seconds < SOON_S;
  }

  private get seconds(): number {
    return this.timer()?.details.end.sec ?? 0;
  }
}

@Component({
  selector: 'time-alarm-warning',
  imports: [DurationPipe, LabelPipe, ProgressBar, TranslatePipe],
  templateUrl: './TimeAlarmWarning.html',
  styleUrl: './TimeAlarmWarning.scss',
})
export class TimeAlarmWarning {
  readonly view = inject<PopupHandle<TimeAlarmWarningView>>(PopupHandle).p;
}
