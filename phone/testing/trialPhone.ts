import { rmSync } from 'node:fs';
import type { Page } from 'playwright-core';
import type {} from 'phone/Phone';
import { buildPage } from 'phone/testing/buildPage';
import { KillableBrowser } from 'phone/testing/KillableBrowser';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';

/** The simulated phone with an empty app on it. */
interface TrialPhone {
  browser: KillableBrowser;
  /** Without the kind of the phone. */
  address: string;
  server: DevServer;
  open(kind: string): Promise<Page>;
}

/** The tests of a file share one. */
export function useTrialPhone(): TrialPhone {
  const trial = {
    open: (kind) => trial.browser.open(`${trial.address}/?phone=${kind}`),
  } as TrialPhone;
  let folder: string;
  beforeAll(async () => {
    folder = await buildPage();
    trial.browser = new KillableBrowser();
    trial.server = await createServer({ www: folder });
    trial.address = await trial.server.listen();
  });
  afterAll(async () => {
    await trial.browser.throwAway();
    await trial.server.close();
    rmSync(folder, { recursive: true });
  });
  return trial;
}

/**
 * Runs code in the page, where `call` turns a facility's callbacks into a promise, and `until` waits for something to
 * become true.
 */
export function inPage<T>(page: Page, code: string): Promise<T> {
  return page.evaluate(`(async () => {
    await phone.ready;
    const call = (work) => new Promise((ok, err) => work(ok, err));
    const pause = (ms) => new Promise((end) => setTimeout(end, ms));
    const until = async (isTrue) => { while (!isTrue()) await pause(10); };
    ${code}
  })()`);
}

/** The system ends the app, and the user opens it again. */
export async function restart(page: Page): Promise<void> {
  await page.evaluate(() => window.phone.app.kill());
  await page.getByText('Open Quillmaren').click();
  await page.waitForURL(/phone=/);
}
