import { isPlainObject, uniqBy } from 'es-toolkit';
import { isNumeric } from 'core/utils/helpers/texts';
import { isPromise } from 'core/utils/helpers/promises';
import { Visited, deepWalk } from 'core/utils/helpers/deepWalk';

type Missing = null | undefined;
type WithId = { id?: unknown };

/** Removes nothing where nothing stands, so `indexOf` may be handed over as it is. */
export function removeEntry<T>(list: T[], position: number): T[] {
  if (position >= 0) list.splice(position, 1);
  return list;
}

/** Puts an item into the list itself, in front of everything unless a place is given. */
export function insert<T>(list: T[], item: T, index = 0): T[] {
  list.splice(index, 0, item);
  return list;
}

/** Gives a list new contents, so that everybody who holds it sees them. */
export function override<T>(target: T[] | Missing, source: readonly T[] | Missing): T[] | undefined {
  if (!target || !source) return undefined;
  if (target === source) return target;
  target.length = 0;
  for (const item of source) target.push(item);
  return target;
}

export function clear<T>(list: T): T {
  if (Array.isArray(list)) list.length = 0;
  return list;
}

export function removeNil<T>(list: readonly (T | Missing)[] | Missing): T[] {
  return (list ?? []).filter((item) => isDefined(item));
}

/** Sorts the list itself, highest first. */
export function numericalSort<T extends number | string>(list: T[]): T[] {
  return list.sort((a, b) => Number(b) - Number(a));
}

export function rename<T extends object>(record: T, oldKey: string, newKey: string): T {
  const fields = record as Record<string, unknown>;
  if (oldKey === newKey || !Object.hasOwn(fields, oldKey)) return record;
  fields[newKey] = fields[oldKey];
  delete fields[oldKey];
  return record;
}

/** Completes a record, at every depth, where a value is null or not set. */
export function defaultsWithNull<T extends object | Missing>(target: T, defaults: object | Missing): T {
  if (!target || !defaults) return target;
  const fields = target as Record<string, unknown>;
  for (const [key, fallback] of Object.entries(defaults)) {
    const value = Object.hasOwn(fields, key) ? fields[key] : undefined;
    if (!isDefined(value)) fields[key] = fallback;
    else if (isPlainObject(value) && isPlainObject(fallback)) defaultsWithNull(value, fallback);
  }
  return target;
}

export function removeDuplicatesById<T extends WithId>(list: readonly T[]): T[] {
  return uniqBy(list, ({ id }) => id);
}

/** Finds by number, numeric text or a record with an `id`. */
export function findById<T extends WithId>(list: readonly T[] | Missing, wanted: unknown): T | undefined {
  if (!list) return undefined;
  const id = isNumeric(wanted) ? Number.parseInt(String(wanted), 10) : (wanted as WithId | Missing)?.id;
  if (!isDefined(id)) throw new Error('objToFind is nil');
  return list.find((item) => item.id === id);
}

/** A new list, sorted by the text of a date of the server. */
export function latestFirst<T>(list: readonly T[] | Missing, dateOf: (entry: T) => string | undefined): T[] {
  const byDate = (a: T, b: T) => {
    const [first = '', second = ''] = [dateOf(a), dateOf(b)];
    return first > second ? -1 : Number(first < second);
  };
  return [...(list ?? [])].sort(byDate);
}

export function isPrimitiveType(value: unknown): value is string | number | boolean {
  return ['string', 'number', 'boolean'].includes(typeof value);
}

export function isDefined<T>(value: T): value is NonNullable<T> {
  return value !== null && value !== undefined;
}

/** Leads back to what holds a value: these are not searched. */
const BACK_LINKS = ['$mapped', 'parent', 'assignment'];

/** Every nested value that satisfies the predicate, with the keys that lead to it. */
export function searchTree(
  value: unknown,
  predicate: (value: unknown, key?: string) => unknown,
): { value: unknown; path: string[] }[] {
  const found: { value: unknown; path: string[] }[] = [];
  deepWalk(value, (visited) => {
    if (visited.circular || (visited.key !== undefined && BACK_LINKS.includes(visited.key))) return false;
    if (predicate(visited.value, visited.key)) found.push({ value: visited.value, path: visited.path });
    return true;
  });
  return found;
}

/** Writes the keys of `searchTree` as a path, "[0].children[1]", without the last `pop` ones. */
export function getPath(keys: readonly (string | number)[], pop = 0): string {
  return keys
    .slice(0, Math.max(keys.length - pop, 0))
    .map((key, index) => (isNumeric(key) ? `[${key}]` : index ? `.${key}` : key))
    .join('');
}

/** Deletes functions, promises and cycles from the value itself. A list keeps its length. */
export function removeNonPersistable<T>(value: T): T {
  deepWalk(value, ({ value: nested, key, holder, circular }: Visited) => {
    if (!circular && typeof nested !== 'function' && !isPromise(nested)) return true;
    if (holder && key !== undefined) delete holder[key];
    return false;
  });
  return value;
}
