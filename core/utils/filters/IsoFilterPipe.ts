import { Pipe, PipeTransform } from '@angular/core';
import * as _ from 'core/utils/_';
import { readMoment } from 'core/utils/filters/readMoment';
import type { Instant } from 'core/utils/helpers/dates';

/** "04.05.2021 - 23:59", to the nearest minute. */
export function isoFilter(date: Instant): string {
  return _.dateTimeString(readMoment(date)) ?? '';
}

@Pipe({ name: 'isoFilter' })
export class IsoFilterPipe implements PipeTransform {
  readonly transform = isoFilter;
}
