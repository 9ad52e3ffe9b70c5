import type { Page } from 'playwright-core';
import { goBack, grantEverything, logIn, tap } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';
import { measure } from 'tests/bench/measure';

/** As slow as the phones that are handed out to guards. */
const SLOWED = 4;
const REST_MS = 600;

measure('lists', async () => {
  const { page, close } = await startApp({ styleGuide: true });
  try {
    await grantEverything(page);
    await logIn(page);
    await tap(page, 'Styleguide');
    await tap(page, 'Karten');
    const session = await page.context().newCDPSession(page);
    await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });

    const scrolled = await longestFreeze(page, () => scrollDown(page));
    const searched = await longestFreeze(page, () => search(page));
    await goBack(page);
    await tap(page, 'Formulare');
    const opened = await longestFreeze(page, () => page.locator('single-choice[name=thousand] button').click());
    const chosen = await longestFreeze(page, () => search(page));
    return [
      { what: 'Longest freeze while a thousand cards are scrolled', value: scrolled, unit: 'ms', aim: 100 },
      { what: 'Longest freeze while a thousand cards are searched', value: searched, unit: 'ms', aim: 100 },
      { what: 'Longest freeze when a choice of a thousand opens', value: opened, unit: 'ms', aim: 100 },
      { what: 'Longest freeze while a thousand choices are searched', value: chosen, unit: 'ms', aim: 100 },
    ];
  } finally {
    await close();
  }
});

async function longestFreeze(page: Page, work: () => Promise<unknown>): Promise<number> {
  await page.waitForTimeout(REST_MS);
  const tasks = await page.evaluateHandle(() => {
    const durations = [0];
    const observer = new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) durations.push(duration);
    });
    observer.observe({ type: 'longtask' });
    return durations;
  });
  await work();
  await page.waitForTimeout(REST_MS);
  return tasks.evaluate((durations) => Math.max(...durations));
}

/** First as with a finger, then as with a fling. */
async function scrollDown(page: Page): Promise<void> {
  for (const step of [30, 150]) {
    await page.evaluate(async (pixels) => {
      const scroller = await [...document.querySelectorAll('ion-content')].at(-1)!.getScrollElement();
      for (let frame = 0; frame < 100; frame++) {
        scroller.scrollTop += pixels;
        await new Promise(requestAnimationFrame);
      }
    }, step);
  }
}

async function search(page: Page): Promise<void> {
  for (const text of ['Tor', '99', '']) {
    await page.locator('search-field input').last().fill(text);
    await page.waitForTimeout(1000 + REST_MS);
  }
}
