import { grantEverything, logIn, tapInPopup } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';
import { measure } from 'tests/bench/measure';
import { processorUse } from 'tests/bench/processorUse';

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
    await page.evaluate(() => {
      const { bluetooth, gps } = window.phone;
      const beacons = Array.from({ length: 20 }, (_, index) => `C4:7C:8D:1A:20:${String(index + 1).padStart(2, '0')}`);
      setInterval(() => beacons.forEach((address) => bluetooth.advertise({ address, name: 'SN', rssi: -85 })), 100);
      let step = 0;
      setInterval(() => gps.moveTo({ latitude: 51.3 + ++step / 100_000 }), 1000);
    });
    const value = await processorUse(app);
    return [{ what: 'On tour among 20 beacons: use of one processor core', value, unit: '%', aim: 6 }];
  } finally {
    await app.close();
  }
});
