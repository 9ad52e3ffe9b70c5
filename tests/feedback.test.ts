/*
 * Runs the app against a server whose feedbacks route fails, and checks that the user's text is
 * not lost. In the first test it stays in the form until a second attempt succeeds; in the second
 * it shows up in the sync badge and list. Each test puts its running app into the shared variable,
 * which the hook closes afterwards.
 */
import type { Page } from 'playwright-core';
import { afterEach, expect, it } from 'vitest';
import { giveFeedback, grantEverything, logIn, screenRests, tap } from 'tests/app/guard';
import { type RunningApp, startApp } from 'tests/app/startApp';

let app: RunningApp;
afterEach(() => app.close());

it.each<{ who: string; kind: 'android' | 'ios'; write(page: Page): Promise<unknown> }>([
  { who: 'on an iPhone', kind: 'ios', write: (page) => logIn(page).then(() => giveFeedback(page, 'Das Tor klemmt')) },
  { who: 'who cannot log in', kind: 'android', write: writeBeforeLogin },
])('a user $who keeps his text until the server has it', async ({ kind, write }) => {
  app = await startApp({ kind }); // sends it at once
  const { page, server } = app;
  // Joins the recorded messages, so one poll finds a text in whichever toast it came.
  const told = () => page.evaluate(() => window.phone.toasts.map(({ message }) => message).join());
  const send = page.locator('feedback-form ion-button');
  await grantEverything(page);
  const mend = server.fail({ kind: 'html', route: 'feedbacks' }); // a hotel's web page
  await write(page);
  await expect.poll(told).toContain('Keine Verbindung');
  // Checked after the failure message has come; before that, a missing thanks would prove nothing.
  expect(await told()).not.toContain('Danke');
  expect(await page.inputValue('feedback-form textarea')).toBe('Das Tor klemmt');

  // From here the route answers again, and the same button sends the text that stayed in the form.
  mend();
  await send.click();
  await page.waitForSelector('feedback-form', { state: 'detached' });
  // Exactly one entry is expected, so the failed attempt must not have been stored too. The
  // message may hold more than the typed text.
  expect(server.company.feedbacks.map(({ message }) => message)).toEqual([expect.stringContaining('Das Tor klemmt')]);
});

async function writeBeforeLogin(page: Page): Promise<void> {
  await page.click('login-view .links button:last-child');
  await screenRests(page);
  await tap(page, 'Fehler melden');
  await page.fill('feedback-form textarea', 'Das Tor klemmt');
  await page.click('feedback-form ion-button');
}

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
