import { afterEach, expect, it } from 'vitest';
import { usualDeviceSettings } from 'server/company/deviceSettings';
import { logIn } from 'tests/app/guard';
import { type RunningApp, startApp } from 'tests/app/startApp';

const GUARD_ID = 101;

let app: RunningApp;
afterEach(() => app.close());

it('On an admin device a developer stores a test user, who is filled in after the restart', async () => {
  app = await startApp();
  const { page, server, faults } = app;
  server.company.deviceSettings[GUARD_ID] = { ...usualDeviceSettings(), admin: true };
  await logIn(page);
  await page.click('app-header [aria-expanded]');
  await page.click('app-header .menu >> text=Debug');
  await page.fill('debug-dialog [name=name]', 'hoffmann');
  await page.fill('debug-dialog [name=pass]', 'top-secret');

  const restart = page.waitForEvent('load');
  await page.click('debug-dialog ion-button[type=submit]');
  await restart;
  await expect.poll(() => page.inputValue('login-view [name=password]')).toBe('top-secret');
  expect(await page.inputValue('login-view [name=username]')).toBe('hoffmann');
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('top-secret');
  expect(faults).toEqual([]);
});
