import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { basename } from 'node:path';
import { unzipSync } from 'fflate';
import type { Page } from 'playwright-core';
import { afterEach, describe, expect, it } from 'vitest';
import { type StartupManifest, filesOf } from 'core/utils/update/StartupManifest';
import { grantEverything, logIn, logOut } from 'tests/app/guard';
import { useKillablePhone } from 'tests/app/killablePhone';
import { type RunningApp, startApp } from 'tests/app/startApp';
import { installOldPackage, lookForUpdates } from 'tests/app/updates';

const SCRIPT = 'assets/js/app.js';
const STYLES = 'assets/css/app.css';

declare global {
  interface Window {
    /** Which published set of scripts runs; those of the package say nothing. */
    release?: string;
  }
}

/** A set whose scripts tell who they are. */
const release = (version: string) => ({ [SCRIPT]: (script: string) => `${script}\nwindow.release = '${version}';` });

const runs = (page: Page, version: string | undefined) =>
  expect
    .poll(() => page.evaluate(() => [window.release, window.BOOTSTRAP_OK]).catch(() => []))
    .toEqual([version, true]);

/** The folders of sets on the phone, the temporary ones among them. */
const setFolders = (page: Page) =>
  page.evaluate(async () => {
    const { cordova, resolveLocalFileSystemURL } = window as unknown as {
      cordova: { file: Record<string, string> };
      resolveLocalFileSystemURL(url: string, ok: (folder: Folder) => void, err: (error: unknown) => void): void;
    };
    interface Folder {
      createReader(): { readEntries(ok: (entries: { name: string }[]) => void, err: (error: unknown) => void): void };
    }
    const names = [];
    for (const address of [cordova.file.dataDirectory, cordova.file.cacheDirectory]) {
      const folder = await new Promise<Folder>((ok, err) => resolveLocalFileSystemURL(address, ok, err));
      const entries = await new Promise<{ name: string }[]>((ok, err) => folder.createReader().readEntries(ok, err));
      names.push(...entries.map(({ name }) => name).filter((name) => name.includes('auto-update-')));
    }
    return names;
  });

it('the build lays out what an update server offers: each file of the set, as phones check it', () => {
  const read = (name: string) => readFileSync(`dist/auto-update/${name}`);
  const manifest = JSON.parse(read('manifest.json').toString()) as StartupManifest;
  const digests = filesOf(manifest).map(({ filename, version }) => {
    const file = unzipSync(read(`${filename}.zip`))[basename(filename)];
    return [version, createHash('sha1').update(file).digest('hex')];
  });
  expect(manifest.load).toContain(SCRIPT);
  for (const [named, found] of digests) expect(found).toBe(named);
});

describe('a new set of scripts', () => {
  let app: RunningApp;
  afterEach(() => app.close());

  it('is taken over on the login screen, and the next one too, and old ones do not fill the phone', async () => {
    app = await startApp();
    const { page, server, faults } = app;
    await runs(page, undefined);
    for (const version of ['9.8.1', '9.8.2', '9.8.3']) {
      server.releases.publish(version, release(version));
      await lookForUpdates(page, server);
      await runs(page, version);
      expect(await page.evaluate(() => localStorage.getItem('manifest'))).toContain(version);
    }
    expect((await setFolders(page)).length).toBeLessThanOrEqual(2);
    expect(server.releases.fetched).toEqual([SCRIPT, SCRIPT, SCRIPT]); // nothing that the phone has
    expect(faults).toEqual([]);
  });

  it('waits for whoever is logged in', async () => {
    app = await startApp();
    const { page, server } = app;
    await grantEverything(page);
    await runs(page, undefined);
    server.releases.publish('9.8.1', release('9.8.1'));
    await page.evaluate(() => window.phone.keyboard.show()); // somebody types his name
    await lookForUpdates(page, server);
    await expect.poll(() => page.evaluate(() => localStorage.getItem('manifest'))).toContain('9.8.1');
    await logIn(page);
    await page.evaluate(() => window.phone.keyboard.hide());
    await page.waitForTimeout(3000);
    await runs(page, undefined);
    await logOut(page);
    await runs(page, '9.8.1');
  });

  it.each([
    ['with a damaged file', 'damaged'],
    ['that breaks off', 'cutOff'],
  ] as const)('%s never runs, leaves nothing behind, and comes with the next try', async (_, fault) => {
    app = await startApp();
    const { page, server } = app;
    await runs(page, undefined);
    const { releases } = server;
    releases.publish('9.8.1', { ...release('9.8.1'), [STYLES]: (css) => `${css}/* new */` });
    releases.faults.set(STYLES, fault);
    await lookForUpdates(page, server);
    await expect.poll(() => releases.fetched).toEqual([SCRIPT, STYLES]);
    await expect.poll(() => setFolders(page)).toEqual([]);
    await page.reload();
    await runs(page, undefined);

    releases.faults.clear();
    await lookForUpdates(page, server);
    await runs(page, '9.8.1');
  });

  it('that does not start is taken back and left alone, until there is a better one', async () => {
    app = await startApp();
    const { page, server } = app;
    await runs(page, undefined);
    server.releases.publish('9.8.1', { [SCRIPT]: () => 'window.release = "broken"; throw new Error("Broken");' });
    await lookForUpdates(page, server);
    await expect.poll(() => page.evaluate(() => window.release).catch(() => '')).toBe('broken');
    await runs(page, undefined);

    const { fetched } = server.releases;
    await lookForUpdates(page, server);
    await page.waitForTimeout(3000);
    expect(fetched).toEqual([SCRIPT]);
    server.releases.publish('9.8.2', release('9.8.2'));
    await lookForUpdates(page, server);
    await runs(page, '9.8.2');
  });
});

