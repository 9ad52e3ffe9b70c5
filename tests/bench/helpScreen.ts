import type { Page } from 'playwright-core';

/** The app takes one change of screen every 300 ms. */
const PAUSE_MS = 310;

/** From the login screen to the help and back. Resolves with the milliseconds until the user could see the help. */
export async function visitHelp(page: Page): Promise<number> {
  // Not with `waitForSelector`, which hands out the element and so keeps its whole screen in memory.
  await page.locator('login-view:not(.ion-page-hidden) .links button').first().waitFor();
  await page.waitForTimeout(PAUSE_MS);
  const ms = await page.evaluate(tapAndSee);
  await page.waitForTimeout(PAUSE_MS);
  await page.evaluate(() => window.phone!.back());
  return ms;
}

/** Runs in the page. A screen that fades in can be seen from the middle on. */
function tapAndSee(): Promise<number> {
  return new Promise((resolve) => {
    const start = performance.now();
    document.querySelector<HTMLElement>('login-view .links button:last-child')!.click();
    const look = () => {
      const screen = document.querySelector('ion-router-outlet > :not(login-view, .ion-page-invisible)');
      const isSeen = screen && Number(getComputedStyle(screen).opacity) > 0.5;
      requestAnimationFrame(isSeen ? () => resolve(performance.now() - start) : look);
    };
    look();
  });
}
