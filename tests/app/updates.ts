import { parse, stringify } from 'flatted';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import type { DevServer } from 'server/DevServer';

export const SCRIPT = 'assets/js/app.js';
export const STYLES = 'assets/css/app.css';

declare global {
  interface Window {
    /** Which published set of scripts runs; those of the package say nothing. */
    release?: string;
  }
}

/** A set whose scripts tell who they are. */
export const release = (version: string) => ({
  [SCRIPT]: (script: string) => `${script}\nwindow.release = '${version}';`,
});

export const runs = (page: Page, version: string | undefined) =>
  expect
    .poll(() => page.evaluate(() => [window.release, window.BOOTSTRAP_OK]).catch(() => []))
    .toEqual([version, true]);

interface Settings {
  params: { config: { dev: object } };
}

/** From the next start on the phone has an old package of the app, in a deployment that has web pages for new ones. */
export async function installOldPackage(page: Page): Promise<void> {
  const settings = parse((await page.evaluate(() => localStorage.getItem('qlm_debug')))!) as Settings;
  const { config } = settings.params;
  Object.assign(config.dev, { mock: { version: { base: '9.0.0', app: '9.0.0', overwriteOnDevice: true } } });
  const pages = {
    store: { url: 'https://store.example/app' },
    update: { downloadPage: 'https://www.example.com/app' },
  };
  Object.assign(config, { android: pages });
  await page.evaluate((text) => localStorage.setItem('qlm_debug', text), stringify(settings));
}

/** As support tells people on the phone. The app looks once a second at most, and not while it still does. */
export async function lookForUpdates(page: Page, { releases }: DevServer): Promise<void> {
  const before = releases.asked;
  const look = async () => {
    // Out of reach when what was found is shown already.
    await page.dblclick('login-view .brand', { timeout: 1000 }).catch(() => undefined);
    return releases.asked - before;
  };
  await expect.poll(look, { interval: 1100 }).toBeGreaterThan(0);
}
