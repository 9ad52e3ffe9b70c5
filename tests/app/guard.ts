import type { Page } from 'playwright-core';
import { expect } from 'vitest';

// What a guard does on the phone, for whatever test needs it done.

/** The app refuses two changes of screen within 300 ms. */
const NEXT_CHANGE_MS = 320;
/** It takes one tag a second. */
const NEXT_TAG_MS = 1100;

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

/** A quick stroke with one finger. */
export async function swipe(page: Page, [x, y]: [number, number], [toX, toY]: [number, number]): Promise<void> {
  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', [{ x, y }]);
  await touch('touchMove', [{ x: toX, y: toY }]);
  await touch('touchEnd', []);
  await finger.detach();
}

/** An iPhone reads a tag only after a swipe to the left, and shows a sheet meanwhile. */
export async function holdTag(page: Page, id: string): Promise<void> {
  await page.waitForTimeout(NEXT_TAG_MS);
  const isRead = async () => {
    if (page.url().includes('phone=ios')) await swipe(page, [300, 400], [80, 400]);
    return page.evaluate((tag) => window.phone.nfc.scan(tag), id);
  };
  await expect.poll(isRead, { timeout: 60_000 }).toBe(true);
  const sheet = page.locator('phone-system .toast', { hasText: 'Ready to scan' });
  if (await sheet.count()) await sheet.locator('button').click();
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

/** Takes a photo in the camera that the app has opened. Android needs the memory, and ends the app meanwhile. */
export async function photographOverKill(page: Page): Promise<void> {
  await expect.poll(() => page.evaluate(() => window.phone.camera.isOpen), { timeout: 60_000 }).toBe(true);
  await page.evaluate(() => window.phone.app.kill());
  await page.getByText('Take this picture').click();
}

export function setNetwork(page: Page, type: 'none' | 'wifi'): Promise<void> {
  return page.evaluate((to) => window.phone.network.set(to), type);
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
  await page.dblclick('feedback-form ion-button'); // a cold thumb taps twice
}
