/*
 * Opens the screens and dialogs of the running app on an Android phone and an iPhone and looks for
 * faults of layout and accessibility in each. A place is reached by its steps, measured in both
 * themes and all views, and left again with the back button. The places of one phone share a
 * single page, so they run one after the other, and each relies on the one before having led back
 * to the login or start screen. What look() changes in size and text it undoes before it reports.
 */
import { mkdirSync } from 'node:fs';
import { stringify } from 'flatted';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, describe, expect, it } from 'vitest';
import { giveFeedback, grantEverything, logIn, openMenu, typeCredentials } from 'tests/app/guard';
import { accessibilityFaults, layoutFaults } from 'tests/app/look';
import { PHONE_SIZE, RunningApp, startApp } from 'tests/app/startApp';

/**
 * A string is the name of a button or tab, which tap() looks up; a function gets the page and does
 * its own waiting.
 */
type Step = string | ((page: Page) => Promise<unknown>);

/**
 * Every screen and dialog, and how a guard gets there: the texts that he taps on. A step that is more than a tap is a
 * function.
 */
interface Place {
  /**
   * Goes into the title of the test and into the file names of the pictures.
   */
  name: string;
  way: Step[];
}

/**
 * These need a guard who is logged out; every way begins at the login screen, where an empty one
 * stays.
 */
const FROM_THE_LOGIN_SCREEN: Place[] = [
  { name: 'LOGIN', way: [] },
  { name: 'languages', way: ['Deutsch'] },
  { name: 'connection popup', way: [logInWithoutConnection] },
  {
    name: 'PASSWORD',
    way: [(page) => typeCredentials(page, 'trainee'), (page) => page.waitForSelector('password-view li')],
  },
];

/**
 * Every way begins at the start screen. The style guide entries depend on showStyleGuide() having
 * run before the login.
 */
const FROM_THE_START_SCREEN: Place[] = [
  { name: 'START', way: [] },
  { name: 'SyncModal', way: ['Sync'] },
  { name: 'FeedbackModal', way: [(page) => openMenu(page, 'Fehler melden')] },
  { name: 'maintenance notice', way: [meetMaintenance] },
  { name: 'STYLE_GUIDE', way: ['Styleguide'] },
  { name: 'STYLE_GUIDE_FORM', way: ['Styleguide', 'Formulare'] },
  { name: 'STYLE_GUIDE_LIST', way: ['Styleguide', 'Listen'] },
  { name: 'STYLE_GUIDE_POPUP', way: ['Styleguide', 'Popups'] },
  { name: 'SimpleModal', way: ['Styleguide', 'Popups', 'Einfaches Dialog-Fenster'] },
  { name: 'STYLE_GUIDE_CARDS', way: ['Styleguide', 'Karten', openAllCards] },
  { name: 'STYLE_GUIDE_TABS', way: ['Styleguide', 'Tabs', 'Mit 2x Footer'] },
  { name: 'STYLE_GUIDE_BUTTONS', way: ['Styleguide', 'Buttons'] },
  { name: 'STYLE_GUIDE_INFO_BOXES', way: ['Styleguide', 'Infos'] },
  { name: 'camera dialog', way: ['Styleguide', 'Formulare', 'One Liner'] },
  {
    name: 'DateDialog',
    way: ['Styleguide', 'Formulare', (page) => page.locator('date-picker button').first().click()],
  },
  {
    name: 'time popup',
    way: ['Styleguide', 'Formulare', (page) => page.locator('time-picker button').first().click()],
  },
  {
    name: 'single choice',
    way: ['Styleguide', 'Formulare', (page) => page.locator('single-choice button').first().click()],
  },
  {
    name: 'multiple choice',
    way: ['Styleguide', 'Formulare', (page) => page.locator('multiple-choice button').nth(1).click()],
  },
  { name: 'SignaturePadModal', way: ['Styleguide', 'Formulare', (page) => page.click('signature-field button')] },
];

/** Also as large as people with weak eyes set it. */
const VIEWS = [
  { width: PHONE_SIZE.width, text: '100%' },
  { width: 320, text: '100%' },
  { width: PHONE_SIZE.width, text: '200%' },
];
/**
 * Names of the style sheets that useTheme() loads from assets/css.
 */
const THEMES = ['dark', 'light'];
/** The app refuses two changes of screen within 300 ms. */
const NEXT_CHANGE_MS = 320;

/** For looking at them: `SCREENSHOTS=/some/folder npx vitest run tests/screens.test.ts`. */
const pictures = process.env.SCREENSHOTS;

