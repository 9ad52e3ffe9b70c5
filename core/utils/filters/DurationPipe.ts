import { Pipe, PipeTransform, inject } from '@angular/core';
import { DurationFormat } from 'core/utils/dateUtils/DurationFormat';

/** A duration in milliseconds in words, "1 hour, 2 minutes". */
@Pipe({ name: 'duration', pure: false })
export class DurationPipe implements PipeTransform {
  private readonly format = inject(DurationFormat);

  transform(ms: number | null | undefined): string {
    return this.format.humanize(ms) ?? '';
  }
}
