import { grantEverything, logIn, tapInPopup } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';
import { measure } from 'tests/bench/measure';
import { processorUse } from 'tests/bench/processorUse';
import { walkAmongBeacons } from 'tests/bench/surroundings';

/** The tour listens to beacons two seconds after the phone was found ready. */
const SETTLE_MS = 6000;

measure('tour', async () => {
  const app = await startApp();
  const { page } = app;
  try {
    await grantEverything(page);
    await logIn(page, 'nowak'); // in the middle of a tour
    await tapInPopup(page, 'Fortsetzen');
    await page.waitForSelector('tour-view');
    await page.waitForTimeout(SETTLE_MS);
    await walkAmongBeacons(page);
    const value = await processorUse(app);
    return [{ what: 'On tour among 20 beacons: use of one processor core', value, unit: '%', aim: 6 }];
  } finally {
    await app.close();
  }
});
