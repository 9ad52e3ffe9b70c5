/*
 * Tests the app's file services in a browser page without starting the app. Beforehand, esbuild
 * bundles the SERVICES script into a string and a server starts on a freshly built page folder.
 * Before each test, open loads that page, waits for the simulated phone and evaluates the bundle,
 * which puts files and TextFile on window. The test bodies run inside the page, so they see what
 * is on window or passed in as an argument, and hand plain values back for comparison.
 */
import { rmSync } from 'node:fs';
import { build } from 'esbuild';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import type { FileSystem } from 'core/utils/files/FileSystem';
import type { FileUtils } from 'core/utils/files/FileUtils';
import type {} from 'phone/Phone';
import { buildPage } from 'phone/testing/buildPage';
import { KillableBrowser } from 'phone/testing/KillableBrowser';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';

/** What the page has: the app's file services, without the app. */
declare global {
  interface Window {
    files: FileSystem;
    TextFile: typeof FileUtils;
  }
}

/**
 * Builds a small Angular injector by hand. The scope 'root' lets it resolve services that are
 * provided in root, and the no-op zone takes the place of the one a bootstrapped app would supply.
 * useInjector comes before the services are fetched, so that they are created with the injector
 * already in place.
 */
const SERVICES = `
  import '@angular/compiler';
  import { Injector, NgZone, ɵINJECTOR_SCOPE, ɵNoopNgZone } from '@angular/core';
  import { FileSystem } from 'core/utils/files/FileSystem';
  import { FileUtils } from 'core/utils/files/FileUtils';
  import { useInjector } from 'core/utils/service';
  const injector = Injector.create({
    providers: [{ provide: ɵINJECTOR_SCOPE, useValue: 'root' }, { provide: NgZone, useClass: ɵNoopNgZone }],
  });
  useInjector(injector);
  Object.assign(window, { files: injector.get(FileSystem), TextFile: FileUtils });`;

const browser = new KillableBrowser();
let folder: string;
let server: DevServer;
let address: string;
let services: string;
let page: Page;

beforeAll(async () => {
  // The result stays in memory, and as an IIFE it can be evaluated in the page as it is. define
  // puts constants in place of the two QLM_ names during bundling.
  const bundle = await build({
    stdin: { contents: SERVICES, loader: 'ts', resolveDir: '.' },
    bundle: true,
    format: 'iife',
    write: false,
    define: { QLM_SETTINGS: '{}', QLM_PRODUCTION: 'false' },
  });
  services = bundle.outputFiles[0].text;
  folder = await buildPage();
  server = await createServer({ www: folder });
  address = await server.listen();
});

afterAll(async () => {
  // The browser goes first, as its page comes from the server, which in turn serves the folder
  // removed last.
  await browser.throwAway();
  await server.close();
  rmSync(folder, { recursive: true });
});

/**
 * Replaces the shared page. The services are evaluated after the phone's ready promise, so they
 * start on a phone that is set up.
 */
async function open(kind: 'android' | 'ios'): Promise<void> {
  page = await browser.open(`${address}/?phone=${kind}`);
  await page.evaluate(() => window.phone.ready);
  await page.evaluate(services);
}

beforeEach(() => open('android'));

it('makes the missing folders of a path, with or without a slash at its end, and copies into them', async () => {
  const found = await page.evaluate(async () => {
    const { files } = window;
    const root = files.getStandardDirectory('dataDirectory')!;
    await files.createNestedDirectory(`${root}update/9.8/assets/`);
    // These folders exist by now, so this also checks that making them a second time is no error.
    await files.createNestedDirectory(`${root}update/9.8/assets`);
    await new window.TextFile(root, 'update', 'app.js').write('new');
    // Nothing here has made installed/js, so copy has to do it. The next call copies a folder
    // together with its subfolder, which is why backup lists 9.8 beside app.js.
    await files.copy(`${root}update/app.js`, `${root}installed/js/lib.js`);
    await files.copy(`${root}update`, `${root}backup`);
    const names = async (path: string) => (await files.listFiles(root + path)).map(({ name }) => name).sort();
    return {
      nested: await names('update/9.8'),
      copied: await names('installed/js'),
      backup: await names('backup'),
      text: await new window.TextFile(root, 'installed/js', 'lib.js').read(),
      nowhere: await files.createNestedDirectory('nowhere/at/all').then(
        () => 'made',
        () => 'refused',
      ),
    };
  });
  expect(found).toEqual({
    nested: ['assets'],
    copied: ['lib.js'],
    backup: ['9.8', 'app.js'],
    text: 'new',
    nowhere: 'refused',
  });
});

it('keeps what a file holds until it is replaced as a whole', async () => {
  const found = await page.evaluate(async () => {
    const { files } = window;
    const root = files.getStandardDirectory('dataDirectory')!;
    const notes = new window.TextFile(root, 'notes', 'night.json');
    await notes.write('{ "doors": ["north", "south"] }');
    const before = await files.readFileEntry(await files.touch(`${root}notes/night.json`));
    // Shorter than the text before it: if write replaced just the beginning, the rest of the old
    // text would follow '[1]' and could not be parsed.
    await notes.write('[1]');
    const json = await files.readJSON(`${root}notes/night.json`);
    await notes.write('no JSON');
    const damaged = await files.readJSON(`${root}notes/night.json`).catch((error: Error) => error.name);
    return { before, json, damaged };
  });
  expect(found).toEqual({ before: '{ "doors": ["north", "south"] }', json: [1], damaged: 'SyntaxError' });
});

it('empties a folder, but makes none where there was none', async () => {
  const found = await page.evaluate(async () => {
    const { files } = window;
    const root = files.getStandardDirectory('cacheDirectory')!;
    await files.createNestedDirectory(`${root}pictures/old`);
    await files.clearDirectory(`${root}pictures/`);
    // A folder made on the way would appear as 'missing' in the names below, which are read after
    // this call.
    const code = await files.clearDirectory(`${root}missing`).catch((error: { code: number }) => error.code);
    return {
      code,
      names: (await files.listFiles(root)).map(({ name }) => name),
      left: await files.listFiles(`${root}pictures`),
    };
  });
  expect(found).toEqual({ code: 1, names: ['pictures'], left: [] });
});

it.each(['android', 'ios'] as const)('tells the free space in gigabytes on %s', async (kind) => {
  // The hook has already opened an Android page; this one takes its place.
  if (kind === 'ios') await open('ios');
  // Sets the free kilobytes and asks the service in one evaluation. A gigabyte counts as a million
  // kilobytes: 12,300,000 gives '12.3', while 500 is 0.0005 and still keeps its one decimal as
  // '0.0'.
  const space = (kilobytes: number) =>
    page.evaluate((free) => {
      window.phone.storage.freeKilobytes = free;
      return window.files.getFreeDiskSpaceInGB();
    }, kilobytes);
  expect([await space(12_300_000), await space(500)]).toEqual(['12.3', '0.0']);
});
