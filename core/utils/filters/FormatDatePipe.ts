import { Pipe, PipeTransform } from '@angular/core';
import * as _ from 'core/utils/_';
import { readText } from 'core/utils/filters/readMoment';

/** In any pattern; to the nearest minute when it has no seconds. */
export function formatDate(date: unknown, pattern: string): string {
  return _.formatMoment(readText(date), pattern) ?? '';
}

@Pipe({ name: 'formatDate', pure: false })
export class FormatDatePipe implements PipeTransform {
  readonly transform = formatDate;
}
