/*
 * Puts a ScheduleRule into words, together with its HTML template. The getters keep no state and
 * read the rule from the input each time, so a new rule needs no further step.
 */
import { Component, Input } from '@angular/core';
import type { ScheduleRule } from 'core/module/schedule/ScheduleRule';
import { MonthOfYearLocalePipe } from 'core/module/schedule/ui/MonthOfYearLocalePipe';
import * as _ from 'core/utils/_';
import { DateAndTimePipe } from 'core/utils/filters/DateAndTimePipe';
import { translate } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/**
 * The index is the rule's own weekday number, with 0 for Monday, unlike Date.getDay, where 0 is
 * Sunday.
 */
const WEEKDAYS = ['MONDAY', 'TUESDAY', 'WEDNESDAY', 'THURSDAY', 'FRIDAY', 'SATURDAY', 'SUNDAY'] as const;
/**
 * Must stay sorted from large to small, since inWords takes the first unit that fits.
 */
const UNITS = [
  { minutes: 7 * 24 * 60, one: 'WEEK', many: 'WEEKS' },
  { minutes: 24 * 60, one: 'DAY', many: 'DAYS' },
  { minutes: 60, one: 'HOUR', many: 'HOURS' },
  { minutes: 1, one: 'MINUTE', many: 'MINUTES' },
] as const;

/** When a task recurs, in words: `<div [readableScheduleRule]="rule"></div>`. */
@Component({
  selector: '[readableScheduleRule]',
  imports: [DateAndTimePipe, MonthOfYearLocalePipe, TranslatePipe],
  templateUrl: './ReadableRhythmDirective.html',
})
export class ReadableRhythmDirective {
  @Input({ required: true }) readableScheduleRule!: ScheduleRule;

  get kind(): 'ONCE' | 'YEARLY' | 'WEEKLY' | 'MONTHLY' | 'DAILY' | undefined {
    const { once_date, rhythm } = this.readableScheduleRule;
    if (once_date) return 'ONCE';
    if (!rhythm) return undefined;
    // The order decides: a rule with months and days is yearly, though it has days as a monthly
    // one does. Empty lists count as absent.
    if (rhythm.months?.length) return 'YEARLY';
    if (rhythm.weekdays?.length) return 'WEEKLY';
    return rhythm.days?.length ? 'MONTHLY' : 'DAILY';
  }

  get weekdays() {
    return (this.readableScheduleRule.rhythm?.weekdays ?? []).map((day) => WEEKDAYS[day]);
  }

  /** Nothing when the rule names none. */
  get startTime(): string | undefined {
    const { hours, minutes } = this.readableScheduleRule.rhythm ?? {};
    return hours?.length ? `${_.padTime(hours[0])}:${_.padTime(minutes?.[0] ?? 0)}` : undefined;
  }

  /** In the largest unit that gives a whole number. */
  inWords(minutes: number): { value: number; unit: string } {
    // 1440 gives 1 DAY, while 90 is no multiple of 60 and stays 90 MINUTES. Any whole number fits
    // the last unit at the latest; a fraction may fit none.
    const unit = UNITS.find((one) => minutes % one.minutes === 0)!;
    const value = minutes / unit.minutes;
    return { value, unit: translate(value === 1 ? unit.one : unit.many) };
  }
}
