import { grantEverything, logIn } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';
import { measure } from 'tests/bench/measure';
import { processorUse } from 'tests/bench/processorUse';

/** What the login has begun comes to its end; last of all the browser tidies its memory, once. */
const SETTLE_MS = 80_000;

measure('idle', async () => {
  const app = await startApp();
  try {
    app.server.company.tourCases.length = 0; // she was interrupted on one
    await grantEverything(app.page);
    await logIn(app.page, 'nowak'); // works alone, with a time alarm and a watched connection
    await app.page.locator('app-header .alarm').waitFor();
    await app.page.waitForTimeout(SETTLE_MS);
    const value = await processorUse(app);
    return [{ what: 'Idle app with armed alarms: use of one processor core', value, unit: '%', aim: 1 }];
  } finally {
    await app.close();
  }
});
