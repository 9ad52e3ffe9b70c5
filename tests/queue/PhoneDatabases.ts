import sqlite3InitModule, { type Database, type Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import type { DatabaseEngine, Row } from 'core/utils/storage/database/adapter/DatabaseEngine';

type Init = (options: { locateFile: (file: string) => string }) => Promise<Sqlite3Static>;

const loading = (sqlite3InitModule as Init)({
  locateFile: (file) => `node_modules/@sqlite.org/sqlite-wasm/dist/${file}`,
});

/** The databases of a phone: what is written stays, whatever happens to the app. */
export class PhoneDatabases {
  private readonly databases = new Map<string, Database>();
  isFull = false;
  /** Statements that fail. */
  refused?: RegExp;
  /** Statements that are never answered. */
  silent?: RegExp;
  /** Texts of rows that no statement can read, as Android's are when they are too big. */
  unreadable?: RegExp;

  async run(name: string, statement: string, values: readonly (string | number | null)[]): Promise<Row[]> {
    const { oo1 } = await loading;
    if (this.isFull && /^(INSERT|UPDATE|DELETE)/.test(statement)) throw new Error('database or disk is full');
    if (this.refused?.test(statement)) throw new Error('disk I/O error');
    if (this.silent?.test(statement)) return new Promise(() => undefined);
    const database = this.databases.get(name) ?? new oo1.DB(':memory:');
    this.databases.set(name, database);
    const rows = database.exec({ sql: statement, bind: [...values], rowMode: 'object', returnValue: 'resultRows' });
    if ((rows as Row[]).some(({ store }) => this.unreadable?.test(String(store)))) throw new Error('Row too big');
    return rows as Row[];
  }

  close(): void {
    for (const database of this.databases.values()) database.close();
    this.databases.clear();
  }
}

/** What one start of the app sees of the databases. */
export class AppDatabases {
  constructor(
    private readonly phone: PhoneDatabases,
    private readonly pass: (moment: 'before' | 'after', statement: string) => Promise<void>,
  ) {}

  open(name: string): Promise<DatabaseEngine> {
    return Promise.resolve({
      run: async (statement, values) => {
        await this.pass('before', statement);
        const rows = await this.phone.run(name, statement, values);
        await this.pass('after', statement);
        return rows;
      },
      close: () => Promise.resolve(),
    });
  }
}
