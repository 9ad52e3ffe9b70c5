import { translate, type KeyOrText, type TranslationParams } from 'core/utils/translation/translate';

/** The name of the field that gets the text: `titleI18n` fills `title`, `templateI18nParam` fills `template`. */
type TextField<Name> = Name extends `${infer Start}I18nParam${infer End}`
  ? `${Start}${End}`
  : Name extends `${infer Start}I18n${infer End}`
    ? `${Start}${End}`
    : Name;

/** A record of settings after its fields with keys have become fields with texts. */
export type TranslatedSettings<T> = {
  [Name in keyof T as TextField<Name>]: Name extends `${string}I18n${string}` ? string : T[Name];
};

/** The value of a field named `…I18nParam`: the key and what fills its placeholders. */
export type KeyWithParams = readonly [key: KeyOrText, params?: TranslationParams];

/** Translates the fields that hold keys and copies all others. The given record stays as it is. */
export function translateSettings<T extends object>(settings: T): TranslatedSettings<T> {
  const fields = Object.entries(settings) as [string, unknown][];
  const texts = fields
    .filter(([name, value]) => name.includes('I18n') && value !== undefined && value !== null)
    .map(([name, value]) => [name.replace(/I18n(Param)?/, ''), textOf(value)]);
  const others = fields.filter(([name]) => !name.includes('I18n'));
  // Texts come last: where a record has `title` and `titleI18n`, the key wins.
  return Object.fromEntries([...others, ...texts]) as TranslatedSettings<T>;
}

function textOf(value: unknown): unknown {
  if (Array.isArray(value)) {
    const [key, params] = value as unknown as KeyWithParams;
    return translate(key, params);
  }
  return typeof value === 'string' ? translate(value) : value;
}
