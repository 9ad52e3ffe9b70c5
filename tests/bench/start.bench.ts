import type { Browser } from 'playwright-core';
import { PHONE_SIZE, appAddress, startApp } from 'tests/app/startApp';
import { measure, median } from 'tests/bench/measure';

const STARTS = 10;

measure('start', async () => {
  const { browser, address, close } = await startApp();
  try {
    const start = (slowdown: number) => medianStart(browser, appAddress(address), slowdown);
    return [
      { what: 'Start to the first usable screen', value: await start(1), unit: 'ms', aim: 500 },
      { what: '… with the processor slowed 4 times', value: await start(4), unit: 'ms', aim: 2000 },
    ];
  } finally {
    await close();
  }
});

/** Each time on a new phone, which has nothing in its caches. */
async function medianStart(browser: Browser, address: string, slowdown: number): Promise<number> {
  const times: number[] = [];
  while (times.length < STARTS) {
    const context = await browser.newContext({ viewport: PHONE_SIZE, isMobile: true, hasTouch: true });
    const page = await context.newPage();
    const developerTools = await context.newCDPSession(page);
    await developerTools.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
    await page.goto(address, { waitUntil: 'commit' });
    times.push(await page.evaluate(firstUsableScreen));
    await context.close();
  }
  return median(times);
}

/** Runs in the page: the time since it was opened, when the user can type his name. */
function firstUsableScreen(): Promise<number> {
  return new Promise((resolve) => {
    const look = () => {
      const field = document.querySelector('login-view:not(.ion-page-invisible) input');
      const isUsable = field?.checkVisibility() && !document.getElementById('splash');
      // The frame that shows it comes after this one.
      requestAnimationFrame(isUsable ? () => resolve(performance.now()) : look);
    };
    look();
  });
}
