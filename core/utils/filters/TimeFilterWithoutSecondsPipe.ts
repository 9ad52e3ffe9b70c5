import { Pipe, PipeTransform } from '@angular/core';
import * as _ from 'core/utils/_';
import { readMoment } from 'core/utils/filters/readMoment';
import type { Instant } from 'core/utils/helpers/dates';

/** "23:59", to the nearest minute. */
export function timeFilterWithoutSeconds(date: Instant): string {
  return _.timeWithoutSecondsString(readMoment(date)) ?? '';
}

@Pipe({ name: 'timeFilterWithoutSeconds' })
export class TimeFilterWithoutSecondsPipe implements PipeTransform {
  readonly transform = timeFilterWithoutSeconds;
}
