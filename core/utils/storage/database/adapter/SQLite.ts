import { IsNilException, MalformedException } from 'core/utils/errors/$error';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { CircularJSON } from 'core/utils/storage/database/adapter/CircularJSON';
import { DBObjectStore, DBObjectStores } from 'core/utils/storage/database/adapter/DBObjectStore';
import type { DatabaseEngine, Row, Value } from 'core/utils/storage/database/adapter/DatabaseEngine';
import { PageDatabases } from 'core/utils/storage/database/adapter/PageDatabases';
import { QueryClause, QueryFilter } from 'core/utils/storage/database/adapter/QueryFilter';
import { SQLitePlugin } from 'core/utils/storage/database/adapter/SQLitePlugin';
import { StoreTable, StoredRecord } from 'core/utils/storage/database/adapter/StoreTable';
import { columnName } from 'core/utils/storage/database/adapter/columnName';
import { iteratePages } from 'core/utils/storage/database/adapter/iteratePages';
import { logQuery } from 'core/utils/storage/database/adapter/logQuery';

/** What is done with the pages of a store; an answer of false ends the reading. */
export type PageReader = (page: StoredRecord | StoredRecord[]) => unknown;

/** One open database. Every operation is one statement. */
export class SQLite {
  static readonly dbName = 'SQLite';
  private engine?: DatabaseEngine;
  private readonly tables = new Map<DBObjectStore, StoreTable>();

  constructor(
    private readonly name: string,
    private readonly stores: DBObjectStores,
  ) {}

  async open(): Promise<void> {
    if (!this.name) throw new IsNilException('Database ID is undefined');
    const databases = service(Platform).isBrowser ? service(PageDatabases) : service(SQLitePlugin);
    this.engine = await databases.open(this.name);
    const stores = Object.values(this.stores).filter((store) => store instanceof DBObjectStore);
    await Promise.all(stores.map((store) => this.run(this.table(store).creation)));
  }

  async close(): Promise<void> {
    await this.engine?.close();
  }

  /** Takes the record apart, so the caller hands over a copy. */
  add(store: DBObjectStore, record: StoredRecord): Promise<unknown> {
    return this.addBatch(store, [record]);
  }

  addBatch(store: DBObjectStore, records: StoredRecord[]): Promise<unknown> {
    const table = this.table(store);
    return this.run(
      table.insert(records.length),
      records.flatMap((record) => table.toRow(record)),
    );
  }

  addOrUpdateBatch(store: DBObjectStore, records: StoredRecord[]): Promise<unknown> {
    const table = this.table(store);
    return this.run(
      table.insertOrUpdate(records.length),
      records.flatMap((record) => table.toRow(record)),
    );
  }

  async get(store: DBObjectStore, filter?: QueryFilter): Promise<StoredRecord | undefined> {
    const [first] = await this.select(store, filter, ' LIMIT 1');
    return first;
  }

  getAll(store: DBObjectStore, filter?: QueryFilter): Promise<StoredRecord[]> {
    return this.select(store, filter);
  }

  /** Replaces the text of the record. The columns keep what they got when it was added, and reading gives theirs. */
  update(store: DBObjectStore, record: StoredRecord): Promise<unknown> {
    return this.run(this.table(store).update, [CircularJSON.stringify(record), record.$s.h]);
  }

  async delete(store: DBObjectStore, filter?: QueryFilter): Promise<unknown> {
    if (!filter) throw new IsNilException('Missing filter');
    // A condition whose value got lost would be left out, and take rows that nobody meant.
    if (!(filter instanceof QueryFilter) || !filter.isComplete()) throw new MalformedException('Corrupted filter');
    const { text, values } = this.clause(store, filter);
    return this.run(`DELETE FROM ${store.name}${text}`, values);
  }

  truncate(store: DBObjectStore): Promise<unknown> {
    return this.run(`DELETE FROM ${store.name};`);
  }

  async getSize(store: DBObjectStore): Promise<number> {
    const [row] = await this.run(`SELECT COUNT(*) FROM ${store.name};`);
    return Number(Object.values(row)[0]);
  }

  async getHashes(store: DBObjectStore): Promise<string[]> {
    const rows = await this.run(`SELECT hash FROM ${store.name} ORDER BY date ASC;`);
    return rows.map(({ hash }) => String(hash));
  }

  /** Hands over page after page in the order of their dates; pages of one record as the record itself. */
  iterate(store: DBObjectStore, reader: PageReader, filter: QueryFilter): Promise<void> {
    return iteratePages((page) => this.select(store, page), reader, filter);
  }

  private async select(store: DBObjectStore, filter?: QueryFilter, limit = ''): Promise<StoredRecord[]> {
    const table = this.table(store);
    const { text, values } = this.clause(store, filter);
    const rows = await this.run(`SELECT * FROM ${table.name}${text}${limit};`, values);
    return rows.map((row) => table.toRecord(row));
  }

  /** Names cannot be bound like values: only those of the store's own columns get into a statement. */
  private clause(store: DBObjectStore, filter?: QueryFilter): QueryClause {
    if (!filter) return { text: '', values: [] };
    const table = this.table(store);
    const columns = [...Object.keys(filter.where ?? {}).map(columnName), ...Object.keys(filter.orderBy ?? {})];
    const unknown = columns.find((column) => !table.hasColumn(column));
    if (unknown !== undefined) throw new MalformedException(`No column ${unknown} in ${table.name}`);
    return filter.build();
  }

  private table(store: DBObjectStore): StoreTable {
    let table = this.tables.get(store);
    if (!table) this.tables.set(store, (table = new StoreTable(store)));
    return table;
  }

  private run(statement: string, values: Value[] = []): Promise<Row[]> {
    logQuery(statement, values);
    return this.engine!.run(statement, values);
  }
}
