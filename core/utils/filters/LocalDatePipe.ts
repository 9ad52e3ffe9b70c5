import { Pipe, PipeTransform } from '@angular/core';
import { readMoment } from 'core/utils/filters/readMoment';
import type { Instant } from 'core/utils/helpers/dates';

/** "04.05.2021, 21:59", for values that hold the time on the wall as if it were UTC. */
export function localDate(date: Instant): string {
  return readMoment(date)?.format('DD.MM.YYYY, HH:mm') ?? '';
}

@Pipe({ name: 'localDate' })
export class LocalDatePipe implements PipeTransform {
  readonly transform = localDate;
}
