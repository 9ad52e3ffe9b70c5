import { Pipe, PipeTransform } from '@angular/core';
import * as _ from 'core/utils/_';

/** A duration in milliseconds as "25:01"; seconds are dropped. */
@Pipe({ name: 'msToHoursWithoutSeconds' })
export class MsToHoursWithoutSecondsPipe implements PipeTransform {
  readonly transform = _.hoursWithoutSeconds;
}
