import { Pipe, PipeTransform } from '@angular/core';
import { readMoment } from 'core/utils/filters/readMoment';
import type { Instant } from 'core/utils/helpers/dates';

/** "Di 4. Mai", for values that hold the day on the wall as if it were UTC. */
export function prettyDayShort(date: Instant): string {
  return readMoment(date)?.format('dd Do MMM') ?? '';
}

@Pipe({ name: 'prettyDayShort', pure: false })
export class PrettyDayShortPipe implements PipeTransform {
  readonly transform = prettyDayShort;
}
