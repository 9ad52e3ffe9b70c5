import { Pipe, PipeTransform } from '@angular/core';
import * as _ from 'core/utils/_';

/** A duration in milliseconds as "48:00:30", days counted as hours. */
@Pipe({ name: 'duration2' })
export class Duration2Pipe implements PipeTransform {
  readonly transform = _.hours;
}
