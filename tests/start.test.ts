import { describe, expect, it } from 'vitest';
import { RunningApp, appAddress, startApp } from 'tests/app/startApp';

/** Longer than the start-up loader waits for a sign of life. */
const STAY_MS = 20_000;

async function withApp(kind: 'android' | 'browser', test: (app: RunningApp) => Promise<void>): Promise<void> {
  const app = await startApp({ kind });
  try {
    await app.page.waitForSelector('login-view input');
    await test(app);
  } finally {
    await app.close();
  }
}

describe.concurrent('the start', () => {
  it('is the same the second time, and nothing reloads the page later', () =>
    withApp('android', async ({ page, faults }) => {
      expect(await page.evaluate(() => localStorage.getItem('manifest'))).toContain('assets/js/app.js');
      await page.reload();
      await page.waitForSelector('login-view input');
      await page.fill('input[name=username]', 'still here');
      await page.waitForTimeout(STAY_MS);
      expect(await page.inputValue('input[name=username]')).toBe('still here');
      expect(faults).toEqual([]);
    }));

  it('falls back to the packaged files when an installed set does not start', () =>
    withApp('android', async ({ page }) => {
      await page.evaluate(() => {
        const manifest = JSON.parse(localStorage.getItem('manifest')!) as { load: string[] };
        localStorage.setItem('manifest', JSON.stringify({ ...manifest, load: ['assets/js/missing.js'] }));
      });
      await page.reload();
      await page.waitForSelector('login-view input', { timeout: STAY_MS });
    }));

  it('does not stumble over a damaged manifest', () =>
    withApp('android', async ({ page }) => {
      await page.evaluate(() => localStorage.setItem('manifest', '{"load":["assets/js/li'));
      await page.reload();
      await page.waitForSelector('login-view input');
    }));

  it('works in a desktop browser, whatever an earlier start has stored', () =>
    withApp('browser', async ({ page, address, faults }) => {
      await page.evaluate(() => localStorage.setItem('manifest', '{"root":"file:///gone/","load":["x.js"]}'));
      await page.goto(appAddress(address, { kind: 'browser' }));
      await page.waitForSelector('login-view input');
      expect(await page.evaluate(() => 'cordova' in window)).toBe(false);
      expect(faults).toEqual([]);
    }));
});
