import { Pipe, PipeTransform } from '@angular/core';
import { readMoment } from 'core/utils/filters/readMoment';

/** "04.05.2021, 23:59"; seconds are dropped. Takes a text or milliseconds. */
export function dateAndTimeCommaSeperated(date: unknown): string {
  if (typeof date !== 'string' && typeof date !== 'number') return '';
  return readMoment(date)?.local().format('DD.MM.YYYY, HH:mm') ?? '';
}

@Pipe({ name: 'dateAndTimeCommaSeperated' })
export class DateAndTimeCommaSeperatedPipe implements PipeTransform {
  readonly transform = dateAndTimeCommaSeperated;
}
