import type { Model } from 'core/utils/model/Model';
import { modelHash } from 'core/utils/model/modelHash';
import { service } from 'core/utils/service';
import type { IDBManager, Stored } from 'core/utils/storage/database/adapter/IDBManager';
import { QueryFilter } from 'core/utils/storage/database/adapter/QueryFilter';
import { LOG } from 'core/utils/tokens/LOG';

const PAGE = 50;

interface RowReader<T extends Model> {
  read: (page: Stored<T>[]) => unknown;
  /** Of a row that the database cannot read. */
  skip: (hash: string, error: unknown) => unknown;
  isWanted?: (hash: string) => boolean;
}

/** Hands over all rows of a store. One that the database cannot read takes no others with it. */
export async function readRows<T extends Model>(store: IDBManager<T>, reader: RowReader<T>): Promise<void> {
  try {
    await store.iterate(reader.read, new QueryFilter({ limit: PAGE }));
  } catch (error) {
    service(LOG).warn('Queue read row by row', error);
    await readEach(store, reader);
  }
}

async function readEach<T extends Model>(
  store: IDBManager<T>,
  { read, skip, isWanted = () => true }: RowReader<T>,
): Promise<void> {
  let readable: string | undefined;
  for (const hash of (await store.getHashes()).filter(isWanted)) {
    let row: Stored<T> | undefined;
    try {
      row = await store.get(hash);
      readable = hash;
    } catch (error) {
      if (!(await isUnreadable(store, hash, readable))) throw error;
      await skip(hash, error);
    }
    if (row) await read([row]);
  }
}

/**
 * To be called when a row could not be read: whether the database fails at this one alone, as Android does at one of some
 * megabytes. Then others can be read, and it cannot, however often one asks.
 */
export async function isUnreadable<T extends Model>(
  store: IDBManager<T>,
  hash: string,
  readable?: string,
): Promise<boolean> {
  const canRead = (one: string) =>
    store.get(one).then(
      () => true,
      () => false,
    );
  // A row that is not there: when it is the only one, there are no others to ask for.
  if (!(await canRead(modelHash()))) return false;
  const others = readable ? [readable] : (await store.getHashes()).filter((other) => other !== hash).reverse();
  let canReadOthers = !others.length;
  for (const other of others) if ((canReadOthers = await canRead(other))) break;
  return canReadOthers && !(await canRead(hash));
}
