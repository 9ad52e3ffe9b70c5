import { Pipe, PipeTransform } from '@angular/core';
import { dayjs } from 'core/utils/helpers/dayjs';

/** The name of a month, counted from 0 for January. */
@Pipe({ name: 'monthOfYearLocale', pure: false })
export class MonthOfYearLocalePipe implements PipeTransform {
  transform(month: number): string {
    return dayjs().date(1).month(month).format('MMMM');
  }
}
