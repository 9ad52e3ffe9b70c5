import type { TranslatedText } from 'core/utils/language/ContentLanguage';

interface Translations {
  translations?: TranslatedText[];
}

/** What can happen at a site, as the server sends it. */
export interface IncidentTypeRecord {
  id: number;
  name?: string;
  description?: string;
  form_id?: number | null;
  form_name?: string;
  translated_name?: Translations | null;
  translated_description?: Translations | null;
}
