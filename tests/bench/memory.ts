import type { CDPSession, Page } from 'playwright-core';

/** The screen that was left goes after its movement, and what held it a moment later. */
const SETTLE_MS = 2000;

/** What the page still holds after a collection, also nodes that have left it. */
export interface Held {
  nodes: number;
  bytes: number;
}

export async function held(page: Page, developerTools: CDPSession): Promise<Held> {
  await page.waitForTimeout(SETTLE_MS);
  await developerTools.send('Runtime.discardConsoleEntries'); // the browser keeps all that was ever printed
  await developerTools.send('HeapProfiler.collectGarbage');
  const { nodes } = await developerTools.send('Memory.getDOMCounters');
  const { usedSize } = await developerTools.send('Runtime.getHeapUsage');
  return { nodes, bytes: usedSize };
}
