/** A language in which the customer writes texts of the server. */
export interface ContentLanguage {
  id: number;
  /** "de". */
  name: string;
  /** Only on the customer's default language. */
  default?: true;
}

/** The same as the server sends it. */
export interface ContentLanguageRecord {
  language_id: number;
  name: string;
  active: boolean;
  langKey?: string;
  default?: boolean;
}

export interface TranslatedText {
  language_id: number;
  translation: string;
}
