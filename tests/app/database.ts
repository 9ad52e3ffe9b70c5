import type { Page } from 'playwright-core';

type Row = Record<string, unknown>;
type Done = (answer: { rows: { length: number; item(index: number): Row } }) => void;
type Run = (sql: string, values: unknown[], ok: Done, err: (error: unknown) => void) => void;
type Intercept = (run: Run, ...call: Parameters<Run>) => void;

interface PhoneWindow {
  sqlitePlugin: { openDatabase(options: object, ...rest: unknown[]): { executeSql: Run } };
}

/** The rows that a statement gives, in a database of the phone. */
export function query(page: Page, name: string, statement: string, values: string[] = []): Promise<Row[]> {
  return page.evaluate(
    ([name, statement, ...values]) =>
      new Promise<Row[]>((resolve, reject) => {
        const { sqlitePlugin } = window as unknown as PhoneWindow;
        const database = sqlitePlugin.openDatabase({ name, location: 'default' });
        const collect: Done = ({ rows }) => resolve(Array.from({ length: rows.length }, (_, row) => rows.item(row)));
        database.executeSql(statement, values, collect, reject);
      }),
    [name, statement, ...values],
  );
}

/**
 * Stands between the app and the databases of its phone, from the next page on. It gets each statement with the way to
 * run it, and works in the page: it can use nothing from outside but the page's own functions.
 */
export async function interceptStatements(page: Page, intercept: Intercept): Promise<void> {
  await page.addInitScript(`(${wrapDatabases.toString()})(${intercept.toString()})`);
}

function wrapDatabases(intercept: Intercept): void {
  const wrap = () => {
    const { sqlitePlugin } = window as unknown as PhoneWindow;
    const { openDatabase } = sqlitePlugin;
    sqlitePlugin.openDatabase = (...options) => {
      const database = openDatabase(...options);
      const run = database.executeSql;
      database.executeSql = (...call) => intercept(run, ...call);
      return database;
    };
  };
  // Before the app, which opens its databases at this event.
  document.addEventListener('deviceready', wrap, { capture: true, once: true });
}
