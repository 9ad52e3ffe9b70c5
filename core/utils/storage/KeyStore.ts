/**
 * Values by key in the web view's IndexedDB. It holds more than the local storage, and what it has confirmed is on the
 * disk. Every operation opens the store anew, so that it can always be deleted from outside.
 */
export class KeyStore<T> {
  constructor(
    private readonly database: string,
    private readonly name: string,
  ) {}

  load(key: string): Promise<T | undefined> {
    return this.run('readonly', (values) => values.get(key) as IDBRequest<T | undefined>);
  }

  loadAll(): Promise<T[]> {
    return this.run('readonly', (values) => values.getAll() as IDBRequest<T[]>);
  }

  async save(key: string, value: T): Promise<void> {
    await this.run('readwrite', (values) => values.put(value, key));
  }

  async remove(key: string): Promise<void> {
    await this.run('readwrite', (values) => values.delete(key));
  }

  async clear(): Promise<void> {
    await this.run('readwrite', (values) => values.clear());
  }

  private async run<R>(mode: IDBTransactionMode, work: (values: IDBObjectStore) => IDBRequest<R>): Promise<R> {
    const database = await this.open();
    try {
      const transaction = database.transaction(this.name, mode, { durability: 'strict' });
      const request = work(transaction.objectStore(this.name));
      await new Promise((resolve, reject) => {
        transaction.oncomplete = resolve;
        transaction.onabort = () => reject(transaction.error);
      });
      return request.result;
    } finally {
      database.close();
    }
  }

  private open(): Promise<IDBDatabase> {
    return new Promise((resolve, reject) => {
      const opening = indexedDB.open(this.database);
      opening.onupgradeneeded = () => opening.result.createObjectStore(this.name);
      opening.onsuccess = () => resolve(opening.result);
      opening.onerror = () => reject(opening.error);
    });
  }
}
