import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { Config } from 'core/utils/config/Config';
import { DispensableAttributes } from 'core/utils/log/DispensableAttributes';
import { isCardId } from 'core/utils/log/isCardId';
import { maskSecrets } from 'core/utils/log/maskSecrets';
import { Platform } from 'core/utils/platform/Platform';

const LARGE_VALUE = 5000;
const LIMITS = { small: { string: 1000, list: 10 }, large: { string: 50, list: 3 } };
const LONGEST_FALLBACK = 1000;

/** Say nothing in a log and are long. */
const PREFIXES = [
  'http://localhost:8100/',
  'https://localhost/_app_file_/data/user/0/com.ostrelsystems.quillmaren/files/files/',
  'https://localhost/_app_file_/data/data/com.ostrelsystems.quillmaren/files/files/',
  'app://localhost/_app_file_/var/mobile/Containers/Data/Application/',
  'file:///var/mobile/Containers/Data/Application/',
];

type Holder = Record<string, unknown>;

const dispensable = new Set(DispensableAttributes);
const isLeftOut = (name: string, holder: object) => dispensable.has(name) || isCardId(name, holder);

/** Turns any value into a short text for the log and for reports, without credentials and personal data. */
@Injectable({ providedIn: 'root' })
export class Compressor {
  private readonly config = inject(Config);
  private readonly platform = inject(Platform);

  /** Never fails: what cannot be written becomes a text that says so. Of a long one, only so many characters count. */
  compress(value: unknown, characters = Infinity): string {
    if (value === undefined || value === null) return String(value);
    if (typeof value === 'string') return this.clean(value);
    if (typeof value !== 'object') return JSON.stringify((value as number).toString());
    try {
      const record = value instanceof Error ? { msg: value.message, stack: value.stack } : value;
      const isLarge = beginningOf(record, LARGE_VALUE).length >= LARGE_VALUE;
      const longest = isLarge ? LIMITS.large : LIMITS.small;
      return beginningOf(record, characters, (name, member, holder) => {
        if (isLeftOut(name, holder)) return undefined;
        if (typeof member === 'string') return _.trimString(this.clean(member), longest.string);
        if (!Array.isArray(member) || member === record || member.length <= longest.list) return member;
        return [...(member as unknown[]).slice(0, longest.list), `+${member.length - longest.list}`];
      });
    } catch (failure) {
      return this.describe(failure as Error, value as Holder);
    }
  }

  private clean(text: string): string {
    for (const prefix of [...PREFIXES, this.config.stage.api]) if (prefix) text = text.replaceAll(prefix, '');
    text = _.normalizeWhitespaces(shortenScripts(maskSecrets(text)));
    return this.platform.isBrowser ? text.replaceAll("'", '"') : text;
  }

  private describe({ message, stack }: Error, value: Holder): string {
    try {
      if (message.includes('Converting circular structure'))
        return `Log failed: ${this.clean(`${message} | ${stack}`)}`;
      const data = JSON.stringify(value['data'], function (this: object, name, member: unknown) {
        return isLeftOut(name, this) ? undefined : member;
      });
      return `Log failed: ${this.clean(`${data?.slice(0, LONGEST_FALLBACK)} (${message} | ${stack})`)}`;
    } catch {
      return 'Log failed!!!';
    }
  }
}

/** The JSON of a record, right for at least so many characters: a reply of a thousand users is not written for nothing. */
function beginningOf(
  record: object,
  characters: number,
  shorten = (_name: string, member: unknown, _holder: object): unknown => member,
): string {
  let written = 0;
  return JSON.stringify(record, function (this: object, name, member: unknown) {
    if (written >= characters) return undefined;
    const shown = shorten(name, member, this);
    if (typeof shown === 'string') written += shown.length;
    return shown;
  });
}

/** Scripts are loaded with the time behind their address, and that stands in every line of a call stack. */
function shortenScripts(text: string): string {
  const loadedAt = _.getFirstBetweenStrings(text, '.js?', ':');
  if (loadedAt) text = text.replaceAll(`?${loadedAt}`, '');
  return text.replace(/assets\/js\/(lib|app)s?(?:\.min)?\.js/g, '$1.js');
}
