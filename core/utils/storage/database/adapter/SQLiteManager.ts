import { ClosedException, IsNilException, NotAllowed } from 'core/utils/errors/$error';
import type { Model } from 'core/utils/model/Model';
import { service } from 'core/utils/service';
import type { DBObjectStore, DBObjectStores } from 'core/utils/storage/database/adapter/DBObjectStore';
import type { IDBManager, Selection, Stored } from 'core/utils/storage/database/adapter/IDBManager';
import { QueryFilter } from 'core/utils/storage/database/adapter/QueryFilter';
import type { PageReader, SQLite } from 'core/utils/storage/database/adapter/SQLite';
import type { StoredRecord } from 'core/utils/storage/database/adapter/StoreTable';
import { serialisableCopy } from 'core/utils/storage/database/adapter/serialisableCopy';
import { CONNECTIONS } from 'core/utils/tokens/CONNECTIONS';

/** The records of one store of one database. */
export abstract class SQLiteManager<T extends Model> implements IDBManager<T> {
  private connection?: Promise<SQLite>;
  private closed = false;

  protected constructor(
    private readonly database: string,
    private readonly stores: DBObjectStores,
    private readonly store: DBObjectStore,
    autoClose: boolean,
  ) {
    // Opens now; a failure shows at the first operation, which tries again.
    this.connect().catch(() => undefined);
    if (autoClose) service(CONNECTIONS).autoClose(database, () => (this.closed = true));
  }

  async add(record: T): Promise<void> {
    if (!record) throw new IsNilException();
    if (!this.store.type) throw new NotAllowed('Invalid table scheme');
    this.checkType(record);
    const copy = stored(serialisableCopy(record));
    await (await this.connect()).add(this.store, copy);
  }

  /** One statement for all: either every record is added or none. */
  async addBatch(records: T[]): Promise<void> {
    const copies = copyAll(records);
    await (await this.connect()).addBatch(this.store, copies);
  }

  /** Like `addBatch`, but a record that is there already is updated. */
  async addOrUpdateBatch(records: T[]): Promise<void> {
    const copies = copyAll(records);
    await (await this.connect()).addOrUpdateBatch(this.store, copies);
  }

  async update(record: Stored<T>): Promise<void> {
    if (!record) throw new IsNilException();
    this.checkType(stored(record));
    await (await this.connect()).update(this.store, stored(record));
  }

  async get(selection?: Selection): Promise<Stored<T> | undefined> {
    const record = await (await this.connect()).get(this.store, toFilter(selection));
    return record as Stored<T> | undefined;
  }

  async getAll(filter?: QueryFilter): Promise<Stored<T>[]> {
    return (await (await this.connect()).getAll(this.store, filter)) as unknown as Stored<T>[];
  }

  async delete(selection: Selection): Promise<void> {
    await (await this.connect()).delete(this.store, toFilter(selection));
  }

  async truncate(): Promise<void> {
    await (await this.connect()).truncate(this.store);
  }

  async getSize(): Promise<number> {
    return (await this.connect()).getSize(this.store);
  }

  async getHashes(): Promise<string[]> {
    return (await this.connect()).getHashes(this.store);
  }

  async iterate<Page extends Stored<T> | Stored<T>[] = Stored<T>>(
    reader: (page: Page) => unknown,
    { where = {}, orderBy = { date: false }, limit = 1 }: Partial<QueryFilter> = {},
  ): Promise<void> {
    if (!reader) throw new IsNilException('Callback missing');
    const database = await this.connect();
    await database.iterate(this.store, reader as unknown as PageReader, new QueryFilter({ where, orderBy, limit }));
  }

  async close(): Promise<void> {
    await (await this.connect()).close();
  }

  private connect(): Promise<SQLite> {
    if (this.closed) return Promise.reject(new ClosedException());
    if (!this.connection) {
      this.connection = service(CONNECTIONS).open(this.database, this.stores);
      this.connection.catch(() => (this.connection = undefined));
    }
    return this.connection;
  }

  private checkType({ $s }: Pick<Model, '$s'>): void {
    if ($s?.n !== this.store.type) throw new NotAllowed('Invalid type');
  }
}

/** Any model can be stored, whatever fields its class declares. */
function stored(record: object): StoredRecord {
  return record as StoredRecord;
}

function copyAll(records: object[]): StoredRecord[] {
  if (!records) throw new IsNilException();
  return records.map((record) => stored(serialisableCopy(record)));
}

function toFilter(selection: Selection | undefined): QueryFilter | undefined {
  if (!selection) return undefined;
  if (selection instanceof QueryFilter) return selection;
  return new QueryFilter({ where: { hash: typeof selection === 'string' ? selection : selection.$s.h } });
}
