import { type ChildProcess, spawn } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, type Page, chromium } from 'playwright-core';
import { findChromium } from 'tests/app/startApp';

const PATIENCE_MS = 60_000;

/** A browser with a profile that stays, which can be killed like a phone whose battery is taken out. */
export class KillableBrowser {
  private readonly profile = mkdtempSync(join(tmpdir(), 'phone-profile-'));
  private process?: ChildProcess;
  private context?: BrowserContext;

  /** `prepare` is run at each start of the browser, before it opens a page. */
  constructor(private readonly prepare?: (context: BrowserContext) => Promise<unknown>) {}

  /** Opens the address in a new page and closes the one before: a phone has one screen. */
  async open(address: string): Promise<Page> {
    this.context ??= await this.start();
    const before = this.context.pages();
    const page = await this.context.newPage();
    for (const old of before) await old.close();
    page.setDefaultTimeout(PATIENCE_MS);
    await page.setViewportSize({ width: 390, height: 844 });
    await page.goto(address);
    return page;
  }

  async kill(): Promise<void> {
    const { process: running } = this;
    if (!running?.pid || running.exitCode !== null || running.signalCode !== null) return;
    const ended = new Promise((resolve) => running.once('exit', resolve));
    process.kill(-running.pid, 'SIGKILL');
    await ended;
    this.context = undefined;
  }

  async throwAway(): Promise<void> {
    await this.kill();
    rmSync(this.profile, { recursive: true, force: true, maxRetries: 5 });
  }

  private async start(): Promise<BrowserContext> {
    const portFile = join(this.profile, 'DevToolsActivePort');
    rmSync(portFile, { force: true });
    const options = [
      '--headless=new',
      '--no-first-run',
      '--password-store=basic',
      '--lang=de-DE',
      '--accept-lang=de-DE',
    ];
    if (process.getuid?.() === 0) options.push('--no-sandbox'); // Chromium refuses to start as root otherwise
    this.process = spawn(
      findChromium(),
      // With its own first page the browser often takes seconds until it answers, or never does.
      [...options, '--remote-debugging-port=0', `--user-data-dir=${this.profile}`, 'about:blank'],
      { detached: true, stdio: 'ignore' }, // a group of its own, so that all its processes can be ended together
    );
    const deadline = Date.now() + PATIENCE_MS;
    while (!existsSync(portFile) || !readFileSync(portFile, 'utf8').includes('\n')) {
      if (Date.now() > deadline) throw new Error('The browser does not start');
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
    const [port] = readFileSync(portFile, 'utf8').split('\n');
    const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
    const [context] = browser.contexts();
    await this.prepare?.(context);
    return context;
  }
}
