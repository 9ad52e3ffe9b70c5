import type { Checkpoint } from 'server/company/checkpoints';
import { sites } from 'server/company/zones';
import { grantEverything, logIn } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';
import { measure } from 'tests/bench/measure';
import { processorUse } from 'tests/bench/processorUse';
import { BEACONS, walkAmongBeacons } from 'tests/bench/surroundings';

const SETTLE_MS = 5000;

measure('beacons', async () => {
  const app = await startApp();
  const { page, server } = app;
  try {
    const { checkpoints } = server.company;
    const pattern = checkpoints.find(({ type }) => type === 'tag.blb')!;
    const others = checkpoints.filter(({ type }) => type !== 'tag.blb');
    const beacons = BEACONS.map((mac, index) => {
      const info = { mac, serial: `SN${index}` };
      return { ...pattern, id: 90_000 + index, zoneId: sites.warehouse, identifier: mac, info } as Checkpoint;
    });
    checkpoints.splice(0, Infinity, ...others, ...beacons);
    await grantEverything(page);
    await logIn(page);
    await page.waitForTimeout(SETTLE_MS);
    await walkAmongBeacons(page);
    const value = await processorUse(app);
    return [{ what: 'Among 20 beacons of the company: use of one processor core', value, unit: '%', aim: 5 }];
  } finally {
    await app.close();
  }
});
