/**
 * Ties texts to the company's languages by number: translated() counts the ids from 1 by position,
 * so they have to match the order in languages().
 */
interface Language {
  language_id: number;
  name: string;
  active: boolean;
  default: boolean;
  langKey: string;
}

export function languages(): Language[] {
  return [
    { language_id: 1, name: 'DE', active: true, default: true, langKey: 'GERMAN' },
    { language_id: 2, name: 'EN', active: true, default: false, langKey: 'ENGLISH' },
    { language_id: 3, name: 'FR', active: false, default: false, langKey: 'FRENCH' },
    { language_id: 4, name: 'PL', active: true, default: false, langKey: 'POLISH' },
  ];
}

export interface Translations {
  translations: { language_id: number; translation: string }[];
}

/** A text in the company's languages, in the order German, English, French, Polish. */
export function translated(...texts: string[]): Translations {
  // Two texts give entries for 1 and 2 only; nothing fills up the rest. French gets its entry
  // although it is not active.
  return { translations: texts.map((translation, index) => ({ language_id: index + 1, translation })) };
}
