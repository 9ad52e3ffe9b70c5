import { expect, it, vi } from 'vitest';
import type { Page } from 'playwright-core';
import type { Fault } from 'server/http/Failures';
import { interceptStatements, query } from 'tests/app/database';
import { grantEverything, logIn } from 'tests/app/guard';
import { useKillablePhone } from 'tests/app/killablePhone';

interface Statement {
  moment: 'before' | 'after';
  text: string;
}

/** What the page has while this test runs. */
interface MortalWindow {
  dieAt?: Statement;
  die(): void;
}

const phone = useKillablePhone();

/** A fault that the app reports to the server through its queue. */
const FAULT = 'The cellar door is stuck';

const arrived = () => phone.server.company.feedbacks.filter(({ message }) => message.includes(FAULT)).length;

it.each<{ moment: string; isSent?: true; statement?: Statement; offline?: boolean; fault?: Fault }>([
  { moment: 'right after it was saved', offline: true },
  { moment: 'between storing and sending', statement: { moment: 'after', text: 'INSERT INTO requests' } },
  { moment: 'while the server works on it', isSent: true, fault: { kind: 'delay', ms: 60_000 } },
  { moment: 'when the reply got lost', isSent: true, fault: { kind: 'lostAnswer' } },
  { moment: 'between reply and deletion', isSent: true, statement: { moment: 'before', text: 'DELETE FROM requests' } },
])('a queued request gets to the server when the phone dies $moment', async (death) => {
  const page = await phone.browser.open('about:blank');
  const dead = watchDatabase(page);
  await page.goto(phone.address);
  await grantEverything(page);
  await logIn(page);
  await page.waitForTimeout(1000); // the session is on the phone
  if (death.offline) await page.evaluate(() => window.phone.network.set('none'));
  if (death.fault) phone.server.fail({ ...death.fault, route: 'feedbacks' });
  await page.evaluate((statement) => ((window as unknown as MortalWindow).dieAt = statement), death.statement);
  await raiseFault(page);

  if (death.statement) await dead;
  else
    await vi.waitFor(async () => expect(death.fault ? arrived() : await rowsOf(page)).not.toBe(0), { timeout: 60_000 });
  await phone.browser.kill();
  phone.server.recover();
  expect(arrived() > 0).toBe(!!death.isSent);
  const copies = arrived() + 1; // nobody can tell whether a reply got lost or was never sent

  const restarted = await phone.browser.open(phone.address);
  await restarted.waitForSelector('start-view'); // until then the phone itself is starting
  await restarted.evaluate(() => window.phone.network.set('wifi')); // the phone is where it was
  await vi.waitFor(() => expect(arrived()).toBe(copies), { timeout: 60_000 });
  await vi.waitFor(async () => expect(await rowsOf(restarted)).toBe(0), { timeout: 60_000 });
  expect(arrived()).toBe(copies);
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
  await interceptStatements(page, (run, sql, values, ok, err) => {
    const { dieAt, die } = window as unknown as MortalWindow;
    const isLast = !!dieAt && sql.startsWith(dieAt.text);
    if (isLast && dieAt.moment === 'before') die();
    else run(sql, values, isLast ? () => die() : ok, err);
  });
  return dead;
}

async function rowsOf(page: Page): Promise<number> {
  return (await query(page, '101.db', 'SELECT hash FROM requests')).length;
}
