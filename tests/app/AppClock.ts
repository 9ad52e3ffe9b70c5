import { build } from 'esbuild';
import type { Page } from 'playwright-core';
import type {} from 'phone/testing/pageClock';
import { type Span, toMs } from 'phone/testing/TestClock';
import type { DevServer } from 'server/DevServer';

let script: Promise<string> | undefined;

async function buildScript(): Promise<string> {
  const { outputFiles } = await build({
    entryPoints: ['phone/testing/pageClock.ts'],
    bundle: true,
    format: 'iife',
    write: false,
    logLevel: 'error',
  });
  return outputFiles[0].text;
}

/**
 * The time of the app in a browser, of its phone and of its server: `startApp({ clock: true })`, then
 * `await app.clock.pass('20 min')`. An hour takes some 15 s. Between two such calls time goes by itself;
 * `app.clock.turn('-1 h')` sets only the clock that the phone shows.
 */
export class AppClock {
  constructor(
    private readonly page: Page,
    private readonly server: DevServer,
  ) {}

  /** To be called before the page is opened. */
  async install(): Promise<void> {
    await this.page.addInitScript({ content: await (script ??= buildScript()) });
  }

  /** Goes on where it was when the app starts anew meanwhile. */
  async pass(span: Span): Promise<void> {
    const end = this.server.now() + toMs(span);
    for (;;) {
      try {
        return await this.page.evaluate((time) => window.testClock.passUntil(time), end);
      } catch (error) {
        if (!/context was destroyed|navigation/i.test(String(error))) throw error;
        await this.page.waitForLoadState();
      }
    }
  }

  /** Somebody turns the hands of the phone's clock, ahead or back. */
  async turn(span: Span): Promise<void> {
    const ms = toMs(span);
    await this.page.addInitScript((by) => window.testClock.turn(by), ms); // it stays wrong when the app starts anew
    await this.page.evaluate((by) => window.testClock.turn(by), ms);
  }
}
