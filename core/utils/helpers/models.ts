import { isEqual, uniqBy } from 'es-toolkit';
import { deepWalk } from 'core/utils/helpers/deepWalk';
import { isPrimitiveType } from 'core/utils/helpers/lists';
import type { Identity } from 'core/utils/model/Model';
import { ModelName, SerializerMapping } from 'core/utils/storage/SerializerMapping';

type Missing = null | undefined;

/** An instance of a data class, its stored record, or a link that holds only the hash. */
export interface Identified {
  $s: Pick<Identity, 'h'> & Partial<Identity>;
}

function identity(value: unknown): Partial<Identity> | undefined {
  return (value as Partial<Identified> | Missing)?.$s;
}

export function isModel(value: unknown): value is Identified {
  return !!identity(value)?.h;
}

function hashOf(model: unknown): string | undefined {
  return typeof model === 'string' ? model : identity(model)?.h;
}

export function removeDuplicatesByHash<T extends Identified>(list: readonly T[]): T[] {
  return uniqBy(list, hashOf);
}

/** Finds a model by another instance of it or by its hash. */
export function findInstance<T>(list: readonly T[] | Missing, model: unknown): T | undefined {
  const hash = hashOf(model);
  return hash ? list?.find((item) => identity(item)?.h === hash) : undefined;
}

/** A new list without the model. */
export function removeInstance<T>(list: readonly T[] | Missing, model: unknown): T[] {
  if (!isModel(model)) throw new Error('Not a model');
  return (list ?? []).filter((item) => identity(item)?.h !== model.$s.h);
}

export function containsModel(list: readonly unknown[] | Missing, model: unknown): boolean {
  return findInstance(list, model) !== undefined;
}

/** Whether there is a model anywhere in the value. */
export function containsModelDeep(value: unknown): boolean {
  if (isPrimitiveType(value)) return false;
  let found = false;
  deepWalk(value, (visited) => {
    found ||= isModel(visited.value);
    return !found;
  });
  return found;
}

/** Equality by content: identity, time stamp and functions do not count. */
export function equalsModel(first: object, second: object): boolean {
  return isEqual(content(first), content(second));
}

function content(model: object): object {
  return Object.fromEntries(
    Object.entries(model).filter(([key, value]) => key !== '$s' && key !== 'timestamp' && typeof value !== 'function'),
  );
}

/** Whether a record has this type, also when it is not an instance of its class. */
export function instanceOf(value: unknown, type: number | ModelName): boolean {
  const id = typeof type === 'number' ? type : SerializerMapping[type];
  return id !== undefined && identity(value)?.n === id;
}
