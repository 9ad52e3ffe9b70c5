import { stringify } from 'flatted';
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { Page } from 'playwright-core';
import { KillableBrowser } from 'phone/testing/KillableBrowser';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import { grantEverything, logIn, openMenu, popupText } from 'tests/app/guard';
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
  const found = await query(page, 'app.db', 'SELECT hash FROM log_v2');
  expect(promised.size).toBeGreaterThanOrEqual(24);
  expect([...promised].filter((hash) => !found.includes(hash))).toEqual([]);
});

it('what a user has reported without a connection is listed after the phone died, and then sent', async () => {
  const message = 'The cellar door is stuck';
  const page = await browser.open(address);
  await grantEverything(page);
  await logIn(page);
  await page.evaluate(() => window.phone.network.set('none'));
  await openMenu(page, 'Report an error');
  await page.fill('feedback-form textarea', message);
  await page.click('feedback-form ion-button[type=submit]');
  await page.waitForSelector('feedback-form', { state: 'detached' });
  await browser.kill();

  const restarted = await browser.open(address);
  const waiting = restarted.locator('app-header .entry', { hasText: 'Sync' });
  await expect.poll(() => waiting.innerText(), { timeout: 10_000 }).toContain('1');
  await waiting.click();
  await expect.poll(() => restarted.locator('sync li').allInnerTexts()).toEqual([expect.stringContaining(message)]);
  expect(server.company.feedbacks).toEqual([]);

  await restarted.evaluate(() => window.phone.network.set('wifi'));
  const arrived = () => server.company.feedbacks.filter((feedback) => feedback.message.includes(message));
  await expect.poll(() => arrived().length, { timeout: 20_000 }).toBe(1);
  await expect.poll(() => waiting.innerText()).not.toMatch(/\d/);
});

it('a user is told what will not be sent, also when the phone dies before he has read it', async () => {
  const page = await browser.open(address);
  await grantEverything(page);
  // Left by an earlier login, and damaged since.
  const details = 'The cellar door is stuck';
  await query(page, '101.db', 'CREATE TABLE requests( hash PRIMARY KEY, date, req_id, unique_marker, store );');
  await query(page, '101.db', "INSERT INTO requests VALUES ('aaaaa', '2026', '1', NULL, ?);", [
    stringify({ options: { description: { details } } }),
  ]);
  await logIn(page);
  await expect.poll(() => popupText(page)).toContain(details);
  await expect.poll(() => query(page, '101.db', 'SELECT hash FROM requests')).toEqual([]);
  await browser.kill();

  const restarted = await browser.open(address);
  await expect.poll(() => popupText(restarted), { timeout: 10_000 }).toContain(details);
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

/** The hashes of the rows that a statement gives. */
function query(page: Page, name: string, statement: string, values: string[] = []): Promise<string[]> {
  return page.evaluate(
    ([name, statement, ...values]) =>
      new Promise<string[]>((resolve, reject) => {
        const { sqlitePlugin } = window as unknown as PhoneWindow;
        const database = sqlitePlugin.openDatabase({ name, location: 'default' });
        const collect: Done = ({ rows }) =>
          resolve(Array.from({ length: rows.length }, (_, index) => rows.item(index).hash));
        database.executeSql(statement, values, collect, reject);
      }),
    [name, statement, ...values],
  );
}
