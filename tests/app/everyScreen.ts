import { mkdirSync } from 'node:fs';
import { basename } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, describe, expect, it } from 'vitest';
import { goBack, grantEverything, logIn, tap } from 'tests/app/guard';
import { accessibilityFaults, layoutFaults } from 'tests/app/look';
import { currentScreen, speak } from 'tests/app/developerTools';
import { screensByTest } from 'tests/app/screensByTest';
import { PHONE_SIZE, type RunningApp, startApp } from 'tests/app/startApp';

type Step = string | RegExp | ((page: Page, app: RunningApp) => Promise<unknown>);

/** A screen or dialog, and how a guard gets there: the texts that he taps on. A step that is more is a function. */
export interface Place {
  name: string;
  way: Step[];
  /** Where the back button asks a question before it leads home. */
  leave?: Step[];
  /** Where only one of the two phones leads to it. */
  only?: 'android' | 'ios';
}

interface Visit {
  /** Who has logged in; nobody when left out. */
  user?: string;
  /** From where the ways lead; by default the first screen. */
  home?: { view: string; way: Step[] };
  places: Place[];
  /** Puts the phone or the company into the state that the screens need, before the login. */
  prepare?: (app: RunningApp) => Promise<unknown> | void;
  styleGuide?: boolean;
}

/** The smallest phone with the longest words, and text as large as people with weak eyes set it. */
const VIEWS = [
  { width: PHONE_SIZE.width, text: '100%', language: 'GERMAN' },
  { width: 320, text: '100%', language: 'FRENCH' },
  { width: PHONE_SIZE.width, text: '200%', language: 'GERMAN' },
] as const;
const THEMES = ['dark', 'light'];
const MOST_STEPS_BACK = 8;

/** The screens that this test file has looked at, and the places that it has not seen yet. */
const seen = new Set<string>();
const ahead = new Set<string>();

afterAll(() => {
  if (ahead.size) return; // one of them has failed, or nobody has asked for all
  const screens = screensByTest[basename(expect.getState().testPath!, '.test.ts')] ?? [];
  expect(
    screens.filter((screen) => !seen.has(screen)),
    'screens to which no place of this file leads',
  ).toEqual([]);
});

/** For looking at them: `SCREENSHOTS=/some/folder npx vitest run tests/screens`. */
const pictures = process.env.SCREENSHOTS;

/**
 * Visits the places on both phones and looks at each of them in both themes: whether everybody can read and use it.
 * Each feature lists its own, in a file of `tests/screens`.
 */
export function lookAtEveryScreen({ user, places, prepare, styleGuide, ...from }: Visit): void {
  const home = from.home?.view ?? (user ? 'start-view' : 'login-view');

  describe.concurrent.each(['android', 'ios'] as const)('on %s', (kind) => {
    const here = places.filter(({ only = kind }) => only === kind);
    for (const { name } of here) ahead.add(`${name} ${kind}`);
    let app: RunningApp;

    beforeAll(async () => {
      app = await startApp({ kind, styleGuide, tools: true });
      await grantEverything(app.page);
      await prepare?.(app);
      if (user) await logIn(app.page, user);
      await follow(from.home?.way ?? [], app);
    });

    afterAll(() => app.close());

    describe.sequential('everybody can read and use', () => {
      afterEach(() => goHome(app.page, home));

      it.each(here)('$name', async ({ name, way, leave = [] }) => {
        const before = app.faults.length;
        await follow(way, app);
        await look(app.page, `${name} ${kind}`);
        ahead.delete(`${name} ${kind}`);
        await follow(leave, app);
        expect(app.faults.slice(before)).toEqual([]);
      });
    });
  });
}

async function follow(way: Step[], app: RunningApp): Promise<void> {
  for (const step of way) await (typeof step === 'function' ? step(app.page, app) : tap(app.page, step));
}

async function goHome(page: Page, home: string): Promise<void> {
  const inFront = page.locator('modal-panel:not([hidden]), [role=alertdialog]');
  for (let step = 0; step < MOST_STEPS_BACK; step++) {
    if (!(await inFront.count()) && (await page.locator(home).isVisible())) return;
    await goBack(page);
  }
  throw new Error(`The back button does not lead to ${home}`);
}

/** All views and themes are tried before any fault is reported: most faults show in several. */
export async function look(page: Page, name: string): Promise<void> {
  const faults: Record<string, string[]> = {};
  for (const theme of THEMES) {
    await useTheme(page, theme);
    for (const [index, { width, text, language }] of VIEWS.entries()) {
      await speak(page, language);
      await page.setViewportSize({ ...PHONE_SIZE, width });
      await page.evaluate((size) => (document.documentElement.style.fontSize = size), text);
      await nextFrames(page);
      const found = await layoutFaults(page);
      if (!index) found.push(...(await accessibilityFaults(page)));
      if (found.length) faults[`${theme}, ${width} px, text ${text}`] = found;
      if (pictures) await takePicture(page, `${name} ${theme} ${width} ${text.slice(0, -1)}`);
    }
  }
  seen.add(await currentScreen(page));
  await speak(page, 'GERMAN');
  await page.setViewportSize(PHONE_SIZE);
  await page.evaluate(() => document.documentElement.removeAttribute('style'));
  expect(faults).toEqual({});
}

async function takePicture(page: Page, name: string): Promise<void> {
  mkdirSync(pictures!, { recursive: true });
  await page.screenshot({ path: `${pictures}/${name.replaceAll(' ', '-')}.png` });
}

/** Ionic and the bar at the top lay out on the frames after a change of size, and a popup may still fade in. */
async function nextFrames(page: Page): Promise<void> {
  await page.evaluate(async () => {
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
    const passing = document.getAnimations().filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity);
    for (const animation of passing) animation.finish();
    await Promise.allSettled(passing.map(({ finished }) => finished));
  });
}

/** The theme that is loaded last wins. */
async function useTheme(page: Page, theme: string): Promise<void> {
  await page.addStyleTag({ url: `assets/css/themes/${theme}/${theme}.css` });
}
