import { Injectable, inject } from '@angular/core';
import { Log } from 'core/utils/log/Log';
import { hasTranslation, translate, type KeyOrText, type TranslationParams } from 'core/utils/translation/translate';
import { translateSettings, type TranslatedSettings } from 'core/utils/translation/translateSettings';

/** Translation for whoever hands texts on: toasts, popups, pickers, notification channels. */
@Injectable({ providedIn: 'root' })
export class TranslationService {
  private readonly log = inject(Log);

  /** Never fails: what no table holds comes back as it is and leaves a line in the log. */
  translate(key: KeyOrText, params?: TranslationParams): Promise<string> {
    if (!hasTranslation(key)) this.log.file.info(`Toast (missing locale): ${key}`);
    return Promise.resolve(translate(key, params));
  }

  /** The texts in the order of their keys; rejects with the first key that no table holds. */
  translateArray(keys: readonly KeyOrText[]): Promise<string[]> {
    const missing = keys.find((key) => !hasTranslation(key));
    return missing === undefined ? Promise.resolve(keys.map((key) => translate(key))) : Promise.reject(missing);
  }

  /** A new record in which `titleI18n` has become `title`, and `templateI18nParam` has become `template`. */
  translateSettings<T extends object>(settings: T): Promise<TranslatedSettings<T>> {
    return Promise.resolve(translateSettings(settings));
  }

  /** Replaces each record of the list by its translated one and resolves with the same list. */
  translateSettingsArray<T extends object>(list: (T | TranslatedSettings<T>)[]): Promise<TranslatedSettings<T>[]> {
    list.forEach((settings, index) => (list[index] = translateSettings(settings as T)));
    return Promise.resolve(list as TranslatedSettings<T>[]);
  }
}
