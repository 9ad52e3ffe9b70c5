/*
 * Takes one guard through language, theme, an unsent report, logout and a reset of the app. The
 * steps build on one another: the report is made offline so that it stays on the phone, and the
 * end goes online again to see that the reset has discarded it. Labels follow the language chosen
 * at the time.
 */
import type { Page } from 'playwright-core';
import { afterEach, expect, it } from 'vitest';
import { giveFeedback, goBack, grantEverything, logIn, logOut, popupText, tap, tapInPopup } from 'tests/app/guard';
import { type RunningApp, startApp } from 'tests/app/startApp';

/**
 * Written the way getComputedStyle returns colours, because background is compared as a string.
 */
const DARK = 'rgb(18, 19, 23)';
const LIGHT = 'rgb(241, 242, 245)';
const background = (page: Page) => page.evaluate(() => getComputedStyle(document.body).backgroundColor);

let app: RunningApp;
// Closes the app after a failed test too.
afterEach(() => app.close());

it('A guard chooses language and theme; a reset makes the phone like a new one', async () => {
  app = await startApp();
  const { page, server, faults } = app;
  await grantEverything(page);
  await logIn(page);
  expect(await background(page)).toBe(DARK);
  await tap(page, 'Einstellungen');
  await page.selectOption('settings-view [name=theme]', 'light');
  // Polled, because the colour may change only after selectOption has returned.
  await expect.poll(() => background(page)).toBe(LIGHT);
  await page.selectOption('settings-view [name=language]', 'POLISH');
  await page.waitForSelector('app-header h1:has-text("Ustawienia")');
  await goBack(page);
  await page.waitForSelector('start-view >> text=Wyloguj');
  await tap(page, 'Ustawienia');
  // Back to German, since the labels used from here on are German.
  await page.selectOption('settings-view [name=language]', 'GERMAN');
  await goBack(page);

  // Without a connection, what he reports stays on the phone when he goes.
  await page.evaluate(() => window.phone.network.set('none'));
  await giveFeedback(page, 'Das Tor klemmt', { withLog: false });
  await logOut(page);
  await page.waitForSelector('sync-prompt');
  await tapInPopup(page, /nächster/);
  await page.waitForSelector('login-view');
  await page.reload();
  await page.waitForSelector('login-view input');
  // The light theme outlives logout and reload, which gives the check for DARK after the reset its
  // meaning.
  await expect.poll(() => background(page)).toBe(LIGHT);

  await tap(page, 'Probleme');
  await page.click('help-view >> text=App zurücksetzen');
  await page.waitForSelector('[role=alertdialog]');
  expect(await popupText(page)).toContain('noch nicht');
  // The wait begins before the tap, as a quick reload could otherwise fire its load event unheard.
  const restart = page.waitForEvent('load');
  await tapInPopup(page, 'Ja');
  await restart;
  await page.waitForSelector('login-view input');
  expect(await background(page)).toBe(DARK);
  expect(await page.evaluate(() => Object.keys(localStorage).filter((key) => key.includes('user')))).toEqual([]);

  await page.evaluate(() => window.phone.network.set('wifi'));
  await logIn(page);
  await page.waitForTimeout(1500); // time enough for whatever the queue had kept
  expect(server.requests.filter(({ route }) => route === 'feedbacks')).toEqual([]);
  // The offline part causes this one kind of fault; one of another kind fails the test.
  expect(faults.filter((fault) => !fault.includes('ERR_INTERNET_DISCONNECTED'))).toEqual([]);
});
