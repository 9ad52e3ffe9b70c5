/*
 * Follows one memo from its arrival with the screen off to its confirmation, while further events
 * come in. `raiseEvent` plays the server's side, and `window.phone` shows what the device did:
 * notifications, speech and opened pages. `memo` is the server's own object, so its `opened`,
 * `confirmed` and `comments` tell what the phone has reported.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { grantEverything, logIn, tap } from 'tests/app/guard';
import { useKillablePhone } from 'tests/app/killablePhone';

const LONGEST_WAIT = { timeout: 60_000 };
const GUARD = 101;

const phone = useKillablePhone();

const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();

it('a memo arrives in the dark, is read aloud and answered while the next one arrives, and confirmed', async () => {
  const { company } = phone.server;
  const page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await logIn(page, 'guard');
  await page.waitForSelector('app-header .memos .badge');

  await page.evaluate(() => window.phone.screen.off());
  phone.server.raiseEvent('MEMO::NEW');
  const [memo] = company.memos;
  // The link is needed twice below: it has to be read aloud as plain words, and it has to open
  // outside the app.
  memo.message +=
    '<p>Der <a href="https://portal.example/plan">Plan</a> hängt aus.</p><img src="x" onerror="alert(1)">';
  const notices = () => page.evaluate(() => JSON.stringify(window.phone.notifications));
  await expect.poll(notices, LONGEST_WAIT).toContain('von: Vogel, K.');
  await page.waitForSelector('memos-dialog memo', { state: 'attached' });
  // The dialog is already in the document while the screen is dark. The pause gives a premature
  // report of opening time to arrive before the check that there is none.
  await page.waitForTimeout(500);
  expect(memo.opened).toEqual({});
  await page.evaluate(() => window.phone.screen.on());
  // The keys of `opened` are user ids, and object keys are strings, hence `String(GUARD)`.
  await expect.poll(() => Object.keys(memo.opened), LONGEST_WAIT).toEqual([String(GUARD)]);

  expect(await page.innerText('memos-dialog modal-header')).toBe(memo.title);
  await tap(page, 'Vorlesen');
  const spoken = () => page.evaluate(() => window.phone.spoken.map(({ text }) => text));
  // The `$` makes sure that nothing is spoken after the last sentence, such as leftovers of the
  // markup.
  await expect
    .poll(spoken, LONGEST_WAIT)
    .toEqual([expect.stringMatching(/das Nordtor prüfen\.\s+Der Plan hängt aus\.$/)]);
  await page.locator('memo-text a').click();
  const outside = () => page.evaluate(() => window.phone.openedPages.at(-1));
  await expect.poll(outside, LONGEST_WAIT).toMatchObject({ target: '_system' });
  // Brings the app back to the front after the link has led out of it.
  await page.evaluate(() => window.phone.app.resume());
  await openTab(page, 'Kommentare');
  await tap(page, 'Neuen Kommentar schreiben');
  // A draft that is left unsent while a new comment and a new memo arrive. Both have to show up
  // before the field is read again, or its unchanged text would prove nothing.
  await page.fill('comment-form textarea', 'Das Nordtor');

  phone.server.raiseEvent('MEMO::COMMENT::NEW');
  await page.locator('memo-comments .marked', { hasText: 'Das Nordtor klemmt' }).waitFor();
  phone.server.raiseEvent('MEMO::NEW');
  await page.locator('app-header .memos .badge', { hasText: '3' }).waitFor({ state: 'attached' });
  const field = page.locator('comment-form textarea');
  expect(await field.inputValue()).toBe('Das Nordtor');
  await field.fill('Das Nordtor ist zu.');
  await tap(page, 'Kommentar senden');
  await page.locator('memo-comments .marked', { hasText: 'Das Nordtor ist zu.' }).waitFor();

  await openTab(page, 'Inhalt');
  await page.getByLabel('gelesen').check();
  await tap(page, 'Bestätigen');
  await page.waitForSelector('memo-text >> text=Als gelesen bestätigt.');
  // The screen already says that the memo is confirmed; these polls wait until the server has
  // heard of it and of the comment.
  await expect.poll(() => Object.keys(memo.confirmed), LONGEST_WAIT).toEqual([String(GUARD)]);
  await expect.poll(() => memo.comments.at(-1), LONGEST_WAIT).toMatchObject({ message: 'Das Nordtor ist zu.' });
});
