import type { CDPSession, Page } from 'playwright-core';
import { grantEverything, logIn } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';
import { measure } from 'tests/bench/measure';

const CHANGES = 200;
/** Enough for everything that is made once and kept. */
const FEW = 10;
/** The app takes one change every 300 ms. */
const PAUSE_MS = 310;

measure('nodes', async () => {
  const { page, close } = await startApp();
  try {
    await grantEverything(page);
    await logIn(page);
    const developerTools = await page.context().newCDPSession(page);
    await changeScreens(page, FEW);
    const few = await countNodes(developerTools);
    await changeScreens(page, CHANGES - FEW);
    const growth = (await countNodes(developerTools)) / few - 1;
    return [{ what: `More nodes in the page after ${CHANGES} screen changes`, value: 100 * growth, unit: '%', aim: 5 }];
  } finally {
    await close();
  }
});

/** From the start screen into the settings and back. */
async function changeScreens(page: Page, changes: number): Promise<void> {
  for (let done = 0; done < changes; done += 2) {
    await page.waitForTimeout(PAUSE_MS);
    await page.click('start-view [data-screen=SETTINGS]');
    await page.waitForSelector('ion-router-outlet > :not(start-view):not(.ion-page-invisible)');
    await page.waitForTimeout(PAUSE_MS);
    await page.evaluate(() => window.phone!.back());
    await page.waitForSelector('start-view:not(.ion-page-invisible):not(.ion-page-hidden)');
  }
}

/** All that the memory holds, also nodes that are no longer in the page. */
async function countNodes(developerTools: CDPSession): Promise<number> {
  await developerTools.send('HeapProfiler.collectGarbage');
  const { nodes } = await developerTools.send('Memory.getDOMCounters');
  return nodes;
}
