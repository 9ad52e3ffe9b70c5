/*
 * Measures the storage of the app in a real browser. The measuring code is bundled into the folder
 * of a built page, served from there and run five times in the same page, and the median of each
 * figure is reported without an aim.
 */
import { rmSync } from 'node:fs';
import { build } from 'esbuild';
import { chromium } from 'playwright-core';
import { buildPage } from 'phone/testing/buildPage';
import { createServer } from 'server/createServer';
import { PHONE_SIZE, findChromium } from 'tests/app/startApp';
import { measure, median } from 'tests/bench/measure';
import type { StorageTimes } from 'tests/bench/storagePage';

const ROUNDS = 5;

measure('storage', async () => {
  const www = await buildPage();
  // Written into the folder that the server delivers, where the script tag below finds it as
  // storagePage.js.
  await build({ entryPoints: ['tests/bench/storagePage.ts'], bundle: true, minify: true, outdir: www });
  const server = await createServer({ www });
  // With a profile, for which Playwright makes a folder: without one the browser only pretends to have a disk.
  const browser = await chromium.launchPersistentContext('', { executablePath: findChromium(), viewport: PHONE_SIZE });
  try {
    const page = await browser.newPage();
    await page.goto(`${await server.listen()}/?phone=android`);
    await page.addScriptTag({ url: 'storagePage.js' });
    const rounds: StorageTimes[] = [];
    while (rounds.length < ROUNDS) rounds.push(await page.evaluate(() => window.measureStorage()));
    const value = (name: keyof StorageTimes) => median(rounds.map((round) => round[name]));
    return [
      { what: 'Records written one by one', value: value('recordsPerSecond'), unit: 'per second' },
      { what: 'Records written in batches of 50', value: value('recordsPerSecondInBatches'), unit: 'per second' },
      { what: 'Saving a session of 2,000 models', value: value('saveMs'), unit: 'ms' },
      { what: 'Restoring a session of 2,000 models', value: value('restoreMs'), unit: 'ms' },
    ];
  } finally {
    // The folder goes last, when neither the browser nor the server needs it any more.
    await browser.close();
    await server.close();
    rmSync(www, { recursive: true });
  }
});
