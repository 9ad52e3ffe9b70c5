import { afterEach, expect, it } from 'vitest';
import { giveFeedback, grantEverything, logIn } from 'tests/app/guard';
import { type RunningApp, startApp } from 'tests/app/startApp';

let app: RunningApp;
afterEach(() => app.close());

it('feedback written without a connection waits where the user sees it, and arrives with its log', async () => {
  app = await startApp();
  const { page, server } = app;
  const messages = ['Das Tor klemmt', 'Im Keller ist kein Licht'];
  const waiting = page.locator('app-header .entry', { hasText: 'Sync' });
  await grantEverything(page);
  await logIn(page);
  await page.evaluate(() => window.phone.network.set('none'));
  for (const message of messages) {
    await giveFeedback(page, message);
    await page.waitForSelector('feedback-form', { state: 'detached' });
  }
  await page.waitForTimeout(1000); // the session is on the phone
  await page.reload();
  await expect.poll(() => waiting.innerText(), { timeout: 10_000 }).toContain('2');
  await waiting.click();
  await expect.poll(() => page.locator('sync li').allInnerTexts()).toHaveLength(2);
  const rows = await page.locator('sync li').allInnerTexts();
  expect(rows.map((row) => row.split('\n')[1])).toEqual(messages);
  expect(server.company.feedbacks).toEqual([]);

  await page.evaluate(() => window.phone.network.set('wifi'));
  await page.waitForSelector('sync >> text=Alles ist synchronisiert');
  const arrived = server.company.feedbacks.map(({ message, log }) => [message.split('\r\n').at(-1), log?.name]);
  expect(arrived).toEqual(messages.map((message) => [message, 'logcat.zip']));
  expect(await waiting.innerText()).not.toMatch(/\d/);
});

it('a user whose feedback met a hotel’s web page is not thanked, but told', async () => {
  app = await startApp({ kind: 'ios' }); // sends it at once
  const { page, server } = app;
  const told = () => page.evaluate(() => window.phone.toasts.map(({ message }) => message).join());
  await grantEverything(page);
  await logIn(page);
  server.fail({ kind: 'html', route: 'feedbacks' });
  await giveFeedback(page, 'Das Tor klemmt');
  await expect.poll(told, { timeout: 10_000 }).toContain('Keine Verbindung');
  expect(await told()).not.toContain('Danke');
});
