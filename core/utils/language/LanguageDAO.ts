/*
 * Keeps one language choice for the phone and one per user, and fills an empty one from the next
 * source: the user's from the phone's, the phone's from the device setting. Choices take effect in
 * `activate`, which switches the customer's texts, the app's own texts and the `lang` of the
 * document together. `startLanguage` loads the phone's choice and has each completed login load
 * the user's. `fetchLanguages` stores the customer's active languages, from which `ServerTexts`
 * picks during `activate`.
 */
import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { ContentLanguage } from 'core/utils/language/ContentLanguage';
import { LanguageBroker } from 'core/utils/language/LanguageBroker';
import { LanguageSessionStorage } from 'core/utils/language/LanguageSessionStorage';
import { LanguageStorage } from 'core/utils/language/LanguageStorage';
import { LanguageUserStorage } from 'core/utils/language/LanguageUserStorage';
import {
  LANGUAGES,
  LOCALE_CODES,
  LanguageName,
  getDeviceLanguage,
  isLanguage,
  twoLetterCode,
} from 'core/utils/language/languages';
import { ServerTexts } from 'core/utils/language/ServerTexts';
import { service } from 'core/utils/service';
import { useLanguage } from 'core/utils/translation/translate';

/** Decides which language the app speaks: the phone's while nobody is logged in, then that of the user. */
@Injectable({ providedIn: 'root' })
export class LanguageDAO {
  readonly LANGUAGES = LANGUAGES;
  /** "de"; not set before the first language was chosen. */
  activeLanguage?: string;
  private readonly broker = inject(LanguageBroker);
  private readonly config = inject(Config);
  private readonly hooks = inject(HookService);
  private readonly languages = inject(LanguageSessionStorage);
  private readonly systemStorage = inject(LanguageStorage);
  private readonly texts = inject(ServerTexts);
  private readonly userStorage = inject(LanguageUserStorage);
  /**
   * The name activated last, kept to tell a change from a repetition.
   */
  private active?: LanguageName;
  /** Picked on the login screen: the next user takes it over. */
  private picked?: LanguageName;

  getSystemLanguage(): LanguageName {
    // The configured language counts only when nothing is stored. A stored name that the app does
    // not know leads on to the device setting.
    const name = this.systemStorage.get() ?? this.config.stage.dev.mock.language;
    if (isLanguage(name)) return name;
    const found = getDeviceLanguage();
    this.saveSystemLanguage(found);
    // `saveSystemLanguage` has just marked the language as picked. One that was merely detected
    // must not be, or the next login would write it over the user's own choice.
    this.picked = undefined;
    return found;
  }

  saveSystemLanguage(name: string): void {
    if (!isLanguage(name)) return;
    this.systemStorage.set(name);
    this.activate(name);
    this.picked = name;
  }

  loadSystemLanguage(): void {
    this.activate(this.getSystemLanguage());
  }

  /** Needs a logged-in user. */
  getUserLanguage(): LanguageName {
    const name = this.userStorage.get() ?? this.config.stage.dev.mock.language;
    if (isLanguage(name)) return name;
    const found = this.getSystemLanguage();
    // Stored for the user at once, so that a later change of the phone's choice does not alter it.
    this.saveUserLanguage(found);
    return found;
  }

  saveUserLanguage(name: string): void {
    if (!isLanguage(name)) return;
    this.userStorage.set(name);
    this.activate(name);
  }

  /** At the end of a login. */
  loadUserLanguage(): void {
    // A pick from the login screen goes before the stored choice and replaces it.
    if (this.picked) this.saveUserLanguage(this.picked);
    else this.activate(this.getUserLanguage());
  }

  async fetchLanguages(canceller?: PromiseLike<unknown>): Promise<void> {
    const records = await this.broker.getLanguages(canceller);
    // `active` and `langKey` are named only to keep them out of `others`. The code becomes lower
    // case because `ServerTexts` compares it with codes such as "de". Thus `{ language_id: 1,
    // name: 'DE', active: true, default: false }` becomes `{ id: 1, name: 'de' }`.
    const languages = records
      .filter(({ active }) => active)
      .map(
        ({
          language_id,
          name,
          active: _active,
          langKey: _langKey,
          default: isDefault,
          ...others
        }): ContentLanguage => ({
          ...others,
          id: language_id,
          name: name.toLowerCase(),
          ...(isDefault === true && { default: true }),
        }),
      );
    void this.languages.set(languages);
  }

  getLanguages(): ContentLanguage[] | undefined {
    return this.languages.get();
  }

  findTranslation(...texts: Parameters<ServerTexts['findTranslation']>): ReturnType<ServerTexts['findTranslation']> {
    return this.texts.findTranslation(...texts);
  }

  private activate(name: LanguageName): void {
    this.activeLanguage = twoLetterCode(name);
    // Also for an unchanged name, as the customer's list may have arrived since. Without a list
    // this does nothing.
    this.texts.chooseLanguages(this.activeLanguage);
    useLanguage(LOCALE_CODES[name]);
    document.documentElement.lang = this.activeLanguage;
    const before = this.active;
    this.active = name;
    // Comes last, so that listeners find the new language in place. At start-up there is no
    // `before`, and GERMAN after GERMAN is no change: neither is announced.
    if (before && before !== name) this.hooks.execute(this.hooks.HOOK.LANGUAGE_CHANGED, name);
  }
}

/** Start-up step. */
export function startLanguage(): void {
  const [languages, hooks] = [service(LanguageDAO), service(HookService)];
  languages.loadSystemLanguage();
  hooks.register(hooks.HOOK.LOGIN_COMPLETE, () => languages.loadUserLanguage());
}
