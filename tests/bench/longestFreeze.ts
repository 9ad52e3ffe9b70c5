import type { Page } from 'playwright-core';

/** As slow as the phones that are handed out to guards. */
const SLOWED = 4;
const REST_MS = 600;

export async function slowDown(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });
}

/** How long the page stood still at most, in ms, while the work was done and a moment after it. First it may rest. */
export async function longestFreeze(page: Page, work: () => Promise<unknown>, restMs = REST_MS): Promise<number> {
  await page.waitForTimeout(restMs);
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
export async function scrollDown(page: Page): Promise<void> {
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

export async function search(page: Page): Promise<void> {
  for (const text of ['Tor', '99', '']) {
    await page.locator('search-field input').last().fill(text);
    await page.waitForTimeout(1000 + REST_MS);
  }
}
