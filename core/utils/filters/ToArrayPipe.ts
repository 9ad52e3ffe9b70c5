import { Pipe, PipeTransform } from '@angular/core';
import * as _ from 'core/utils/_';

/** The values of a record. Each one that is a record itself gets its key as the hidden property `$key`. */
export function toArray<T>(record: Readonly<Record<string, T>>): T[];
export function toArray<T>(other: T): T;
export function toArray(value: unknown): unknown {
  if (!_.isPlainObject(value)) return value;
  return Object.entries(value).map(([key, entry]: [string, unknown]) => {
    if (typeof entry === 'object' && entry !== null) {
      Object.defineProperty(entry, '$key', { value: key, configurable: true });
    }
    return entry;
  });
}

@Pipe({ name: 'toArray', pure: false })
export class ToArrayPipe implements PipeTransform {
  readonly transform = toArray;
}
