import { Pipe, PipeTransform } from '@angular/core';
import * as _ from 'core/utils/_';

type Search = string | null | undefined;

/** The entries in which one of the paths, such as "parent.name", leads to a text or number that contains the search. */
export function searchFilter<T extends object>(entries: T[], search: Search, paths: readonly string[]): T[];
export function searchFilter<T extends object>(
  entries: T[] | undefined,
  search: Search,
  paths: readonly string[],
): T[] | undefined;
export function searchFilter<T extends object>(
  entries: T[] | undefined,
  search: Search,
  paths: readonly string[],
): T[] | undefined {
  const wanted = search?.trim();
  if (!wanted) return entries;
  return entries?.filter((entry) =>
    paths.some((path) => {
      const value: unknown = _.get(entry, path);
      return _.containsString(typeof value === 'number' ? String(value) : value, wanted, true);
    }),
  );
}

@Pipe({ name: 'searchFilter', pure: false })
export class SearchFilterPipe implements PipeTransform {
  readonly transform = searchFilter;
}
