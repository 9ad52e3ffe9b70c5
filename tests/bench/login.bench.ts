import { grantEverything } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';
import { measure, median } from 'tests/bench/measure';
import { tapAndSee } from 'tests/bench/screenChange';

const LOGINS = 5;

measure('login', async () => {
  const times: number[] = [];
  while (times.length < LOGINS) {
    const { page, close } = await startApp({ animated: true });
    try {
      await grantEverything(page);
      await page.fill('input[name=username]', 'guard');
      await page.fill('input[name=password]', 'guard');
      const button = 'login-view ion-button[type=submit]';
      await page.locator(`${button}:not([disabled])`).waitFor();
      times.push(await page.evaluate(tapAndSee, button));
      await page.locator('start-view').waitFor();
    } finally {
      await close();
    }
  }
  return [{ what: 'Login until the start screen can be seen', value: median(times), unit: 'ms' }];
});
