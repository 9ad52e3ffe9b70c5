import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Page } from 'playwright-core';
import { KillableBrowser } from 'phone/testing/KillableBrowser';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import type { Fault } from 'server/http/Failures';
import { grantEverything, logIn } from 'tests/app/guard';
import { appAddress } from 'tests/app/startApp';

interface Statement {
  moment: 'before' | 'after';
  text: string;
}

type Done = (answer: { rows: { length: number } }) => void;

interface Database {
  executeSql(sql: string, values: unknown[], ok: Done, err: (error: unknown) => void): void;
}

/** What the page has while this test runs. */
interface PhoneWindow {
  sqlitePlugin: { openDatabase(options: object, ...rest: unknown[]): Database };
  dieAt?: Statement;
  die(): void;
}

/** A fault that the app reports to the server through its queue. */
const FAULT = 'The cellar door is stuck';

let server: DevServer;
let address: string;
let browser: KillableBrowser;

const arrived = () => server.company.feedbacks.filter(({ message }) => message.includes(FAULT)).length;

beforeEach(async () => {
  server = await createServer({ www: 'dist/www' });
  address = appAddress(await server.listen());
  browser = new KillableBrowser();
});

afterEach(async () => {
  await browser.throwAway();
  await server.close();
});

it.each<{ moment: string; copies: number; statement?: Statement; offline?: boolean; fault?: Fault }>([
  { moment: 'right after it was saved', copies: 1, offline: true },
  { moment: 'between storing and sending', copies: 1, statement: { moment: 'after', text: 'INSERT INTO requests' } },
  // Nobody can tell whether the reply got lost or was never sent.
  { moment: 'while the server works on it', copies: 2, fault: { kind: 'delay', ms: 5000 } },
  { moment: 'when the reply got lost', copies: 2, fault: { kind: 'lostAnswer' } },
  { moment: 'between reply and deletion', copies: 2, statement: { moment: 'before', text: 'DELETE FROM requests' } },
])('a queued request gets to the server when the phone dies $moment', async (death) => {
  const page = await browser.open('about:blank');
  const dead = watchDatabase(page);
  await page.goto(address);
  await grantEverything(page);
  await logIn(page);
  await page.waitForTimeout(1000); // the session is on the phone
  if (death.offline) await page.evaluate(() => window.phone.network.set('none'));
  if (death.fault) server.fail({ ...death.fault, route: 'feedbacks', times: 1 });
  await page.evaluate((statement) => ((window as unknown as PhoneWindow).dieAt = statement), death.statement);
  await raiseFault(page);

  if (death.statement) await dead;
  else await vi.waitFor(async () => expect(death.fault ? arrived() : await rowsOf(page)).toBe(1), { timeout: 10_000 });
  await browser.kill();

  const restarted = await browser.open(address);
  await restarted.waitForSelector('start-view'); // until then the phone itself is starting
  await restarted.evaluate(() => window.phone.network.set('wifi')); // the phone is where it was
  await vi.waitFor(() => expect(arrived()).toBe(death.copies), { timeout: 20_000 });
  await vi.waitFor(async () => expect(await rowsOf(restarted)).toBe(0), { timeout: 10_000 });
  expect(arrived()).toBe(death.copies);
});

async function raiseFault(page: Page): Promise<void> {
  await page.evaluate((message) => {
    setTimeout(() => {
      throw new Error(message);
    });
  }, FAULT);
}

/** Resolves when the phone has come to the statement at which it dies; it never gets an answer to that. */
async function watchDatabase(page: Page): Promise<void> {
  const dead = new Promise<void>((resolve) => void page.exposeFunction('die', resolve));
  await page.addInitScript(() => {
    const phone = window as unknown as PhoneWindow;
    const listen = () => {
      const { openDatabase } = phone.sqlitePlugin;
      phone.sqlitePlugin.openDatabase = (...args) => {
        const database = openDatabase(...args);
        const run = database.executeSql;
        database.executeSql = (sql, values, ok, err) => {
          const isLast = !!phone.dieAt && sql.startsWith(phone.dieAt.text);
          if (isLast && phone.dieAt!.moment === 'before') return phone.die();
          run(sql, values, isLast ? () => phone.die() : ok, err);
        };
        return database;
      };
    };
    // Before the app, which opens its databases at this event.
    document.addEventListener('deviceready', listen, { capture: true, once: true });
  });
  return dead;
}

function rowsOf(page: Page): Promise<number> {
  return page.evaluate(
    () =>
      new Promise<number>((resolve, reject) => {
        const { sqlitePlugin } = window as unknown as PhoneWindow;
        const database = sqlitePlugin.openDatabase({ name: '101.db', location: 'default' });
        database.executeSql('SELECT hash FROM requests', [], ({ rows }) => resolve(rows.length), reject);
      }),
  );
}
