import { LocaleCode } from 'core/utils/translation/translate';

/** The languages of the app: the name is stored and is also the key of its own name. */
export const LANGUAGES = { GERMAN: 'GERMAN', ENGLISH: 'ENGLISH', FRENCH: 'FRENCH', POLISH: 'POLISH' } as const;

export type LanguageName = keyof typeof LANGUAGES;

export const LOCALE_CODES: Readonly<Record<LanguageName, LocaleCode>> = {
  GERMAN: 'de_de',
  ENGLISH: 'en_us',
  FRENCH: 'fr_fr',
  POLISH: 'pl_pl',
};

export function isLanguage(name: unknown): name is LanguageName {
  return typeof name === 'string' && Object.hasOwn(LANGUAGES, name);
}

/** "de" for German. */
export function twoLetterCode(name: LanguageName): string {
  return LOCALE_CODES[name].slice(0, 2);
}

/** The language that the phone is set to; German when the app does not speak it. */
export function getDeviceLanguage(): LanguageName {
  const code = (navigator.language ?? '').split(/[-_]/)[0].trim().toLowerCase();
  const names = Object.keys(LANGUAGES) as LanguageName[];
  return names.find((name) => twoLetterCode(name) === code) ?? LANGUAGES.GERMAN;
}
