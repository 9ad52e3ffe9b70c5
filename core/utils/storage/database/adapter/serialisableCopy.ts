/**
 * A deep copy of a record as it can be stored: without functions, promises and missing values, at every depth. Lists
 * close up where something is left out. Circular and shared references stay references within the copy.
 */
export function serialisableCopy<T>(record: T, isLeftOut?: (member: string, record: object) => boolean): T {
  const copies = new Map<object, object>();

  const copy = (value: unknown): unknown => {
    // A date and its like know their own text form.
    if (typeof value !== 'object' || value === null || 'toJSON' in value) return value;
    const known = copies.get(value);
    if (known) return known;
    if (Array.isArray(value)) {
      const list: unknown[] = [];
      copies.set(value, list);
      for (const entry of value) if (isStorable(entry)) list.push(copy(entry));
      return list;
    }
    const fields: Record<string, unknown> = {};
    copies.set(value, fields);
    for (const key of Object.keys(value)) {
      const field = (value as Record<string, unknown>)[key];
      if (isStorable(field) && !isLeftOut?.(key, value)) fields[key] = copy(field);
    }
    return fields;
  };

  return copy(record) as T;
}

export function isStorable(value: unknown): boolean {
  return value !== undefined && typeof value !== 'function' && !(value instanceof Promise);
}
