/*
 * Shows how long ago an instant was as translated text that keeps itself current. An interval
 * recomputes the elapsed milliseconds every second, and the template humanizes them and hands them
 * to the translation as `time`.
 */
import { Component, Input, OnDestroy, OnInit, inject } from '@angular/core';
import { DurationFormat } from 'core/utils/dateUtils/DurationFormat';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import type { KeyOrText } from 'core/utils/translation/translate';

/** The time since an instant: `<duration [timestamp]="position.time" prefix="X_TIME_AGO" />`. */
@Component({
  selector: 'duration, [duration]',
  imports: [TranslatePipe],
  template: `{{ prefix | translate: { time: format.humanize(durationMs) } }}`,
})
export class DurationDirective implements OnInit, OnDestroy {
  /** Milliseconds since 1970. */
  @Input() timestamp = Date.now();
  /** Translation key with the parameter `time`. */
  @Input() prefix: KeyOrText = '';
  protected readonly format = inject(DurationFormat);
  protected durationMs = 0;
  private interval?: ReturnType<typeof setInterval>;

  ngOnInit(): void {
    // Reckons from the clock instead of adding a second each time, so late ticks add no error and
    // a changed `timestamp` counts from the next run.
    const update = () => (this.durationMs = Date.now() - this.timestamp);
    // Without this call the text would stand at a duration of 0 for the first second.
    update();
    this.interval = setInterval(update, 1000);
  }

  ngOnDestroy(): void {
    clearInterval(this.interval);
  }
}
