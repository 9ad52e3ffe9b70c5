import type { CDPSession, Page } from 'playwright-core';
import { startApp } from 'tests/app/startApp';
import { measure } from 'tests/bench/measure';
import { visitHelp } from 'tests/bench/screenChange';

const CHANGES = 200;
/** Enough for everything that is made once and kept. */
const FEW = 10;
/** The screen that was left goes after its movement, and what held it a moment later. */
const SETTLE_MS = 2000;

measure('nodes', async () => {
  const { page, close } = await startApp();
  try {
    const developerTools = await page.context().newCDPSession(page);
    for (let changes = 0; changes < FEW; changes += 2) await visitHelp(page);
    const few = await countNodes(page, developerTools);
    for (let changes = FEW; changes < CHANGES; changes += 2) await visitHelp(page);
    const growth = (await countNodes(page, developerTools)) / few - 1;
    return [
      { what: `More nodes after ${CHANGES} screen changes than after ${FEW}`, value: 100 * growth, unit: '%', aim: 5 },
    ];
  } finally {
    await close();
  }
});

/** All that the memory holds, also nodes that have left the page. */
async function countNodes(page: Page, developerTools: CDPSession): Promise<number> {
  await page.waitForTimeout(SETTLE_MS);
  await developerTools.send('HeapProfiler.collectGarbage');
  return (await developerTools.send('Memory.getDOMCounters')).nodes;
}
