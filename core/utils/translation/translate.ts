import { dayjs } from 'core/utils/helpers/dayjs';
import { LanguageEnglish, type TranslationKey, type TranslationTable } from 'core/utils/translation/LanguageEnglish';
import { LanguageFrench } from 'core/utils/translation/LanguageFrench';
import { LanguageGerman } from 'core/utils/translation/LanguageGerman';
import { LanguagePolish } from 'core/utils/translation/LanguagePolish';

const tables = { de_de: LanguageGerman, en_us: LanguageEnglish, fr_fr: LanguageFrench, pl_pl: LanguagePolish };

export type LocaleCode = keyof typeof tables;

/** A key, or a plain text such as a name from the server, which comes back unchanged. */
export type KeyOrText = TranslationKey | (string & {});

export type TranslationParams = Readonly<Record<string, string | number | null | undefined>>;

const FALLBACK: LocaleCode = 'en_us';
/** For a phone that does not tell its language. */
const PREFERRED: LocaleCode = 'de_de';

const localeCodes: Readonly<Record<string, LocaleCode>> = { de: 'de_de', fr: 'fr_fr', en: 'en_us', pl: 'pl_pl' };

let inForce: LocaleCode = FALLBACK;

/** Shows the first screen in the phone's language, until the language that the user chose is known. */
export function startTranslation(): void {
  useLanguage(resolveLanguage(navigator.language));
}

export function currentLanguage(): LocaleCode {
  return inForce;
}

export function useLanguage(localeCode: LocaleCode): void {
  if (!Object.hasOwn(tables, localeCode)) throw new Error(`No translations for "${String(localeCode)}"`);
  inForce = localeCode;
  // The names of days and months follow.
  dayjs.locale(localeCode.slice(0, 2));
}

/** The table for a device's language tag, such as "fr-CA". */
export function resolveLanguage(languageTag: string | null | undefined): LocaleCode {
  if (!languageTag) return PREFERRED;
  const [language] = languageTag.toLowerCase().split(/[-_]/);
  return localeCodes[language] ?? FALLBACK;
}

export function hasTranslation(key: string): key is TranslationKey {
  return Object.hasOwn(LanguageEnglish, key);
}

/**
 * The text in the language in force. Each `{{name}}` is filled from the parameters as it stands: where the text carries
 * markup, put names, notes and whatever else comes from outside through `escapeHtml` first.
 */
export function translate(key: KeyOrText, params?: TranslationParams): string {
  if (!hasTranslation(key)) return key;
  const table: TranslationTable = tables[inForce];
  return table[key].replace(/{{\s*(\w+)\s*}}/g, (_placeholder, name: string) => String(params?.[name] ?? ''));
}

/** The text in front of a value, with its colon: only French has a blank there. */
export function label(key: KeyOrText): string {
  return `${translate(key)}${inForce === 'fr_fr' ? '\u00a0' : ''}:`;
}

/** A number as the language in force writes it: "0,5" in German. */
export function numberText(value: number, decimals?: number): string {
  const text = decimals === undefined ? String(value) : value.toFixed(decimals);
  return inForce === 'en_us' ? text : text.replace('.', ',');
}

/** A number with the word that belongs to it: "1 day", "0 days", in French "0 jour". */
export function counted(count: number, one: TranslationKey, many: TranslationKey): string {
  const isOne = new Intl.PluralRules(inForce.slice(0, 2)).select(count) === 'one';
  return `${numberText(count)} ${translate(isOne ? one : many)}`;
}

const entities: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

/** For a text from outside that goes into markup, so that it shows as it was written. */
export function escapeHtml(text: string): string {
  return text.replace(/[&<>"']/g, (character) => entities[character]);
}
