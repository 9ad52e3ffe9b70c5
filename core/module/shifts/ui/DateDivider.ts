import { Component, Input, booleanAttribute } from '@angular/core';
import { PrettyWeekdayAndDatePipe } from 'core/utils/filters/PrettyWeekdayAndDatePipe';
import { type Dayjs, dayjs } from 'core/utils/helpers/dayjs';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** Heads the shifts of a day. Above the first one it can tell that today there is none. */
@Component({
  selector: 'date-divider',
  imports: [PrettyWeekdayAndDatePipe, TranslatePipe],
  template: `
    @if (isToday || isTodayFree) {
      <h2 class="section-title lined" [class.dashed]="!isToday">{{ 'TODAY' | translate }}, {{ today.format('LL') }}</h2>
    }
    @if (!isToday) {
      <h2 class="section-title lined">
        <span class="capital">{{ iso | prettyWeekdayAndDate }}</span>
      </h2>
    }
  `,
  styles: `
    :host {
      display: block;
    }

    .section-title {
      margin: var(--qlm-gap) 0;
    }

    .dashed::after {
      border-top-style: dashed;
    }
  `,
})
export class DateDivider {
  /** Of the card below, among all. */
  @Input({ required: true }) index!: number;
  /** That of the phone, "2024-05-06". */
  @Input({ required: true }) date?: string;
  @Input({ required: true }) iso?: string;
  @Input({ transform: booleanAttribute }) showToday = false;

  /** A night shift leaves the list open past midnight. */
  get today(): Dayjs {
    return dayjs();
  }

  get isToday(): boolean {
    return this.date === this.today.format('YYYY-MM-DD');
  }

  /** A night shift that began yesterday does not tell: today's may follow it. */
  get isTodayFree(): boolean {
    return this.showToday && this.index === 0 && !!this.date && this.date > this.today.format('YYYY-MM-DD');
  }
}
