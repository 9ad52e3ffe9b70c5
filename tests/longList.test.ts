/*
 * Checks that a list of a thousand entries, of which just a part is in the document at a time,
 * still behaves like a complete one. Each test starts on the style guide page and opens either the
 * cards or the dialog with the rows. Positions are measured on the screen, after the list has come
 * to rest or by polling, because drawing goes on after a tap or a scroll.
 */
import type { Locator, Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { grantEverything, logIn, tap } from 'tests/app/guard';
import { type RunningApp, startApp } from 'tests/app/startApp';

// A thousand entries, as the style guide shows them.

let app: RunningApp;
let page: Page;

beforeEach(async () => {
  app = await startApp({ styleGuide: true });
  ({ page } = app);
  await grantEverything(page);
  await logIn(page);
  await tap(page, 'Styleguide');
});

afterEach(() => app.close());

const card = (name: string) => page.locator('.cards fold-card', { hasText: name });
const topOf = async (name: string) => Math.round((await card(name).boundingBox())!.y);
/** Where it is when the list has come to rest. */
async function restingTopOf(name: string): Promise<number> {
  // Starts undefined, so at least two readings are taken. Readings of 412, 398 and 398 return 398
  // at the third; a list that keeps moving runs into the time limit of the test.
  let last: number | undefined;
  for (;;) {
    const now = await topOf(name);
    if (now === last) return now;
    last = now;
    await page.waitForTimeout(500);
  }
}
const settled = () => page.evaluate(() => new Promise((done) => setTimeout(() => requestAnimationFrame(done), 300)));

it('what the user looks at stays where it is when entries come, go and are searched for', async () => {
  await tap(page, 'Karten');
  await tap(page, 'Zu Karte 500');
  await expect.poll(() => topOf('500. ')).toBeGreaterThan(200);
  await settled();
  // Shows that the list draws a section around the view and not the whole thousand.
  expect(await page.locator('.cards fold-card').count()).toBeLessThan(60);

  await tap(page, /^500\. /);
  // All of it well within the view, or the click would scroll, and the list would not be to blame.
  await card('500. ').evaluate((element) => element.scrollIntoView({ block: 'center' }));
  // Measured after card 500 has been opened and centred, since both move its neighbour.
  const before = await restingTopOf('499. ');
  await tap(page, 'Nach oben');
  // Each piece that is drawn may round by a pixel; a jump is as high as a card.
  await expect.poll(async () => Math.abs((await topOf('499. ')) - before)).toBeLessThan(10);
  await tap(page, /^499\. /);

  await page.evaluate(async () => {
    // Ionic keeps earlier pages in the document, so the last `ion-content` is taken. Its scrolling
    // element is an inner one that has to be asked for.
    const scroller = await [...document.querySelectorAll('ion-content')].at(-1)!.getScrollElement();
    scroller.scrollTop = 0;
  });
  await page.locator('search-field input').fill('500.');
  await page.waitForFunction(() => document.querySelectorAll('.cards li').length === 1);
  await page.locator('search-field input').fill('');
  await page.waitForFunction(() => document.querySelectorAll('.cards li').length > 1);
  await settled();
  // Clearing the search must not throw the user back to card 1: the card that was found stays
  // first among those drawn, and it is still open.
  expect(await page.locator('.cards li').first().innerText()).toContain('500. ');
  expect(await card('500. ').locator('button').first().getAttribute('aria-expanded')).toBe('true');
});

it('the keyboard and a screen reader reach every entry, also in a dialog', async () => {
  await tap(page, 'Popups');
  await tap(page, 'Tausend Zeilen in einem Dialog');
  await page.locator('long-list-dialog tap-row button').first().focus();
  const reached = new Set<string>();
  // The 120 stops have to cover exactly 60 entries, two for each on average. The set drops repeats
  // but keeps the order of arrival, so the comparison with 1 to 60 also reveals a gap or a wrong
  // order. Focus outside an entry would add an empty string and fail it.
  for (let step = 0; step < 120; step++) {
    reached.add(
      await page.evaluate(() => /\d+/.exec(document.activeElement!.closest('li')?.textContent ?? '')?.[0] ?? ''),
    );
    await page.keyboard.press('Tab');
    // Gives the list a frame to draw further rows before the next Tab looks for one.
    await page.evaluate(() => new Promise(requestAnimationFrame));
  }
  expect([...reached]).toEqual(Array.from({ length: 60 }, (_, i) => String(i + 1)));
});

it('one fling leads to the last entry, and back to the first', async () => {
  await tap(page, 'Popups');
  await tap(page, 'Tausend Zeilen in einem Dialog');
  // The text matches anywhere in a row, so `1. ` also fits row 11; that is why `first()` is used
  // below.
  const row = (name: string) => page.locator('long-list-dialog tap-row', { hasText: name });
  await row('1. ').first().waitFor();
  for (const [top, name] of [
    [1e6, '1000. '],
    [0, '1. '],
  ] as const) {
    // The browser limits `scrollTop` to the end of the list, so a million means the bottom
    // whatever the height.
    await page.evaluate(async (to) => {
      const scroller = await [...document.querySelectorAll('ion-content')].at(-1)!.getScrollElement();
      scroller.scrollTop = to;
    }, top);
    await expect.poll(() => isInView(row(name).first())).toBe(true);
  }
});

/** Whole, and nothing lies over it. */
function isInView(row: Locator): Promise<boolean> {
  // `evaluateAll` neither waits nor throws when the row is not drawn. The element is then
  // undefined and the result false, so the poll goes on.
  return row.evaluateAll(([element]) => {
    const { top, bottom, left } = element?.getBoundingClientRect() ?? new DOMRect();
    // The hit test looks one pixel inside the left edge at half height; for a row from 700 to 756
    // that is 728. What lies there must be the row or something within it.
    return bottom <= innerHeight && !!element?.contains(document.elementFromPoint(left + 1, (top + bottom) / 2));
  });
}
