import { existsSync } from 'node:fs';
import { Browser, BrowserContextOptions, Page, chromium } from 'playwright-core';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import { MovableClock } from 'server/MovableClock';
import { AppClock } from 'tests/app/AppClock';
import { applyDeveloperSettings } from 'tests/app/developerSettings';
import { hideDeveloperTools } from 'tests/app/developerTools';

interface AppOptions {
  kind?: 'android' | 'ios' | 'browser';
  /** Shows the movements between screens; without them a test is three times as fast. */
  animated?: boolean;
  context?: BrowserContextOptions;
  /** The menu offers it to developers only. */
  styleGuide?: boolean;
  /** See `tests/app/developerTools.ts`. */
  tools?: boolean;
  /** For tests that let hours pass, which may begin at a time of their own: '2026-03-02T21:00'. */
  clock?: true | string;
}

/** The built app on a simulated phone, with a development server of its own. */
export interface RunningApp {
  page: Page;
  browser: Browser;
  server: DevServer;
  /** With the option of the same name. */
  clock: AppClock;
  address: string;
  /** Errors that the app has logged, exceptions that nobody caught, and icons that are missing. */
  faults: string[];
  /** All that the app has printed; its log on the phone pauses when too much comes at once. */
  printed: string[];
  close(): Promise<void>;
}

export const PHONE_SIZE = { width: 390, height: 844 };

export function findChromium(): string {
  const places = [process.env.CHROMIUM, '/usr/bin/chromium', '/usr/bin/google-chrome', chromium.executablePath()];
  const found = places.find((place) => place && existsSync(place));
  if (!found) throw new Error('No Chromium: `npm test` installs one');
  return found;
}

export function appAddress(address: string, { kind = 'android', animated = false }: AppOptions = {}): string {
  const query = new URLSearchParams();
  if (kind !== 'browser') query.set('phone', kind);
  if (!animated) query.set('ionic:animated', 'false');
  if (kind === 'ios') query.set('ionic:mode', 'ios');
  return `${address}/?${query.toString().replaceAll('%3A', ':')}`;
}

export async function startApp(options: AppOptions = {}): Promise<RunningApp> {
  const begin = typeof options.clock === 'string' ? new MovableClock(Date.parse(options.clock)) : undefined;
  const server = await createServer({ www: 'dist/www', clock: begin });
  const address = await server.listen();
  const browser = await chromium.launch({ executablePath: findChromium() });
  const context = await browser.newContext({
    viewport: PHONE_SIZE,
    isMobile: true,
    hasTouch: true,
    locale: 'de-DE',
    ...(options.kind === 'ios' && {
      userAgent: 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148',
    }),
    ...options.context,
  });
  // The app's own error handler takes all exceptions; only its log tells of them.
  await applyDeveloperSettings(context, { consoleLog: true, styleGuide: !!options.styleGuide }, !!options.tools);
  if (options.tools) await hideDeveloperTools(context);
  const page = await context.newPage();
  page.setDefaultTimeout(60_000); // machines are busy
  const faults = collectFaults(page);
  const printed: string[] = [];
  page.on('console', (message) => printed.push(message.text()));
  const clock = new AppClock(page, server);
  if (options.clock) await clock.install();
  await page.goto(appAddress(address, options));
  if (options.tools) await page.waitForFunction(() => (window as { $debug?: object }).$debug);

  const close = async () => {
    await browser.close();
    await server.close();
  };
  return { page, browser, server, clock, address, faults, printed, close };
}

function collectFaults(page: Page): string[] {
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(String(error.stack ?? error)));
  page.on('console', (message) => {
    const isMissingIcon = /icon/i.test(message.text()) && message.type() === 'warning';
    if (message.type() === 'error' || isMissingIcon) faults.push(message.text());
  });
  return faults;
}
