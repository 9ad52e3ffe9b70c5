/*
 * Checks the way from the build to a phone that runs the new scripts. The first test reads
 * dist/auto-update from disk, which buildAll writes only in a production build. The others start
 * an app of their own, which afterEach closes: they publish a release on its server or install an
 * old package, let the phone look for updates or reload, and then ask the page what happened.
 */
import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { basename } from 'node:path';
import { unzipSync } from 'fflate';
import type { Page } from 'playwright-core';
import { afterEach, describe, expect, it } from 'vitest';
import { type StartupManifest, filesOf } from 'core/utils/update/StartupManifest';
import { grantEverything, logIn, logOut } from 'tests/app/guard';
import { type RunningApp, startApp } from 'tests/app/startApp';
import { SCRIPT, STYLES, installOldPackage, lookForUpdates, release, runs } from 'tests/app/updates';

/** The folders of sets on the phone, the temporary ones among them. */
const setFolders = (page: Page) =>
  page.evaluate(async () => {
    // The body runs in the page, where nothing of this module exists, so it takes the phone's
    // globals from window and types just what it calls on them.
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
    // writeUpdate packs each file under its bare name: assets/js/app.js is the entry app.js in
    // assets/js/app.js.zip. The digest is that of the unpacked file, as in writeManifest.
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
    // Three in a row, so the second and third replace a set that was itself an update. Without any
    // clearing, three folders would be left, more than the two allowed below.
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
    // The manifest is stored while the old scripts still run, so the login that follows meets an
    // update that is already known.
    await expect.poll(() => page.evaluate(() => localStorage.getItem('manifest'))).toContain('9.8.1');
    await logIn(page);
    await page.evaluate(() => window.phone.keyboard.hide());
    // An unwanted change of scripts gets three seconds to happen; checked at once, the old set
    // could be found running either way.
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
    // The changed styles make a second file to fetch. The fault hits that one while SCRIPT is
    // served whole, so a set with one good file has to be discarded.
    releases.publish('9.8.1', { ...release('9.8.1'), [STYLES]: (css) => `${css}/* new */` });
    releases.faults.set(STYLES, fault);
    await lookForUpdates(page, server);
    await expect.poll(() => releases.fetched).toEqual([SCRIPT, STYLES]);
    await expect.poll(() => setFolders(page)).toEqual([]);
    // A new start is when leftovers of the failed set could be picked up.
    await page.reload();
    await runs(page, undefined);

    releases.faults.clear();
    await lookForUpdates(page, server);
    await runs(page, '9.8.1');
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
    // Two quick clicks must open the store once: the whole list is compared, so a second entry
    // would fail it.
    await page.dblclick('show-store-update ion-button');
    const opened = () => page.evaluate(() => window.phone.openedPages.map(({ url }) => url));
    await expect.poll(opened).toEqual(['https://store.example/app']);
  });
});
