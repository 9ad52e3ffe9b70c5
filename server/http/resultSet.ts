import type { Fields } from 'server/http/Fields';

interface Referring {
  entities: Record<string, number | null>;
}

/**
 * One page of a list whose entries name other records by id, with a table of these records for each kind of reference.
 * The app refuses the whole list when a table is missing.
 */
export function resultSet<T extends Referring>(
  query: Fields,
  entries: T[],
  tables: Record<string, { id: number }[]>,
): { result: T[]; entities: Record<string, Record<number, unknown>>; amount?: number } {
  const page = query.number('page') ?? 1;
  const size = query.number('results') ?? 50;
  return {
    result: entries.slice((page - 1) * size, page * size),
    entities: Object.fromEntries(
      Object.entries(tables).map(([kind, records]) => [kind, Object.fromEntries(records.map((one) => [one.id, one]))]),
    ),
    ...(query.flag('withAmount') && { amount: entries.length }),
  };
}
