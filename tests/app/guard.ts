import type { Page } from 'playwright-core';

// What a guard does on the phone, for whatever test needs it done.

/** The app refuses two changes of screen within 300 ms. */
const NEXT_CHANGE_MS = 320;

/** Taps on the button, row or tab with this text, and waits for the end of a screen change that it has begun. */
export async function tap(page: Page, name: string | RegExp): Promise<void> {
  await page.getByRole('button', { name }).or(page.getByRole('tab', { name })).first().click();
  await screenRests(page);
}

export async function screenRests(page: Page): Promise<void> {
  await page.waitForTimeout(NEXT_CHANGE_MS);
  await page.waitForSelector('loading-bar .backdrop', { state: 'detached' });
}

/** As the back button of a phone does, also on one that has none. */
export async function goBack(page: Page): Promise<void> {
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await screenRests(page);
}

/** Has granted everything in the settings, as after the first day with the app: on his return it asks the phone anew. */
export async function grantEverything(page: Page): Promise<void> {
  await page.evaluate(() => {
    const { app, permissions } = window.phone;
    app.pause();
    permissions.grantAll();
    app.resume();
  });
}

export async function typeCredentials(page: Page, username: string, password = username): Promise<void> {
  await page.fill('input[name=username]', username);
  await page.fill('input[name=password]', password);
  await page.click('login-view ion-button[type=submit]');
}

export async function logIn(page: Page, username = 'guard'): Promise<void> {
  await typeCredentials(page, username);
  await page.waitForSelector('start-view:not(.ion-page-invisible)');
}

export function popupText(page: Page): Promise<string> {
  return page.locator('[role=alertdialog]').last().innerText();
}

export async function tapInPopup(page: Page, text: string | RegExp): Promise<void> {
  await page.locator('[role=alertdialog] ion-button', { hasText: text }).last().click();
}

/** Only says that he wants to go; what waits for the server may keep him. */
export async function logOut(page: Page): Promise<void> {
  await page.locator('start-view .row').last().click();
  await tapInPopup(page, 'Ja');
}

/** An entry of the menu in the bar. */
export async function openMenu(page: Page, label: string | RegExp): Promise<void> {
  await page.click('app-header .icon-button:last-of-type');
  await page.locator('app-header .menu .row', { hasText: label }).click();
}

export async function giveFeedback(page: Page, message: string, { withLog = true } = {}): Promise<void> {
  await openMenu(page, /Fehler melden|Report an error/);
  await page.fill('feedback-form textarea', message);
  if (!withLog) await page.click('feedback-form input[type=checkbox]');
  await page.dblclick('feedback-form ion-button[type=submit]'); // a cold thumb taps twice
}
