import { Pipe, PipeTransform } from '@angular/core';
import { translate, type KeyOrText, type TranslationParams } from 'core/utils/translation/translate';

/** Not pure, so that a screen follows a change of language. A look-up costs less than remembering the last one. */
@Pipe({ name: 'translate', pure: false })
export class TranslatePipe implements PipeTransform {
  transform(key: KeyOrText | null | undefined, params?: TranslationParams): string {
    return key ? translate(key, params) : '';
  }
}
