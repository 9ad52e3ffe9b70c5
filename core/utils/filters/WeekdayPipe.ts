import { Pipe, PipeTransform } from '@angular/core';
import { readText } from 'core/utils/filters/readMoment';

/** "Dienstag". */
export function weekday(date: unknown): string {
  return readText(date)?.local().format('dddd') ?? '';
}

@Pipe({ name: 'weekday', pure: false })
export class WeekdayPipe implements PipeTransform {
  readonly transform = weekday;
}
