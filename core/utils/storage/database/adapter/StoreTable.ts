import type { Identity } from 'core/utils/model/Model';
import { removeAt, setAt, valueAt } from 'core/utils/storage/paths';
import { CircularJSON } from 'core/utils/storage/database/adapter/CircularJSON';
import type { DBObjectStore } from 'core/utils/storage/database/adapter/DBObjectStore';
import type { Row, Value } from 'core/utils/storage/database/adapter/DatabaseEngine';
import { columnName } from 'core/utils/storage/database/adapter/columnName';

/** A record as it lies in a table and comes back from it: plain data with its identity. */
export interface StoredRecord {
  $s: Identity;
  timestamp?: string | null;
  [field: string]: unknown;
}

/**
 * The table of one store. What filters can ask for has columns of its own: the hash, the date and the store's indexes;
 * the rest of a record is one text.
 *
 * A table is made once, on each phone by the version that first had the store. An index that is added, removed or moved
 * later has no column there, and every new row is refused: such a store needs a new name, and its old rows a way over.
 */
export class StoreTable {
  readonly name: string;
  readonly creation: string;
  readonly update: string;
  private readonly indexes: { path: string; column: string }[];
  private readonly placeholders: string;

  constructor(private readonly store: DBObjectStore) {
    this.name = store.name;
    this.indexes = (store.index ?? []).map(({ name, path }) => ({ path, column: columnName(name) }));
    const columns = this.indexes.map(({ column }) => `, ${column} VARCHAR(100)`).join('');
    this.creation = `CREATE TABLE IF NOT EXISTS ${this.name}( hash VARCHAR(10) PRIMARY KEY, date TEXT${columns}, store TEXT );`;
    this.update = `UPDATE ${this.name} SET store = ? WHERE hash = ?;`;
    const values = Array(this.indexes.length + 3).fill('?');
    this.placeholders = `(${values.join(',')})`;
  }

  insert(records: number): string {
    return `INSERT INTO ${this.name} VALUES ${Array(records).fill(this.placeholders).join(', ')};`;
  }

  /** A row that is there gets the new text and keeps its columns, as with an update. */
  insertOrUpdate(records: number): string {
    return this.insert(records).replace(/;$/, ' ON CONFLICT(hash) DO UPDATE SET store = excluded.store;');
  }

  hasColumn(name: string): boolean {
    return name === 'hash' || name === 'date' || this.indexes.some(({ column }) => column === name);
  }

  /** The values of a new row. Takes the record apart: what has a column of its own is not in the text as well. */
  toRow(record: StoredRecord): Value[] {
    const { $s, timestamp, ...rest } = record;
    const indexed = this.indexes.map(({ path }) => {
      const value = valueAt(rest, path) as string | number | boolean | null | undefined;
      removeAt(rest, path);
      return asText(value);
    });
    return [$s.h, asText(timestamp), ...indexed, CircularJSON.stringify(rest)];
  }

  toRecord(row: Row): StoredRecord {
    const record = {
      ...readText(row['store']),
      $s: { h: String(row['hash']), n: this.store.type! },
      timestamp: row['date'] as string | null,
    };
    for (const { path, column } of this.indexes) setAt(record, path, row[column] ?? null);
    return record;
  }
}

function asText(value: string | number | boolean | null | undefined): string | null {
  return value === undefined || value === null ? null : String(value);
}

/** A damaged text must not hide the other records. What the columns tell is still worth having, and so is the text. */
function readText(text: Value | undefined): Record<string, unknown> {
  try {
    return CircularJSON.parse(String(text)) as Record<string, unknown>;
  } catch {
    return { damagedText: String(text) };
  }
}
