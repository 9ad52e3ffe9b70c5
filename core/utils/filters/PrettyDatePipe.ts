import { Pipe, PipeTransform } from '@angular/core';
import { readText } from 'core/utils/filters/readMoment';

/** "4. Mai 2021". */
export function prettyDate(date: unknown): string {
  return readText(date)?.local().format('LL') ?? '';
}

@Pipe({ name: 'prettyDate', pure: false })
export class PrettyDatePipe implements PipeTransform {
  readonly transform = prettyDate;
}
