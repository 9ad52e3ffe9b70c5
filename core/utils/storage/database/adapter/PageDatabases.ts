import { Injectable, inject } from '@angular/core';
import type { Database, Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import type { DatabaseEngine, Row } from 'core/utils/storage/database/adapter/DatabaseEngine';
import { loadSQLite } from 'core/utils/storage/database/adapter/loadSQLite';
import { Time } from 'core/utils/time/Time';
import { CONFIG } from 'core/utils/tokens/CONFIG';
import { DATABASE_IMAGES } from 'core/utils/tokens/DATABASE_IMAGES';
import { LOG } from 'core/utils/tokens/LOG';

/** A burst of writes is kept once, this long after its last one. */
const SAVE_AFTER_MS = 200;
const WRITES = /CREATE|INSERT|UPDATE|DELETE/;

/**
 * The databases of a desktop browser: they live in memory as long as the page, and an image of each is kept for the
 * next start. A database that is closed and opened again is found as it was, also when its image is not saved yet.
 */
@Injectable({ providedIn: 'root' })
export class PageDatabases {
  private readonly time = inject(Time);
  private readonly log = inject(LOG);
  private readonly config = inject(CONFIG);
  private readonly images = inject(DATABASE_IMAGES);
  private readonly databases = new Map<string, Promise<DatabaseEngine>>();

  open(name: string): Promise<DatabaseEngine> {
    let opening = this.databases.get(name);
    if (!opening) {
      opening = this.load(name);
      this.databases.set(name, opening);
      opening.catch(() => this.databases.delete(name));
    }
    return opening;
  }

  async dropAll(): Promise<void> {
    // What is still open goes on without an image, or the next burst would bring the old data back.
    this.databases.clear();
    await this.images.dropDatabases();
  }

  private async load(name: string): Promise<DatabaseEngine> {
    const [sqlite, image] = await Promise.all([loadSQLite(), this.images.loadDatabase(name)]);
    const database = new sqlite.oo1.DB(':memory:');
    if (image) restore(sqlite, database, image);

    const engine: DatabaseEngine = {
      // The engine answers at once and throws: an async function makes rejections of it.
      // eslint-disable-next-line @typescript-eslint/require-await
      run: async (statement, values) => {
        const rows = database.exec({ sql: statement, bind: values, rowMode: 'object', returnValue: 'resultRows' });
        if (WRITES.test(statement)) this.saveSoon(name, engine, () => sqlite.capi.sqlite3_js_db_export(database));
        return rows as Row[];
      },
      close: () => Promise.resolve(),
    };
    return engine;
  }

  private saveSoon(name: string, engine: DatabaseEngine, image: () => Uint8Array): void {
    if (!this.config.stage.session.persist) return;
    this.time.waitForLast(`dbPersistence${name}`, () => this.save(name, engine, image), SAVE_AFTER_MS);
  }

  private async save(name: string, engine: DatabaseEngine, image: () => Uint8Array): Promise<void> {
    if ((await this.databases.get(name)) !== engine) return;
    try {
      await this.images.saveDatabase(name, image());
    } catch (error) {
      // Nobody waits for the image; the next burst tries again.
      this.log.warn(`Image of database ${name} not saved`, error);
    }
  }
}

function restore(sqlite: Sqlite3Static, database: Database, image: Uint8Array): void {
  const { capi, wasm } = sqlite;
  const memory = wasm.allocFromTypedArray(image);
  const flags = capi.SQLITE_DESERIALIZE_FREEONCLOSE | capi.SQLITE_DESERIALIZE_RESIZEABLE;
  const result = capi.sqlite3_deserialize(database.pointer!, 'main', memory, image.length, image.length, flags);
  database.checkRc(result);
}
