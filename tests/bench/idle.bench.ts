import type { CDPSession } from 'playwright-core';
import { grantEverything, logIn } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';
import { measure } from 'tests/bench/measure';

/** What the login and its pictures still do. */
const SETTLE_MS = 5000;
const WATCHED_MS = 30_000;

measure('idle', async () => {
  const { page, close } = await startApp();
  try {
    await grantEverything(page);
    await logIn(page);
    await page.waitForTimeout(SETTLE_MS);
    const developerTools = await page.context().newCDPSession(page);
    await developerTools.send('Performance.enable', { timeDomain: 'threadTicks' });
    const before = await busySeconds(developerTools);
    await page.waitForTimeout(WATCHED_MS);
    const busyMs = ((await busySeconds(developerTools)) - before) * 1000;
    return [{ what: 'Processor use of the idle app', value: (100 * busyMs) / WATCHED_MS, unit: '%', aim: 1.5 }];
  } finally {
    await close();
  }
});

/** Processor time of the page's main thread. */
async function busySeconds(developerTools: CDPSession): Promise<number> {
  const { metrics } = await developerTools.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === 'TaskDuration')!.value;
}
