import type { Page } from 'playwright-core';

/** The app takes one change of screen every 300 ms. */
const PAUSE_MS = 310;

const HELP = 'login-view .links button:last-child';

/** From the login screen to the help and back. Resolves with the milliseconds until the user could see the help. */
export async function visitHelp(page: Page): Promise<number> {
  // Not with `waitForSelector`, which hands out the element and so keeps its whole screen in memory.
  await page.locator(HELP).waitFor();
  await page.waitForTimeout(PAUSE_MS);
  const ms = await page.evaluate(tapAndSee, HELP);
  await page.waitForTimeout(PAUSE_MS);
  await page.evaluate(() => window.phone.back());
  return ms;
}

/** Runs in the page: the milliseconds from the tap until another screen can be seen. */
export function tapAndSee(button: string): Promise<number> {
  const screens = () =>
    document.querySelectorAll('ion-router-outlet > .ion-page:not(.ion-page-hidden, .ion-page-invisible)');
  return new Promise((resolve) => {
    const [before] = screens();
    const start = performance.now();
    document.querySelector<HTMLElement>(button)!.click();
    const look = () => {
      const next = [...screens()].find((screen) => screen !== before);
      // A screen that fades in can be seen from the middle on.
      const isSeen = next && Number(getComputedStyle(next).opacity) > 0.5;
      requestAnimationFrame(isSeen ? () => resolve(performance.now() - start) : look);
    };
    look();
  });
}
