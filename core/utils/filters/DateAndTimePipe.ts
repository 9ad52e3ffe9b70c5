import { Pipe, PipeTransform } from '@angular/core';
import * as _ from 'core/utils/_';
import { readText } from 'core/utils/filters/readMoment';

/** Like `isoFilter`, for texts only. */
export function dateAndTime(date: unknown): string {
  return _.dateTimeString(readText(date)) ?? '';
}

@Pipe({ name: 'dateAndTime' })
export class DateAndTimePipe implements PipeTransform {
  readonly transform = dateAndTime;
}