// Both phones at once, and on each of them one place after the other.
describe.concurrent.each(['android', 'ios'] as const)('on %s', (kind) => {
  // One app for each kind of phone, shared by all its tests.
  let app: RunningApp;

  beforeAll(async () => {
    app = await startApp({ kind });
    app.page.setDefaultTimeout(5000);
    await grantEverything(app.page);
    // Comes last because it reloads the page and waits for the login screen, where the first group
    // begins.
    await showStyleGuide(app.page);
  });

  afterAll(() => app.close());

  describe.sequential('before the login', () => {
    // Runs after a failed test too, so one fault does not leave its dialog in the way of the next
    // place.
    afterEach(() => goBackTo('login-view'));
    it.each(FROM_THE_LOGIN_SCREEN)('$name can be read and used by everyone', visit);
  });

  describe.sequential('after the login', () => {
    // Belongs to this group alone, so that the places before the login still find nobody logged
    // in.
    beforeAll(() => logIn(app.page));
    afterEach(() => goBackTo('start-view'));
    it.each(FROM_THE_START_SCREEN)('$name can be read and used by everyone', visit);
  });

  async function visit({ name, way }: Place): Promise<void> {
    for (const step of way) {
      if (typeof step === 'string') await tap(app.page, step);
      else await step(app.page);
    }
    await look(name);
  }

  // Goes back until nothing lies in front and the screen is visible. Both are asked, since a
  // screen can be visible behind its own dialog. The check comes before each press, so a place
  // that is there already gets none, and one that needs more than five presses ends in the error.
  async function goBackTo(screen: string): Promise<void> {
    const { page } = app;
    const inFront = page.locator('modal-panel:not([hidden]), [role=alertdialog]');
    for (let step = 0; step < 6; step++) {
      if (!(await inFront.count()) && (await page.locator(screen).isVisible())) return;
      // As the back button of a phone does, also on one that has none.
      await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
      await page.waitForTimeout(NEXT_CHANGE_MS);
    }
    throw new Error(`The back button does not lead to ${screen}`);
  }

  /** All views and themes are tried before any fault is reported: most faults show in several. */
  async function look(name: string): Promise<void> {
    // Faults by theme and view, under keys such as "dark, 320 px, text 200%". Two themes and three
    // views make six rounds, and a round without faults leaves no key, so a good place ends with
    // an empty object.
    const faults: Record<string, string[]> = {};
    for (const theme of THEMES) {
      await useTheme(app.page, theme);
      for (const { width, text } of VIEWS) {
        await app.page.setViewportSize({ ...PHONE_SIZE, width });
        // The size on the root element scales whatever is measured in rem, as a larger text
        // setting would.
        await app.page.evaluate((size) => (document.documentElement.style.fontSize = size), text);
        await nextFrames(app.page);
        const found = [...(await layoutFaults(app.page)), ...(await accessibilityFaults(app.page))];
        if (found.length) faults[`${theme}, ${width} px, text ${text}`] = found;
        // Only the percent sign is cut off the text size: "LOGIN android dark 320 100" becomes
        // LOGIN-android-dark-320-100.png.
        if (pictures) await takePicture(`${name} ${kind} ${theme} ${width} ${text.slice(0, -1)}`);
      }
    }
    // Has to happen before the expectation, which throws on faults: the next place would otherwise
    // open on a narrow phone with text of double size.
    await app.page.setViewportSize(PHONE_SIZE);
    await app.page.evaluate(() => document.documentElement.removeAttribute('style'));
    expect(faults).toEqual({});
  }

  async function takePicture(name: string): Promise<void> {
    // Called only when `pictures` is set. With `recursive`, a folder that exists already is no
    // error.
    mkdirSync(pictures!, { recursive: true });
    await app.page.screenshot({ path: `${pictures}/${name.replaceAll(' ', '-')}.png` });
  }
});

/**
 * A string matches any part of the name, whatever its case, so several buttons may fit; the first
 * in the document is taken. The pause afterwards lets the next step change the screen without
 * being refused.
 */
async function tap(page: Page, text: string): Promise<void> {
  await page
    .getByRole('button', { name: text })
    .or(page.getByRole('tab', { name: text }))
    .first()
    .click();
  await page.waitForTimeout(NEXT_CHANGE_MS);
}

/** Ionic and the bar at the top lay out on the frames after a change of size, and a popup may still fade in. */
async function nextFrames(page: Page): Promise<void> {
  // An endless animation, such as a spinner, never finishes and is left out, or the wait would not
  // end. One that is cancelled rejects its promise, which `allSettled` accepts.
  await page.evaluate(async () => {
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
    const passing = document.getAnimations().filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity);
    await Promise.allSettled(passing.map(({ finished }) => finished));
  });
}

async function openAllCards(page: Page): Promise<void> {
  for (const card of await page.locator('details summary').all()) await card.click();
}

/** The theme that is loaded last wins. */
async function useTheme(page: Page, theme: string): Promise<void> {
  // Resolves when the style sheet has loaded, so the measuring that follows does not meet the old
  // colours.
  await page.addStyleTag({ url: `assets/css/${theme}.css` });
}

/** The menu offers it to developers only. */
async function showStyleGuide(page: Page): Promise<void> {
  // Written in the format of flatted, which differs from plain JSON, and stored before the reload
  // so that the app finds it when it starts.
  const record = stringify({ params: { config: { dev: { enable: { styleGuide: true } } } } });
  await page.evaluate((text) => localStorage.setItem('qlm_debug', text), record);
  await page.reload();
  await page.waitForSelector('login-view input');
}

/**
 * The network is back before the popup is looked at: the popup stays in front, and the places
 * after it have a connection again.
 */
async function logInWithoutConnection(page: Page): Promise<void> {
  await page.evaluate(() => window.phone.network.set('none'));
  await typeCredentials(page, 'guard');
  await page.waitForSelector('[role=alertdialog]');
  await page.evaluate(() => window.phone.network.set('wifi'));
}

async function meetMaintenance(page: Page): Promise<void> {
  const json = { status: 300, result: null, error: { code: 1, msg: 'UNDER_MAINTENANCE' } };
  // Answers one request only; later feedback reaches the server again. The 300 stands in the body,
  // while the HTTP status remains 200.
  await page.route('**/api/feedbacks', (route) => route.fulfill({ json }), { times: 1 });
  await giveFeedback(page, 'Das Tor klemmt', { withLog: false });
  await page.waitForSelector('maintenance-notice');
}
