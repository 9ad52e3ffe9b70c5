/*
 * Draws, searches, cleans, shortens and parses texts, and writes names and sizes for display. The
 * functions keep no state between calls. Several accept a value of any type and return it
 * unchanged when it is not what they work on, so mixed fields can be passed without a check. Some
 * build on others: names are cut by `trimString`, `parseInt` asks `isNumeric` first, and file
 * names come from `splitPath`.
 */
import { numberText } from 'core/utils/translation/translate';

/** The symbols of random texts and of the hashes of data classes. */
export const SYMBOLS = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz';

const MAX_USER_NAME_LENGTH = 30;

export interface PersonName {
  firstName?: string | null;
  lastName?: string | null;
  username?: string | null;
}

/** A random text for names and hashes; not for secrets. */
export function randomString(length?: number): string {
  let text = '';
  // `Math.random` stays below 1, so the index runs from 0 to 61 and always hits a symbol. A length
  // of 0 counts as not given.
  for (let i = length || 8; i > 0; i--) text += SYMBOLS[Math.floor(Math.random() * SYMBOLS.length)];
  return text;
}

export function containsString(text: unknown, part: unknown, ignoreCase = false): boolean {
  if (typeof text !== 'string' || typeof part !== 'string') return false;
  return ignoreCase ? text.toLowerCase().includes(part.toLowerCase()) : text.includes(part);
}

export function getFirstBetweenStrings(text: string, first: string, second = first): string | undefined {
  const begin = text.indexOf(first);
  if (begin < 0) return undefined;
  // Searching behind the first marker lets one marker serve as both: in "a|b|c|d" the search
  // starts at 2, finds 3 and gives "b".
  const end = text.indexOf(second, begin + first.length);
  return end < 0 ? undefined : text.slice(begin + first.length, end);
}

export function normalizeWhitespaces<T extends string | null | undefined>(text: T): T | string {
  // Null and undefined come back as they are; a text of blanks only becomes the empty text.
  return text?.replace(/\s+/g, ' ').trim() ?? text;
}

export function replaceAll<T>(text: T, search: string, replacement = ''): T | string {
  // Splitting and joining takes both texts literally, so neither "." nor "$&" has a special
  // meaning.
  return typeof text === 'string' ? text.split(search).join(replacement) : text;
}

/** Cuts a text to `max` characters, the mark "[...]" included. */
export function trimString(text: string, max?: number): string {
  if (max === undefined || text.length <= max) return text;
  // The mark takes 5 characters; below 10 it would leave fewer than 5 of the text, so it is
  // dropped.
  return max < 10 ? text.slice(0, max) : `${text.slice(0, max - 5)}[...]`;
}

export function stripOutHtml<T>(text: T): T | string {
  return typeof text === 'string' ? text.replace(/<[^>]*>/g, '') : text;
}

export function removeNonAsciiCharacters<T>(text: T): T | string {
  // Works on UTF-16 units, so both halves of an emoji go; line breaks are ASCII and stay.
  return typeof text === 'string' ? text.replace(/[^\x00-\x7f]/g, '') : text;
}

/** A person's name as the app shows it: "Berg, Anna", never longer than 30 characters. */
export function formatUserName(
  user: PersonName | null | undefined,
  options: { shortFirstName?: boolean; firstNameFirst?: boolean } = {},
): string | undefined {
  const { firstName, lastName, username } = user ?? {};
  // An empty name counts as missing, and whichever name is left stands alone.
  if (!firstName || !lastName) {
    const only = lastName || firstName || username;
    return only ? trimString(only, MAX_USER_NAME_LENGTH) : undefined;
  }
  // 28 characters remain for both names: 12 and 17 letters are too long together, 12 and 16 are
  // not.
  const tooLong = firstName.length + lastName.length > MAX_USER_NAME_LENGTH - ', '.length;
  const first = options.shortFirstName || tooLong ? `${firstName[0]}.` : firstName;
  // The last name gets what an initial leaves of the 30: 27 characters behind "A. ", 26 before ",
  // A.".
  return options.firstNameFirst
    ? `${first} ${trimString(lastName, MAX_USER_NAME_LENGTH - 'A. '.length)}`
    : `${trimString(lastName, MAX_USER_NAME_LENGTH - ', A.'.length)}, ${first}`;
}

export function humanReadableSize(bytes: number, iec = false, compact = false): string {
  const step = iec ? 1024 : 1000;
  if (Math.abs(bytes) < step) return `${bytes} B`;

  const units = iec
    ? ['KiB', 'MiB', 'GiB', 'TiB', 'PiB', 'EiB', 'ZiB', 'YiB']
    : ['kB', 'MB', 'GB', 'TB', 'PB', 'EB', 'ZB', 'YB'];
  // The first division is done here, so unit 0 already stands for thousands.
  let size = bytes / step;
  let unit = 0;
  // Stops at the last unit, however large the size still is. The absolute value lets negative
  // sizes climb as well.
  for (; Math.abs(size) >= step && unit < units.length - 1; unit++) size /= step;
  return `${numberText(size, 1)}${compact ? '' : ' '}${units[unit]}`;
}

/** Only true, 1 and the text "true" are true. */
export function toBoolean(value: unknown): boolean {
  return value === true || value === 1 || (typeof value === 'string' && value.trim().toLowerCase() === 'true');
}

export function isNumeric(value: unknown): boolean {
  // `Number` turns a blank text into 0, so blanks are ruled out first.
  if (typeof value === 'string') return value.trim() !== '' && Number.isFinite(Number(value));
  // `Number.isFinite` does not convert, so true, null and empty lists are no numbers.
  return Number.isFinite(value);
}

/** The whole number at the start of a numeric value; anything else comes back unchanged. */
export function parseInt<T>(value: T): T | number {
  return isNumeric(value) ? Number.parseInt(String(value), 10) : value;
}

/** A version as one comparable number: "9.8.0" gives 90800. */
export function parseVersion(version: unknown): number | undefined {
  if (typeof version !== 'string') return undefined;
  const [major, minor = '', patch = ''] = version.split('.');
  // Two digits for each later part make the order numeric: "9.8" gives 90800, below 100215 for
  // "10.2.15". This holds while minor and patch stay below 100.
  return Number(major + minor.padStart(2, '0') + patch.padStart(2, '0'));
}

/** The ending of a file name with its dot, or the empty text. */
export function getFileEnding(name: string): string {
  const dot = name.lastIndexOf('.');
  // A dot at the very end has nothing behind it and gives no ending.
  return dot < 0 || dot === name.length - 1 ? '' : name.slice(dot);
}

export function getFileNameWithoutExtension(path: string): string {
  return splitPath(path).name.split('.')[0];
}

export function splitPath(path: string): { root: string; name: string } {
  const slash = path.lastIndexOf('/');
  // Without a slash the index is -1: the root must then end at 0, as -1 would cut off only the
  // last character, and the name starts at 0.
  return { root: path.slice(0, Math.max(slash, 0)), name: path.slice(slash + 1) };
}
