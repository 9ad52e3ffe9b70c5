import { Pipe, PipeTransform } from '@angular/core';
import { KeyOrText, translate } from 'core/utils/translation/translate';

/** Where the key is another word than the status. */
const keys: Readonly<Record<string, KeyOrText | undefined>> = {
  finished: 'COMPLETED',
  started: 'IN_PROGRESS',
  paused: 'PAUSED',
  not_started: 'OPEN',
};

/** The word for the status of a case, an absence, an application. */
export function translateStatus(status: string | null | undefined): string {
  if (!status) return '';
  return translate(keys[status.toLowerCase()] ?? status.toUpperCase());
}

@Pipe({ name: 'translateStatus', pure: false })
export class TranslateStatusPipe implements PipeTransform {
  readonly transform = translateStatus;
}
