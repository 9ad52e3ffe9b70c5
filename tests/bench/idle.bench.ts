import { grantEverything, logIn } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';
import { measure } from 'tests/bench/measure';
import { processorUse } from 'tests/bench/processorUse';

/** What the login has begun comes to its end. */
const SETTLE_MS = 5000;

measure('idle', async () => {
  const app = await startApp();
  try {
    await grantEverything(app.page);
    await logIn(app.page);
    await app.page.waitForTimeout(SETTLE_MS);
    return [{ what: 'Idle app: use of one processor core', value: await processorUse(app), unit: '%', aim: 1.5 }];
  } finally {
    await app.close();
  }
});
