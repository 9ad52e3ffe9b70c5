import type { KeyOrText } from 'core/utils/translation/translate';

/** What the hook `ALARM` carries. */
export interface Alarm {
  /** Raised by the guard himself. */
  isManual?: true;
  subTitleI18n: KeyOrText;
  templateI18n: KeyOrText;
}
