import { afterEach, expect, it } from 'vitest';
import { giveFeedback, grantEverything, logIn } from 'tests/app/guard';
import { type RunningApp, startApp } from 'tests/app/startApp';

let app: RunningApp;
afterEach(() => app.close());

it('a user whose feedback met a hotel’s web page is not thanked, but told', async () => {
  app = await startApp({ kind: 'ios' }); // sends it at once
  const { page, server } = app;
  const told = () => page.evaluate(() => window.phone.toasts.map(({ message }) => message).join());
  await grantEverything(page);
  await logIn(page);
  server.fail({ kind: 'html', route: 'feedbacks' });
  await giveFeedback(page, 'Das Tor klemmt');
  await expect.poll(told).toContain('Keine Verbindung');
  expect(await told()).not.toContain('Danke');
});

it('feedback that the server could not take yet stays in the badge and in the list', async () => {
  app = await startApp();
  const { page, server } = app;
  const waiting = page.locator('app-header .entry', { hasText: 'Sync' });
  await grantEverything(page);
  await logIn(page);
  server.fail({ kind: 'status', status: 500, route: 'feedbacks' });
  await giveFeedback(page, 'Das Tor klemmt', { withLog: false });
  await expect.poll(() => server.requests.some(({ route }) => route === 'feedbacks')).toBe(true);
  await page.waitForTimeout(1000); // the queue has counted the failure
  expect(await waiting.innerText()).toContain('1');
  await waiting.click();
  await page.waitForSelector('sync li >> text=Das Tor klemmt');
});
