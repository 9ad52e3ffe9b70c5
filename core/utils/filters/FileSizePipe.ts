import { Pipe, PipeTransform } from '@angular/core';
import { humanReadableSize } from 'core/utils/helpers/texts';

/** "5.0 MB" */
export function fileSize(bytes: number | null | undefined): string {
  return typeof bytes === 'number' ? humanReadableSize(bytes) : '';
}

@Pipe({ name: 'fileSize' })
export class FileSizePipe implements PipeTransform {
  readonly transform = fileSize;
}
