const STORE = 'memory';

/** What the phone itself remembers over restarts, where the app's own clean-up does not reach. */
export class Memory {
  private database?: Promise<IDBDatabase>;
  private readonly records = new Map<string, object>();
  private readonly changed = new Set<string>();
  private readonly whenLoaded: (() => unknown)[] = [];

  constructor(private readonly name: string) {}

  /** A record that is kept whenever one of its fields is set. It holds the start values until `load` has run. */
  record<T extends object>(name: string, start: T): T {
    this.records.set(name, start);
    return new Proxy(start, {
      set: (record, field, value) => {
        const done = Reflect.set(record, field, value);
        this.changed.add(name);
        if (this.database) void this.set(name, { ...record });
        return done;
      },
    });
  }

  /** For whoever has to do something with what was kept, before the phone is ready. */
  onLoad(work: () => unknown): void {
    this.whenLoaded.push(work);
  }

  /** Fills the records with what was kept; those that somebody changed since the start stay as they are. */
  async load(): Promise<void> {
    this.database = this.open();
    for (const [name, record] of this.records) {
      if (!this.changed.has(name)) Object.assign(record, await this.get(name));
      else await this.set(name, { ...record });
    }
    for (const work of this.whenLoaded) await work();
  }

  get(key: string): Promise<unknown> {
    return this.run('readonly', (store) => store.get(key));
  }

  /** Once this has resolved, the value outlives a killed browser. */
  async set(key: string, value: unknown): Promise<void> {
    await this.run('readwrite', (store) => store.put(value, key));
  }

  async remove(key: string): Promise<void> {
    await this.run('readwrite', (store) => store.delete(key));
  }

  /** Resolves when all that was set before outlives the page. */
  async settled(): Promise<void> {
    await this.run('readwrite', (store) => store.count()); // changes are written one after the other
  }

  async clear(): Promise<void> {
    await this.run('readwrite', (store) => store.clear());
  }

  private async run<T>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => IDBRequest<T>): Promise<T> {
    const database = await (this.database ??= this.open());
    return new Promise((resolve, reject) => {
      const transaction = database.transaction(STORE, mode, { durability: 'strict' });
      const request = work(transaction.objectStore(STORE));
      transaction.oncomplete = () => resolve(request.result);
      transaction.onabort = () => reject(transaction.error);
    });
  }

  private open(): Promise<IDBDatabase> {
    return new Promise((resolve, reject) => {
      const request = indexedDB.open(this.name);
      request.onupgradeneeded = () => request.result.createObjectStore(STORE);
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });
  }
}
