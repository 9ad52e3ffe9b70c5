import { Pipe, PipeTransform } from '@angular/core';
import * as _ from 'core/utils/_';

/** Sorts the list itself: the entries that have a value in the property first, or last. */
export function notNull<T extends object>(list: T[], property: keyof T, reverse?: boolean): T[];
export function notNull<T extends object>(list: T[] | undefined, property: keyof T, reverse?: boolean): T[] | undefined;
export function notNull<T extends object>(list: T[] | undefined, property: keyof T, reverse = false): T[] | undefined {
  const place = (entry: T) => Number(_.isDefined(entry[property]) === reverse);
  return list?.sort((a, b) => place(a) - place(b));
}

@Pipe({ name: 'notNull', pure: false })
export class NotNullPipe implements PipeTransform {
  readonly transform = notNull;
}
