import { isEqual } from 'es-toolkit';
import { Identified, isModel } from 'core/utils/helpers/models';
import { service } from 'core/utils/service';
import { isStorable } from 'core/utils/storage/database/adapter/serialisableCopy';
import { Time } from 'core/utils/time/Time';

type Fields = Record<string, unknown>;

export interface StoredForm {
  /** The value, with a link in place of every model in it. */
  root: unknown;
  /** The models that are not stored yet, each with links to the others. */
  models: Fields[];
}

/** So long the page stands still for a large site. In the background nobody notices, and timers are slow. */
const LONGEST_TURN_MS = 30;

/** The hash of a model in place of the model. */
export function linkTo(model: Identified): Identified {
  return { $s: { h: model.$s.h } };
}

/**
 * Brings a value into the form in which it is stored: every model once, however often it is held, and linked by its
 * hash. `stored` names the models that are stored already; those found here are added to it.
 */
export async function storedForm(
  value: unknown,
  stored: Set<string>,
  defaultsOf: (typeId: number) => Fields,
): Promise<StoredForm> {
  let turnBegan = performance.now();
  const copies = new Map<object, unknown>();
  const found: (Identified & Fields)[] = [];

  const copy = (held: unknown, defaults?: unknown): unknown => {
    if (!isModel(held)) return copyPlain(held, defaults);
    if (!stored.has(held.$s.h)) {
      stored.add(held.$s.h);
      found.push(held as Identified & Fields);
    }
    return linkTo(held);
  };

  const copyPlain = (held: unknown, defaults?: unknown): unknown => {
    if (typeof held !== 'object' || held === null || 'toJSON' in held) return held;
    const known = copies.get(held);
    if (known) return known;
    const target: Fields | unknown[] = Array.isArray(held) ? [] : {};
    copies.set(held, target);
    if (Array.isArray(target))
      for (const entry of held as unknown[]) target.push(isEmpty(entry) ? undefined : copy(entry));
    else copyFields(held as Fields, target, (defaults ?? {}) as Fields);
    return target;
  };

  /** An empty field is left out and comes back as its default. So one whose default is not empty must stay. */
  const copyFields = (from: Fields, to: Fields, defaults: Fields): void => {
    for (const [key, field] of Object.entries(from)) {
      if (!isStorable(field)) continue;
      if (!isEmpty(field) || !isEmpty(defaults[key])) to[key] = copy(field, defaults[key]);
    }
  };

  const copyModel = (
    model: Identified & Fields,
    isChanged: (field: unknown, byDefault: unknown) => boolean,
  ): Fields => {
    const { $s, ...fields } = model;
    const defaults = $s.n === undefined ? {} : defaultsOf($s.n);
    const changed = Object.entries(fields).filter(([key, field]) => isChanged(field, defaults[key]));
    const record: Fields = { $s: { ...$s } };
    copyFields(Object.fromEntries(changed), record, defaults);
    return record;
  };

  if (isModel(value)) stored.add(value.$s.h);
  const root = isModel(value) ? copyModel(value as Identified & Fields, () => true) : copyPlain(value);
  const models: Fields[] = [];
  // Grows while it is walked: the models found hold others.
  for (const model of found) {
    if (performance.now() - turnBegan > LONGEST_TURN_MS && !document.hidden) {
      await service(Time).delay();
      turnBegan = performance.now();
    }
    models.push(copyModel(model, (field, byDefault) => !isEqual(field, byDefault)));
  }
  return { root, models };
}

function isEmpty(value: unknown): boolean {
  return value === undefined || value === null || value === '';
}
