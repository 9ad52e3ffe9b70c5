import { Injectable, inject } from '@angular/core';
import { FileSystem } from 'core/utils/files/FileSystem';
import { Platform } from 'core/utils/platform/Platform';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { NO_LIMIT, PluginManager } from 'core/utils/plugin/PluginManager';
import { service } from 'core/utils/service';
import type { DatabaseEngine, Row, Value } from 'core/utils/storage/database/adapter/DatabaseEngine';

interface ResultSet {
  rows: { length: number; item(position: number): Row };
}

interface NativeDatabase {
  executeSql(
    statement: string,
    values: readonly Value[],
    ok: Success<ResultSet>,
    err: (error: { message: string }) => void,
  ): void;
  close(ok: Success, err: Failure): void;
}

interface SQLiteFacility {
  openDatabase(
    options: { name: string; location: 'default' },
    ok: Success<NativeDatabase>,
    err: Failure,
  ): NativeDatabase;
}

/** The phone's own databases. */
@Injectable({ providedIn: 'root' })
export class SQLitePlugin extends PluginManager<SQLiteFacility> {
  private readonly platform = inject(Platform);

  constructor() {
    // Whoever opens a database has a limit of his own.
    super({ PLUGIN_PATH: 'sqlitePlugin', PLUGIN_NAME: 'SQLitePlugin', limitsMs: { openDatabase: NO_LIMIT } });
  }

  /** Waits for the phone, because the log opens its database while the app is still starting. */
  async open(name: string): Promise<DatabaseEngine> {
    await this.platform.ready();
    await this.onLoad();
    const database = await this.ask('openDatabase', { name: `${name}.db`, location: 'default' });
    return {
      run: (statement, values) =>
        new Promise((resolve, reject) =>
          database.executeSql(
            statement,
            values,
            ({ rows }) => resolve(allOf(rows)),
            // The log shows the text of real errors only.
            (error) => reject(Object.assign(new Error(error.message), error)),
          ),
        ),
      close: () => new Promise((resolve, reject) => database.close(resolve, reject)),
    };
  }

  async dropAll(): Promise<void> {
    await this.platform.ready();
    const files = service(FileSystem);
    await files.clearDirectory(files.getSQLiteDirectory()!);
  }
}

function allOf(rows: ResultSet['rows']): Row[] {
  return Array.from({ length: rows.length }, (_, position) => rows.item(position));
}
