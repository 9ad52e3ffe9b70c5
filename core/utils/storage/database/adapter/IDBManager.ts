import type { Model } from 'core/utils/model/Model';
import type { QueryFilter } from 'core/utils/storage/database/adapter/QueryFilter';

type Method = (...args: never[]) => unknown;

/** A record as it comes back from its store: plain data. `Serializer.deserialize` makes an instance of it. */
export type Stored<T extends Model> = { [Field in keyof T as T[Field] extends Method ? never : Field]: T[Field] };

/** A filter, a model or the hash of one. */
export type Selection = QueryFilter | Pick<Model, '$s'> | string;

/** What can be done with the records of one store. */
export interface IDBManager<T extends Model> {
  add(record: T): Promise<void>;
  /** Adds all of them or none. */
  addBatch(records: T[]): Promise<void>;
  update(record: Stored<T>): Promise<void>;
  get(selection?: Selection): Promise<Stored<T> | undefined>;
  getAll(filter?: QueryFilter): Promise<Stored<T>[]>;
  delete(selection: Selection): Promise<void>;
  truncate(): Promise<void>;
  getSize(): Promise<number>;
  /** In the order of the dates. Also tells of records that the database cannot read, as they are too big or damaged. */
  getHashes(): Promise<string[]>;
  /**
   * Hands over the records in the order of their dates: one by one, or with a `limit` above 1 in lists of that length.
   * Waits for what the reader returns; an answer of false ends the reading.
   */
  iterate<Page extends Stored<T> | Stored<T>[] = Stored<T>>(
    reader: (page: Page) => unknown,
    filter?: QueryFilter,
  ): Promise<void>;
  /** Closes the database for all its stores. Only for the moment before the app reloads. */
  close(): Promise<void>;
}
