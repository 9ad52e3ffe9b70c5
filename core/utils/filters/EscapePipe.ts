import { Pipe, PipeTransform } from '@angular/core';
import { escapeHtml } from 'core/utils/translation/translate';

/** For a name that goes into a text with markup: `[innerHTML]="'REPLACE' | translate: { name: name | escape }"`. */
@Pipe({ name: 'escape' })
export class EscapePipe implements PipeTransform {
  transform<T>(text: T): T | string {
    return typeof text === 'string' ? escapeHtml(text) : text;
  }
}
