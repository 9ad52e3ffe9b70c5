import type { Page } from 'playwright-core';

/** Twenty beacons advertise ten times a second, none of them near enough to count, and the guard walks on. */
export async function walkAmongBeacons(page: Page): Promise<void> {
  await page.evaluate((addresses) => {
    const { bluetooth, gps } = window.phone;
    setInterval(() => addresses.forEach((address) => bluetooth.advertise({ address, name: 'SN', rssi: -85 })), 100);
    let step = 0;
    setInterval(() => gps.moveTo({ latitude: 51.3 + ++step / 100_000 }), 1000);
  }, BEACONS);
}

export const BEACONS = Array.from({ length: 20 }, (_, index) => `C4:7C:8D:1A:20:${String(index + 1).padStart(2, '0')}`);
