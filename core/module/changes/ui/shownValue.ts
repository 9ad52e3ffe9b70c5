/*
 * Turns one recorded change, an attribute name with its value, into a label and a text for the
 * reader. Both functions look the name up in `ATTRIBUTES`, which keeps the translation key and,
 * where the raw value is not readable as it is, a formatter. A name without an entry has no label,
 * but its value still comes out as text.
 */
import { isEmpty } from 'es-toolkit/compat';
import { localDate } from 'core/utils/filters/LocalDatePipe';
import { translateStatus } from 'core/utils/filters/TranslateStatusPipe';
import { userName } from 'core/utils/filters/UserNamePipe';
import type { Instant } from 'core/utils/helpers/dates';
import type { PersonName } from 'core/utils/helpers/texts';
import type { TranslationKey } from 'core/utils/translation/LanguageEnglish';

interface Attribute {
  label: TranslationKey;
  /**
   * `never` lets each entry declare the type of its own value; `shownValue` has to cast for it, so
   * nothing checks that the value fits.
   */
  show?: (value: never) => string;
}

const date = (value: Instant) => localDate(value);

const ATTRIBUTES: Readonly<Record<string, Attribute | undefined>> = {
  user: { label: 'EDITOR', show: (person: PersonName) => userName(person) },
  group: { label: 'ASSIGNMENT', show: (names: string[]) => names.join(', ') },
  file: { label: 'FILE' },
  status: { label: 'STATUS', show: (status: string) => translateStatus(status) },
  title: { label: 'NAME' },
  description: { label: 'DESCRIPTION' },
  created: { label: 'STARTS_AT', show: date },
  closed: { label: 'ENDS_AT', show: date },
  duration_days: { label: 'ABSENCE_SUMMARY' },
};

/** Nothing for what only the portal knows. */
export function attributeLabel(attribute = ''): TranslationKey | undefined {
  return ATTRIBUTES[attribute]?.label;
}

/** A value of the history as its reader knows it. */
export function shownValue(attribute = '', value: unknown): string {
  // `isEmpty` holds for numbers and booleans too, so without the two type checks 0 and false would
  // come out as '---'. Null, undefined, '' and [] do.
  if (typeof value !== 'number' && typeof value !== 'boolean' && isEmpty(value)) return '---';
  const show = ATTRIBUTES[attribute]?.show;
  if (show) return show(value as never);
  // Without a formatter, 'Gate' stays as it is, without quotes, and 5 becomes '5'.
  return typeof value === 'string' ? value : JSON.stringify(value);
}
