/*
 * Writes a span as its start and its end, each followed by its day if daySwitch is set, with a
 * label in place of an end that is not there yet. It works out nothing itself, so daySwitch is as
 * old as the span's last update.
 */
import { Component, Input } from '@angular/core';
import type { TimeTrack } from 'core/module/timetrack/TimeTrack';
import { wallClock } from 'core/module/timetrack/protocol/wallClock';
import { PrettyDayShortPipe } from 'core/utils/filters/PrettyDayShortPipe';
import { ShowHoursPipe } from 'core/utils/filters/ShowHoursPipe';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** "08:01 - 16:30", with the days when it goes past midnight. */
@Component({
  selector: 'time-span',
  imports: [PrettyDayShortPipe, ShowHoursPipe, TranslatePipe],
  template: `
    {{ span.start | showHours }}
    @if (span.daySwitch) {
      ({{ wallClock(span.start) | prettyDayShort }})
    }
    -
    @if (span.end) {
      {{ span.end | showHours }}
      @if (span.daySwitch) {
        ({{ wallClock(span.end) | prettyDayShort }})
      }
    } @else {
      <span class="balanced">{{ 'ACTIVE' | translate }}</span>
    }
  `,
  styles: '.balanced { color: var(--tone) }',
})
export class TimeSpan {
  @Input({ required: true }) span!: TimeTrack;
  /**
   * A template reaches only members of its component, not the imports of the module.
   */
  readonly wallClock = wallClock;
}
