import { InjectionToken } from '@angular/core';
import type { Sqlite3Static } from '@sqlite.org/sqlite-wasm';

type Init = (options: { locateFile: (file: string) => string }) => Promise<Sqlite3Static>;

/** Where the engine's program lies. */
export const SQLITE_FOLDER = new InjectionToken<string>('SQLITE_FOLDER', {
  providedIn: 'root',
  factory: () => 'assets/',
});

let loading: Promise<Sqlite3Static> | undefined;

/** The engine is large and only a desktop browser needs it: it comes beside the first screen, not before it. */
export function loadSQLite(folder: string): Promise<Sqlite3Static> {
  loading ??= start(folder).catch((error: unknown) => {
    loading = undefined;
    throw error;
  });
  return loading;
}

async function start(folder: string): Promise<Sqlite3Static> {
  const init = (await import('@sqlite.org/sqlite-wasm')).default as Init;
  return init({ locateFile: (file) => folder + file });
}
