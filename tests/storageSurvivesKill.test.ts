import { afterEach, beforeEach, expect, it } from 'vitest';
import type { Page } from 'playwright-core';
import { KillableBrowser } from 'phone/testing/KillableBrowser';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import { appAddress } from 'tests/app/startApp';

type Done = (answer: { rows: { length: number; item(index: number): { hash: string } } }) => void;

interface Database {
  executeSql(sql: string, values: unknown[], ok: Done, err: (error: unknown) => void): void;
}

/** What the page has while this test runs. */
interface PhoneWindow {
  sqlitePlugin: { openDatabase(options: object, ...rest: unknown[]): Database };
  confirmed(hash: string): void;
}

let server: DevServer;
let address: string;
let browser: KillableBrowser;

beforeEach(async () => {
  server = await createServer({ www: 'dist/www' });
  address = appAddress(await server.listen());
  browser = new KillableBrowser();
});

afterEach(async () => {
  await browser.throwAway();
  await server.close();
});

it('every record that the app was told is stored is there after the phone died in the middle of writing', async () => {
  const promised = new Set<string>();
  // The app writes a burst of records when it starts. Each time the phone dies a little later.
  for (const records of [2, 7, 15]) {
    const page = await browser.open('about:blank');
    await new Promise<void>((enough) => void startAndListen(page, promised, promised.size + records, enough));
    await browser.kill();
  }

  const page = await browser.open(address);
  const found = await storedHashes(page);
  expect(promised.size).toBeGreaterThanOrEqual(24);
  expect([...promised].filter((hash) => !found.includes(hash))).toEqual([]);
});

/** Collects the hashes of the records whose writing the phone confirms to the app. */
async function startAndListen(page: Page, promised: Set<string>, wanted: number, enough: () => void): Promise<void> {
  await page.exposeFunction('confirmed', (hash: string) => {
    promised.add(hash);
    if (promised.size >= wanted) enough();
  });
  await page.addInitScript(() => {
    const phone = window as unknown as PhoneWindow;
    const listen = () => {
      const { openDatabase } = phone.sqlitePlugin;
      phone.sqlitePlugin.openDatabase = (...args) => {
        const database = openDatabase(...args);
        const run = database.executeSql;
        database.executeSql = (sql, values, ok, err) => {
          const confirm: Done = (answer) => {
            if (sql.startsWith('INSERT INTO log_v2')) phone.confirmed(values[0] as string);
            ok(answer);
          };
          run(sql, values, confirm, err);
        };
        return database;
      };
    };
    // Before the app, which opens its databases at this event.
    document.addEventListener('deviceready', listen, { capture: true, once: true });
  });
  // The page dies while it loads, or soon after.
  await page.goto(address).catch(() => undefined);
}

function storedHashes(page: Page): Promise<string[]> {
  return page.evaluate(
    () =>
      new Promise<string[]>((resolve, reject) => {
        const { sqlitePlugin } = window as unknown as PhoneWindow;
        const database = sqlitePlugin.openDatabase({ name: 'app.db', location: 'default' });
        const collect: Done = ({ rows }) =>
          resolve(Array.from({ length: rows.length }, (_, index) => rows.item(index).hash));
        database.executeSql('SELECT hash FROM log_v2', [], collect, reject);
      }),
  );
}
