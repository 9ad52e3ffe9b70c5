import sqlite3InitModule, {
  type Database,
  type SAHPoolUtil,
  type Sqlite3Static,
  type SqlValue,
} from '@sqlite.org/sqlite-wasm';
import type { Outcome, Row } from 'phone/database/messages';

/** A database has a file, a write-ahead log and now and then a journal. */
const FILES_PER_DATABASE = 3;
const RETRY_MS = 50;
const PATIENCE_MS = 10_000;

/** The SQLite files of one phone, each opened once. */
export class Databases {
  private readonly open = new Map<string, { database: Database; users: number }>();
  private engine?: Promise<{ sqlite: Sqlite3Static; pool: SAHPoolUtil }>;
  isStorageFull = false;

  private readonly folder: string;

  constructor(
    private readonly phone: string,
    private readonly engineUrl: string,
  ) {
    this.folder = `phone/databases/${phone}`;
  }

  /**
   * A phone has its databases at hand before any app starts. A new one has none yet, and its engine would only take the
   * processor from the app that is starting.
   */
  async startIfUsed(): Promise<void> {
    if (await this.haveFolder()) await this.start();
  }

  async openDatabase(name: string): Promise<void> {
    const found = this.open.get(name);
    if (found) {
      found.users++;
      return;
    }
    const { pool } = await this.start();
    await pool.reserveMinimumCapacity(pool.getFileCount() + (this.open.size + 1) * FILES_PER_DATABASE);
    const database = new pool.OpfsSAHPoolDb(`/${name}`);
    // A single user of the file needs no shared memory for its write-ahead log, which browsers do not have.
    database.exec('PRAGMA locking_mode=exclusive; PRAGMA journal_mode=wal; PRAGMA synchronous=normal;');
    this.open.set(name, { database, users: 1 });
  }

  async run(name: string, sql: string, values: SqlValue[]): Promise<Outcome> {
    const { sqlite } = await this.start();
    const database = this.open.get(name)?.database;
    if (!database) throw new Error(`Database ${name} is not open`);
    const changesBefore = database.changes(true);
    const statement = database.prepare(sql);
    try {
      const isReading = sqlite.capi.sqlite3_stmt_readonly(statement.pointer!) !== 0;
      if (this.isStorageFull && !isReading) throw new Error('database or disk is full');
      if (values.length) statement.bind(values);
      const rows: Row[] = [];
      while (statement.step()) rows.push(statement.get({}));
      if (isReading) return { rows, rowsAffected: 0 };
      const insertId = Number(sqlite.capi.sqlite3_last_insert_rowid(database.pointer!));
      return { rows, rowsAffected: database.changes(true) - changesBefore, insertId };
    } finally {
      statement.finalize();
    }
  }

  closeDatabase(name: string): void {
    const found = this.open.get(name);
    if (!found) throw new Error(`Database ${name} is not open`);
    if (--found.users > 0) return;
    found.database.close();
    this.open.delete(name);
  }

  /** Deletes one database, or all. Whoever still has it open gets errors from now on. */
  async delete(name?: string): Promise<void> {
    const { pool } = await this.start();
    for (const [openName, { database }] of this.open) {
      if (name !== undefined && name !== openName) continue;
      database.close();
      this.open.delete(openName);
    }
    if (name === undefined) await pool.wipeFiles();
    else for (const ending of ['', '-wal', '-journal']) pool.unlink(`/${name}${ending}`);
  }

  start(): Promise<{ sqlite: Sqlite3Static; pool: SAHPoolUtil }> {
    this.engine ??= this.startEngine().catch((error: unknown) => {
      this.engine = undefined; // the next order tries again
      throw error;
    });
    return this.engine;
  }

  private async haveFolder(): Promise<boolean> {
    let folder = await navigator.storage.getDirectory();
    try {
      for (const name of this.folder.split('/')) folder = await folder.getDirectoryHandle(name);
      return true;
    } catch {
      return false;
    }
  }

  private async startEngine(): Promise<{ sqlite: Sqlite3Static; pool: SAHPoolUtil }> {
    const locate = { locateFile: () => this.engineUrl };
    const sqlite = await (sqlite3InitModule as (options: typeof locate) => Promise<Sqlite3Static>)(locate);
    const deadline = Date.now() + PATIENCE_MS;
    const options = {
      name: `phone-${this.phone}`,
      directory: this.folder,
      forceReinitIfPreviouslyFailed: true,
      // Or a failed start would delete all databases.
      preserveOnInitFailure: true,
      verbosity: 0, // what fails is tried again, see below
    };
    for (;;) {
      try {
        return { sqlite, pool: await sqlite.installOpfsSAHPoolVfs(options) };
      } catch (error) {
        // After a reload the old page's files take a moment to go. A second open page never lets go of them.
        if (Date.now() > deadline) throw error;
        await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
      }
    }
  }
}
