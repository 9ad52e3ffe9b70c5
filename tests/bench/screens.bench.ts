import { startApp } from 'tests/app/startApp';
import { measure, median } from 'tests/bench/measure';

const CHANGES = 10;
/** The app takes one change every 300 ms. */
const PAUSE_MS = 400;

measure('screens', async () => {
  const { page, close } = await startApp({ animated: true });
  try {
    await page.waitForSelector('login-view .links button');
    const times: number[] = [];
    while (times.length < CHANGES) {
      times.push(await page.evaluate(tapAndSee));
      await page.waitForTimeout(PAUSE_MS);
      await page.evaluate(() => window.phone!.back());
      await page.waitForSelector('login-view:not(.ion-page-hidden):not(.ion-page-invisible)');
      await page.waitForTimeout(PAUSE_MS);
    }
    return [{ what: 'Screen change until the new screen shows', value: median(times), unit: 'ms', aim: 200 }];
  } finally {
    await close();
  }
});

/** Runs in the page: from the tap on "login problems" until the first frame with the next screen. */
function tapAndSee(): Promise<number> {
  return new Promise((resolve) => {
    const start = performance.now();
    document.querySelector<HTMLElement>('login-view .links button:last-child')!.click();
    const look = () => {
      const isShown = document.querySelector('ion-router-outlet > :not(login-view):not(.ion-page-invisible)');
      requestAnimationFrame(isShown ? () => resolve(performance.now() - start) : look);
    };
    look();
  });
}
