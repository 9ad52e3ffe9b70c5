import { Pipe, PipeTransform } from '@angular/core';
import { readText } from 'core/utils/filters/readMoment';

/** "Dienstag, 4. Mai 2021". */
export function prettyWeekdayAndDate(date: unknown): string {
  return readText(date)?.local().format('dddd, LL') ?? '';
}

@Pipe({ name: 'prettyWeekdayAndDate', pure: false })
export class PrettyWeekdayAndDatePipe implements PipeTransform {
  readonly transform = prettyWeekdayAndDate;
}
