import { Pipe, PipeTransform } from '@angular/core';
import { escapeHtml } from 'core/utils/translation/translate';

/** For `[innerHTML]`: keeps the lines of a text from outside; everything else in it shows as it was written. */
export function lineBreakToHtml<T>(text: T): T | string {
  return typeof text === 'string' ? escapeHtml(text).replaceAll('\n', '<br>') : text;
}

@Pipe({ name: 'lineBreakToHtml' })
export class LineBreakToHtmlPipe implements PipeTransform {
  readonly transform = lineBreakToHtml;
}
