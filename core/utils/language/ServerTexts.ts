import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { ContentLanguage, TranslatedText } from 'core/utils/language/ContentLanguage';
import { LanguageSessionStorage } from 'core/utils/language/LanguageSessionStorage';

const APP_CODES = ['de', 'en', 'fr', 'pl'];

/** Picks, for texts that the customer wrote in several languages, the one to show, and a second one beside it. */
@Injectable({ providedIn: 'root' })
export class ServerTexts {
  private readonly storage = inject(LanguageSessionStorage);
  private primary?: ContentLanguage;
  private secondary?: ContentLanguage;
  private fallback?: ContentLanguage;

  constructor() {
    const hooks = inject(HookService);
    // The next user may have another customer, who writes in other languages.
    hooks.register(hooks.HOOK.RESET_APP, () => (this.primary = this.secondary = this.fallback = undefined));
  }

  /** To be called for every change of the app's language ("de") or of the list. */
  chooseLanguages(appCode: string): void {
    const languages = this.storage.get();
    if (!languages) return;
    const phoneCode = (navigator.language ?? '').split('-')[0];
    // Who uses the phone in a language that the app does not speak reads the customer's texts in it first.
    const [first, second] = APP_CODES.includes(phoneCode) ? [appCode, phoneCode] : [phoneCode, appCode];
    this.primary = languages.find(({ name }) => name === first);
    const other = languages.find(({ name }) => name === second);
    if (other && other !== this.primary) this.secondary = other;
    this.fallback = languages.find((language) => language.default);
    void this.storage.set(languages);
  }

  findTranslation(
    names: readonly TranslatedText[] | undefined,
    descriptions: readonly TranslatedText[] = [],
  ): { name?: string; description?: string } {
    const textIn = (list: readonly TranslatedText[] | undefined, language?: { id: number }) =>
      language && list?.find((text) => text.language_id === language.id);
    const second = textIn(names, this.secondary);
    const main = [textIn(names, this.primary), second, textIn(names, this.fallback), names?.[0]].find(
      (text) => text?.translation,
    );
    if (!main) return {};

    const description = textIn(descriptions, { id: main.language_id })?.translation;
    if (!second?.translation || second === main) return { name: main.translation, description };
    const secondDescription = textIn(descriptions, { id: second.language_id })?.translation;
    return {
      name: joined(main.translation, second.translation),
      description: joined(description ?? '', secondDescription),
    };
  }
}

function joined(first: string, second?: string): string {
  return !second || second === first ? first : `${first} (${second})`;
}
