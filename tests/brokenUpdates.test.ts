/*
 * Checks that the app comes up again after an update that is faulty or was interrupted. The server
 * publishes sets of files, the app fetches them, and runs waits for the set in use, where
 * undefined stands for the one of the package. The first group publishes sets that throw or hang.
 * The second kills the browser during an update or while a set freezes it, and opens it again with
 * the same storage.
 */
import type { Page } from 'playwright-core';
import { afterEach, describe, expect, it } from 'vitest';
import { useKillablePhone } from 'tests/app/killablePhone';
import { type RunningApp, startApp } from 'tests/app/startApp';
import { SCRIPT, STYLES, lookForUpdates, release, runs } from 'tests/app/updates';

describe('a set', () => {
  let app: RunningApp;
  afterEach(() => app.close());

  it('that does not start is taken back and left alone, until there is a better one', async () => {
    app = await startApp();
    const { page, server } = app;
    await runs(page, undefined);
    // The name is set before the error is thrown, so that the test can see that the set was really
    // tried.
    server.releases.publish('9.8.1', { [SCRIPT]: () => 'window.release = "broken"; throw new Error("Broken");' });
    await lookForUpdates(page, server);
    // The page may be just loading anew when it is asked; the catch turns that failure into
    // another try.
    await expect.poll(() => page.evaluate(() => window.release).catch(() => '')).toBe('broken');
    await runs(page, undefined);

    const { fetched } = server.releases;
    await lookForUpdates(page, server);
    await page.waitForTimeout(3000);
    // The one entry is from the first attempt. Had the app fetched the failed set again within the
    // 3 seconds, there would be a second.
    expect(fetched).toEqual([SCRIPT]);
    server.releases.publish('9.8.2', release('9.8.2'));
    await lookForUpdates(page, server);
    await runs(page, '9.8.2');
  });

  it('that hangs is taken back also when the user closes the app each time before', async () => {
    app = await startApp();
    const { page, server } = app;
    await runs(page, undefined);
    // Throws nothing and starts nothing, so only the missing sign of life can give this set away.
    server.releases.publish('9.8.1', { [SCRIPT]: () => 'window.release = "hangs";' });
    await lookForUpdates(page, server);
    await expect.poll(() => page.evaluate(() => window.release).catch(() => '')).toBe('hangs');
    // No single start lasts as long as the app waits for a sign of life.
    for (let start = 0; start < 4; start++) {
      // Nothing in memory outlives a reload, so the set is given up only if the app keeps track of
      // failed starts in its storage.
      await page.waitForTimeout(6000);
      await page.reload();
    }
    expect(await page.evaluate(() => localStorage.getItem('manifestFailed'))).not.toBeNull();
    await runs(page, undefined);
  });
});

describe('a phone that dies', () => {
  const phone = useKillablePhone();

  it('at any moment of an update always comes up, and has the new set in the end', async () => {
    const { browser, address, server } = phone;
    const { releases } = server;
    await runs(await browser.open(address), undefined);
    // The styles change too, so that the update has a last file which differs from the first.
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
      // Without this, files fetched during the start before would fulfil the next moment at once,
      // and the kill would come too early.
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
    // The request is synchronous, so it reaches the server before the endless loop begins. The
    // test counts starts by it, because a frozen page can no longer be asked anything.
    const signOfLife =
      "var r = new XMLHttpRequest(); r.open('GET', 'update/auto-update/manifest.json', false); r.send();";
    releases.publish('9.8.1', { [SCRIPT]: () => `${signOfLife} for (;;);` });
    await lookForUpdates(page, server);
    await expect.poll(() => releases.fetched).toEqual([SCRIPT]);
    for (let start = 1; start <= 3; start++) {
      // The first time the app starts anew by itself.
      const before = releases.asked;
      // Not awaited, because a page that freezes may never finish opening, and the kill below can
      // make the call fail.
      if (start > 1) browser.open(address).catch(() => undefined);
      await expect.poll(() => releases.asked).toBeGreaterThan(before);
      // Nobody gives up sooner, and by then the local storage has reached the disk.
      await new Promise((resolve) => setTimeout(resolve, 8000));
      await browser.kill();
    }
    await runs(await browser.open(address), undefined);
  });
});
