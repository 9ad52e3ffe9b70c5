import { Pipe, PipeTransform } from '@angular/core';
import { readText } from 'core/utils/filters/readMoment';

/** "04.05.2021", in the phone's time zone. */
export function dateFilter(date: unknown): string {
  return readText(date)?.local().format('DD.MM.YYYY') ?? '';
}

@Pipe({ name: 'dateFilter' })
export class DateFilterPipe implements PipeTransform {
  readonly transform = dateFilter;
}