describe('an old package', () => {
  let app: RunningApp;
  afterEach(() => app.close());

  it.each(['current', 'older'] as const)('is renewed by the %s updater', async (updater) => {
    app = await startApp();
    const { page, faults } = app;
    await page.waitForSelector('login-view input');
    await installOldPackage(page);
    await page.evaluate((kind) => (window.phone.packages.updater = kind), updater);
    await page.reload();
    await page.click('install-update ion-button');
    await expect.poll(() => page.evaluate(() => window.phone.packages.installed)).toEqual(['9.8.0']);
    expect(faults).toEqual([]);
  });

  it('from the store is renewed there', async () => {
    app = await startApp();
    const { page } = app;
    await page.waitForSelector('login-view input');
    await installOldPackage(page);
    await page.evaluate(() => (window.phone.packages.updater = 'none'));
    await page.reload();
    await page.dblclick('show-store-update ion-button');
    const opened = () => page.evaluate(() => window.phone.openedPages.map(({ url }) => url));
    await expect.poll(opened).toEqual(['https://store.example/app']);
  });
});

describe('a phone that dies', () => {
  const phone = useKillablePhone();

  it('at any moment of an update always comes up, and has the new set in the end', async () => {
    const { browser, address, server } = phone;
    const { releases } = server;
    await runs(await browser.open(address), undefined);
    releases.publish('9.8.1', { ...release('9.8.1'), [STYLES]: (css) => `${css}/* new */` });
    const isStored = (page: Page) => page.waitForFunction(() => localStorage.getItem('manifest')?.includes('9.8.1'));
    const moments: Record<string, (page: Page) => Promise<unknown>> = {
      'the first file is on its way': () => expect.poll(() => releases.fetched).toContain(SCRIPT),
      'the last file is on its way': () => expect.poll(() => releases.fetched).toContain(STYLES),
      'the set is complete': isStored,
      'the app starts from it': async (page) => {
        await isStored(page);
        await page.waitForEvent('framenavigated');
      },
    };
    for (const moment of Object.values(moments)) {
      releases.fetched.length = 0;
      const page = await browser.open(address);
      await page.waitForSelector('login-view input');
      await moment(page);
      await browser.kill();
    }
    const page = await browser.open(address);
    await page.waitForSelector('login-view input');
    await runs(page, '9.8.1');
  });

  it('because a set freezes it comes up with the one of its package', async () => {
    const { browser, address, server } = phone;
    const { releases } = server;
    const page = await browser.open(address);
    await runs(page, undefined);
    const signOfLife =
      "var r = new XMLHttpRequest(); r.open('GET', 'update/auto-update/manifest.json', false); r.send();";
    releases.publish('9.8.1', { [SCRIPT]: () => `${signOfLife} for (;;);` });
    await lookForUpdates(page, server);
    await expect.poll(() => releases.fetched).toEqual([SCRIPT]);
    for (let start = 1; start <= 3; start++) {
      // The first time the app starts anew by itself.
      const before = releases.asked;
      if (start > 1) browser.open(address).catch(() => undefined);
      await expect.poll(() => releases.asked).toBeGreaterThan(before);
      // Nobody gives up sooner, and by then the local storage has reached the disk.
      await new Promise((resolve) => setTimeout(resolve, 8000));
      await browser.kill();
    }
    await runs(await browser.open(address), undefined);
  });
});

describe('a set that hangs', () => {
  let app: RunningApp;
  afterEach(() => app.close());

  it('is taken back also when the user closes the app each time before', async () => {
    app = await startApp();
    const { page, server } = app;
    await runs(page, undefined);
    server.releases.publish('9.8.1', { [SCRIPT]: () => 'window.release = "hangs";' });
    await lookForUpdates(page, server);
    await expect.poll(() => page.evaluate(() => window.release).catch(() => '')).toBe('hangs');
    // No single start lasts as long as the app waits for a sign of life.
    for (let start = 0; start < 4; start++) {
      await page.waitForTimeout(6000);
      await page.reload();
    }
    expect(await page.evaluate(() => localStorage.getItem('manifestFailed'))).not.toBeNull();
    await runs(page, undefined);
  });
});
