import { answer, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { kind } from 'phone/bridge/platform';
import { DatabaseThread } from 'phone/database/DatabaseThread';
import type { Outcome, Row, SqlValue } from 'phone/database/messages';
import { pathOf } from 'phone/files/addresses';
import { nameOf } from 'phone/files/FileStore';
import { databaseFolder } from 'phone/files/folders';
import { store } from 'phone/files/store';

interface ResultSet {
  rows: { length: number; item(index: number): Row };
  rowsAffected: number;
  insertId?: number;
}

interface DatabaseHandle {
  executeSql(sql: string, values?: unknown[] | null, ok?: Callback<ResultSet>, err?: Callback): void;
  close(ok?: Callback<void>, err?: Callback): void;
}

const thread = new DatabaseThread(kind ?? '');

/** SQLite databases that outlive the page. Each has its file in the phone's folder for them. */
export function sqlite() {
  store.onRemove((path) => {
    const folder = pathOf(databaseFolder);
    if (path.startsWith(`${folder}/`)) return thread.order({ kind: 'delete', database: nameOf(path) });
    return `${folder}/`.startsWith(`${path}/`) ? thread.order({ kind: 'delete' }) : undefined;
  });
  place('sqlitePlugin', { openDatabase });
  // After this script and not within it: a developer tool that asks where the thread comes from makes the browser read
  // the whole script once more.
  queueMicrotask(() => thread.start());
}

export async function eraseDatabases(): Promise<void> {
  await thread.order({ kind: 'delete' });
}

export async function setDatabasesFull(isFull: boolean): Promise<void> {
  await thread.order({ kind: 'fill', isFull });
}

function openDatabase({ name }: { name: string }, ok?: Callback<DatabaseHandle>, err?: Callback): DatabaseHandle {
  const handle: DatabaseHandle = {
    executeSql: (sql, values, okRun, errRun) =>
      answer('sqlitePlugin.executeSql', okRun, errRun, async () =>
        resultSet(await thread.order({ kind: 'run', database: name, sql, values: (values ?? []).map(bound) })),
      ),
    close: (okClose, errClose) =>
      answer('sqlitePlugin.close', okClose, errClose, async () => {
        await thread.order({ kind: 'close', database: name });
      }),
  };
  answer('sqlitePlugin.openDatabase', ok, err, async () => {
    // Ordered first, so that statements which come before the answer find the database open.
    const opened = thread.order({ kind: 'open', database: name });
    await store.createFolders(pathOf(databaseFolder));
    await store.createFile(`${pathOf(databaseFolder)}/${name}`);
    await opened;
    return handle;
  });
  return handle;
}

/** Texts and numbers are bound as they are, all else as its text. */
function bound(value: unknown): SqlValue {
  if (value === null || value === undefined) return null;
  return typeof value === 'number' || typeof value === 'string' ? value : JSON.stringify(value);
}

function resultSet({ rows, rowsAffected, insertId }: Outcome): ResultSet {
  return { rows: { length: rows.length, item: (index) => rows[index] }, rowsAffected, insertId };
}
