import { Pipe, PipeTransform } from '@angular/core';
import { timeFilterWithoutSeconds } from 'core/utils/filters/TimeFilterWithoutSecondsPipe';

/** The time of day, like `timeFilterWithoutSeconds`. */
export const showHours = timeFilterWithoutSeconds;

@Pipe({ name: 'showHours' })
export class ShowHoursPipe implements PipeTransform {
  readonly transform = showHours;
}
