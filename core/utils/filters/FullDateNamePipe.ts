import { Pipe, PipeTransform } from '@angular/core';
import { readMoment } from 'core/utils/filters/readMoment';
import type { Instant } from 'core/utils/helpers/dates';

/** "Dienstag, 4. Mai 2021" with a short month, for values that hold the day on the wall as if it were UTC. */
export function fullDateName(date: Instant): string {
  return readMoment(date)?.format('dddd, ll') ?? '';
}

@Pipe({ name: 'fullDateName', pure: false })
export class FullDateNamePipe implements PipeTransform {
  readonly transform = fullDateName;
}
