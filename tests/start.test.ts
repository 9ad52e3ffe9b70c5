/*
 * Starts the app as on an Android phone or in a desktop browser, and checks that it gets to the
 * login page whatever state its stored files are in. The `manifest` record in local storage names
 * the files to load, so the tests change that record or the files behind it and then load the page
 * again. Each test gets an app of its own from `withApp`, which is what lets them run side by
 * side. `REMOVE_UPDATE` can only follow `INSTALL_UPDATE`, as it takes the folder from the `root`
 * that the latter wrote.
 */
import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { RunningApp, appAddress, startApp } from 'tests/app/startApp';

/** Longer than the start-up loader waits for a sign of life. */
const STAY_MS = 20_000;

/** What an update does: lays a set of files into the phone's own folder and starts from there. */
const INSTALL_UPDATE = `(async () => {
  const call = (work) => new Promise((ok, err) => work(ok, err));
  const manifest = JSON.parse(localStorage.getItem('manifest'));
  const data = await call((ok, err) => resolveLocalFileSystemURL(cordova.file.dataDirectory, ok, err));
  const folder = await call((ok, err) => data.getDirectory('auto-update-1', { create: true }, ok, err));
  const names = manifest.load.map((path) => path.split('/').pop());
  for (const [index, name] of names.entries()) {
    const content = await (await fetch(manifest.load[index])).blob();
    const file = await call((ok, err) => folder.getFile(name, { create: true }, ok, err));
    const writer = await call((ok, err) => file.createWriter(ok, err));
    await call((ok, err) => Object.assign(writer, { onwriteend: ok, onerror: err }).write(content));
  }
  localStorage.setItem('manifest', JSON.stringify({ ...manifest, root: folder.nativeURL, load: names }));
})()`;

/**
 * Deletes the folder but leaves the manifest as it is, so the next start finds a record that
 * points to files that are gone.
 */
const REMOVE_UPDATE = `new Promise((ok, err) => {
  const { root } = JSON.parse(localStorage.getItem('manifest'));
  resolveLocalFileSystemURL(root, (folder) => folder.removeRecursively(ok, err), err);
})`;

/** The folders that the app's script and its styles come from; a sheet that the browser refused has no rules. */
const loadedFrom = (page: Page) =>
  page.evaluate(() => {
    // Inline styles have no `href` and drop out before their rules are counted.
    const sheets = [...document.styleSheets].filter(({ href, cssRules }) => href && cssRules.length);
    const files = [...[...document.scripts].map(({ src }) => src), ...sheets.map(({ href }) => href!)];
    // Takes the path between the port and the file name: `:8080/assets/js/app.js?1` gives
    // `/assets/js/`. Files with another name give an empty array, which `flatMap` leaves out.
    return files.flatMap((file) => /:\d+(.*\/)app\.(js|css)\?/.exec(file)?.[1] ?? []);
  });

/**
 * Waits for the login page first, so a test changes the storage of an app that has finished its
 * start. The app is closed also when the test throws.
 */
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
      // Typed text does not outlive a reload, so finding it after the long stay shows that there
      // was none.
      await page.fill('input[name=username]', 'still here');
      await page.waitForTimeout(STAY_MS);
      expect(await page.inputValue('input[name=username]')).toBe('still here');
      expect(faults).toEqual([]);
    }));

  it('falls back to the packaged files when an installed set does not start', () =>
    withApp('android', async ({ page }) => {
      await page.evaluate(() => {
        const manifest = JSON.parse(localStorage.getItem('manifest')!) as { load: string[] };
        // The rest of the manifest stays valid: the record can be read, and only the loading of
        // its file fails.
        localStorage.setItem('manifest', JSON.stringify({ ...manifest, load: ['assets/js/missing.js'] }));
      });
      await page.reload();
      await page.waitForSelector('login-view input');
    }));

  it('runs an installed update, and the packaged files when it is gone', () =>
    withApp('android', async ({ page, faults }) => {
      // The string is an expression that yields a promise, and `evaluate` waits for it. The reload
      // therefore comes after the last file and the new manifest are written.
      await page.evaluate(INSTALL_UPDATE);
      await page.reload();
      await page.waitForFunction(() => window.BOOTSTRAP_OK);
      const folder = expect.stringMatching(/^\/_app_file_\/.*\/auto-update-1\/$/) as string;
      // Scripts are listed before sheets, so the first entry is for `app.js` and the second for
      // `app.css`; both have to come from the update's folder.
      expect(await loadedFrom(page)).toEqual([folder, folder]);

      await page.evaluate(REMOVE_UPDATE);
      await page.reload();
      await page.waitForSelector('login-view input');
      expect(await loadedFrom(page)).toEqual(['/assets/js/', '/assets/css/']);
      expect(faults).toEqual([]);
    }));

  it('does not stumble over a damaged manifest', () =>
    withApp('android', async ({ page }) => {
      // Cut off in the middle of a string, so `JSON.parse` throws on it.
      await page.evaluate(() => localStorage.setItem('manifest', '{"load":["assets/js/li'));
      await page.reload();
      await page.waitForSelector('login-view input');
    }));

  it('works in a desktop browser, whatever an earlier start has stored', () =>
    withApp('browser', async ({ page, address, faults }) => {
      // A record as a phone would have it, with a folder that does not exist here.
      await page.evaluate(() => localStorage.setItem('manifest', '{"root":"file:///gone/","load":["x.js"]}'));
      await page.goto(appAddress(address, { kind: 'browser' }));
      await page.waitForSelector('login-view input');
      expect(await page.evaluate(() => 'cordova' in window)).toBe(false);
      expect(faults).toEqual([]);
    }));

  it('leaves the databases of a desktop browser to one tab, and the next one goes on when that is closed', () =>
    withApp('browser', async ({ page, address }) => {
      await page.fill('input[name=username]', 'still here');
      // A page of the same context shares its storage with the first, so both want the same
      // databases.
      const second = await page.context().newPage();
      await second.goto(appAddress(address, { kind: 'browser' }));
      await second.waitForSelector('text=schon in einem anderen Tab');
      // Asking again while the first tab is open must change nothing, neither here nor for the
      // text typed over there.
      await second.click('ion-button');
      await second.waitForSelector('text=schon in einem anderen Tab');
      expect(await page.inputValue('input[name=username]')).toBe('still here');

      await page.reload(); // stays the first
      await page.waitForSelector('login-view input');
      await page.close();
      // The same button as before, but now the first tab is closed and the app starts.
      await second.click('ion-button');
      await second.waitForSelector('login-view input');
    }));
});
