import type { CDPSession } from 'playwright-core';
import type { RunningApp } from 'tests/app/startApp';

const WATCHED_MS = 30_000;

/** How much of one processor core the app takes as it is now, in percent. */
export async function processorUse({ browser, page }: Pick<RunningApp, 'browser' | 'page'>): Promise<number> {
  const developerTools = await browser.newBrowserCDPSession();
  const before = await busySeconds(developerTools);
  await page.waitForTimeout(WATCHED_MS);
  const busyMs = ((await busySeconds(developerTools)) - before) * 1000;
  return (100 * busyMs) / WATCHED_MS;
}

/** Of the processes that run pages, with all their threads. */
async function busySeconds(developerTools: CDPSession): Promise<number> {
  const { processInfo } = await developerTools.send('SystemInfo.getProcessInfo');
  return processInfo.reduce((sum, { type, cpuTime }) => (type === 'renderer' ? sum + cpuTime : sum), 0);
}
