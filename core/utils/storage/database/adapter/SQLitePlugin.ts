import { Injectable, inject } from '@angular/core';
import { FileSystem } from 'core/utils/files/FileSystem';
import { Platform } from 'core/utils/platform/Platform';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { answerWithin } from 'core/utils/plugin/answerWithin';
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

const LONGEST_STATEMENT_MS = 20_000;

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
    return engineOf(await this.ask('openDatabase', { name: `${name}.db`, location: 'default' }));
  }

  async dropAll(): Promise<void> {
    await this.platform.ready();
    const files = service(FileSystem);
    await files.clearDirectory(files.getSQLiteDirectory()!);
  }
}

/**
 * A phone may leave any statement unanswered. As they wait in line, the limit begins anew with every answer to an earlier
 * one; when a later one is answered, this one was passed over.
 */
function engineOf(database: NativeDatabase): DatabaseEngine {
  let asked = 0;
  let answered = { place: 0, at: 0 };

  const run: DatabaseEngine['run'] = (statement, values) => {
    const place = ++asked;
    const noteAnswer = () => (answered = { place, at: performance.now() });
    const execute = (resolve: Success<Row[]>, reject: Failure) =>
      database.executeSql(
        statement,
        values,
        ({ rows }) => {
          noteAnswer();
          resolve(allOf(rows));
        },
        (error) => {
          noteAnswer();
          // The log shows the text of real errors only.
          reject(Object.assign(new Error(error.message), error));
        },
      );
    return answerWithin(LONGEST_STATEMENT_MS, execute, () =>
      answered.place < place ? answered.at + LONGEST_STATEMENT_MS : 0,
    );
  };
  return { run, close: () => answerWithin(LONGEST_STATEMENT_MS, (ok, err) => database.close(ok, err)) };
}

function allOf(rows: ResultSet['rows']): Row[] {
  return Array.from({ length: rows.length }, (_, position) => rows.item(position));
}
