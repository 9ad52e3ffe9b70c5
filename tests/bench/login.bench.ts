import { grantEverything, typeCredentials } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';
import { measure, median, timed } from 'tests/bench/measure';

const LOGINS = 5;

measure('login', async () => {
  const times: number[] = [];
  while (times.length < LOGINS) {
    const { page, close } = await startApp({ animated: true });
    try {
      await grantEverything(page);
      await page.waitForSelector('login-view input');
      times.push(
        await timed(async () => {
          await typeCredentials(page, 'guard');
          await page.waitForSelector('start-view:not(.ion-page-invisible)');
        }),
      );
    } finally {
      await close();
    }
  }
  return [{ what: 'Login until the start screen shows', value: median(times), unit: 'ms' }];
});
