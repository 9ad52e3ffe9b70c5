import { Pipe, PipeTransform } from '@angular/core';
import * as _ from 'core/utils/_';

/** A duration in milliseconds as "25:01:01". */
@Pipe({ name: 'msToHours' })
export class MsToHoursPipe implements PipeTransform {
  readonly transform = _.hours;
}
