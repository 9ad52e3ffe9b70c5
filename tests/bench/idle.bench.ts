import type { CDPSession } from 'playwright-core';
import { grantEverything, logIn } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';
import { measure } from 'tests/bench/measure';

/** What the login has begun comes to its end. */
const SETTLE_MS = 5000;
const WATCHED_MS = 30_000;

measure('idle', async () => {
  const { browser, page, close } = await startApp();
  try {
    await grantEverything(page);
    await logIn(page);
    await page.waitForTimeout(SETTLE_MS);
    const developerTools = await browser.newBrowserCDPSession();
    const before = await busySeconds(developerTools);
    await page.waitForTimeout(WATCHED_MS);
    const busyMs = ((await busySeconds(developerTools)) - before) * 1000;
    return [{ what: 'Idle app: use of one processor core', value: (100 * busyMs) / WATCHED_MS, unit: '%', aim: 1.5 }];
  } finally {
    await close();
  }
});

/** Of the processes that run pages, with all their threads. */
async function busySeconds(developerTools: CDPSession): Promise<number> {
  const { processInfo } = await developerTools.send('SystemInfo.getProcessInfo');
  return processInfo.reduce((sum, { type, cpuTime }) => (type === 'renderer' ? sum + cpuTime : sum), 0);
}
