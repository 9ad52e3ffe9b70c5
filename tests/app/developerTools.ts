import type { BrowserContext, Page } from 'playwright-core';

interface Tools {
  inject(name: 'Config'): { stage: { debug: boolean } };
  inject(name: 'HeaderService'): { entries: { label: string }[] };
  inject(name: 'HookService'): object;
  inject(name: 'LanguageDAO'): { activate(name: string): void };
  inject(name: 'StateService'): { getState(): string; go(screen: string): Promise<unknown> };
  inject(name: 'Time'): { invokeApply<T>(change: () => T | Promise<T>): Promise<T> };
}

type WithTools = typeof globalThis & { $debug?: Tools };

/** The app creates the developer's tools for the test, and shows none of them. */
export async function hideDeveloperTools(context: BrowserContext): Promise<void> {
  await context.addInitScript(() => {
    let tools: Tools | undefined;
    Object.defineProperty(window, '$debug', {
      get: () => tools,
      set: (created: Tools) => {
        tools = created;
        queueMicrotask(() => {
          created.inject('Config').stage.debug = false;
          const header = created.inject('HeaderService');
          header.entries = header.entries.filter(({ label }) => label !== 'Debug');
        });
      },
    });
  });
}

/** Changes the language of what is shown, without a word to the server and until the next start. */
export async function speak(page: Page, language: 'GERMAN' | 'FRENCH'): Promise<void> {
  await page.evaluate(async (name) => {
    const { $debug } = globalThis as WithTools;
    await $debug!.inject('Time').invokeApply(() => $debug!.inject('LanguageDAO').activate(name));
  }, language);
}

/** The screen that is shown, whatever lies over it. */
export function currentScreen(page: Page): Promise<string> {
  return page.evaluate(() => (globalThis as WithTools).$debug!.inject('StateService').getState());
}

/** For a screen that no button leads to. */
export async function openScreen(page: Page, screen: string): Promise<void> {
  await page.evaluate(async (name) => {
    const { $debug } = globalThis as WithTools;
    await $debug!.inject('Time').invokeApply(() => $debug!.inject('StateService').go(name));
  }, screen);
}

/** The handlers of all hooks, each with the beginning of its source: `node tools/build.js --dev` keeps the names in it. */
export function hookHandlers(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const { $debug } = globalThis as WithTools;
    const { pool } = $debug!.inject('HookService') as { pool: Map<string, Map<number, Set<{ callback?: unknown }>>> };
    const handlers = [...pool].flatMap(([hook, priorities]) =>
      [...priorities.values()].flatMap((all) =>
        [...all].map(({ callback }) => `${hook}: ${String(callback).replace(/\s+/g, ' ').slice(0, 100)}`),
      ),
    );
    return handlers.sort();
  });
}
