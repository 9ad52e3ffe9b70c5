/*
 * Changes the simulated phone behind window.phone and checks how the app reacts. The first test
 * reads the app's printed lines through noticed, which keeps those that start with "HW: " and
 * drops that prefix; the second watches the NFC hint and the settings it opens. Each test starts
 * its own app, which is closed after it.
 */
import { afterEach, expect, it } from 'vitest';
import type {} from 'phone/Phone';
import { grantEverything } from 'tests/app/guard';
import { type RunningApp, startApp } from 'tests/app/startApp';

let app: RunningApp;
afterEach(() => app.close());

/** What the app noticed of its phone, "battery.level: 80 => 41", in the order in which it noticed. */
const noticed = () => app.printed.flatMap((line) => /^HW: (.+)/.exec(line)?.[1] ?? []);

it('the app notices at once what happens to its phone, also in the background', async () => {
  app = await startApp();
  const { page, faults } = app;
  await grantEverything(page);
  // A fast app has looked before they were granted, and looks again when the user is back from the settings.
  await page.evaluate(() => window.phone.app.resume());
  // Joined by line breaks so that, with the m flag, the pattern below has to match a whole line.
  // The former value may be any word, such as undefined or false.
  const everything = () => noticed().join('\n');
  await expect.poll(everything).toMatch(/^location\.ready: \w+ => true$/m);
  await expect.poll(everything).toContain('calls.state: undefined => idle');

  // As after a login.
  await page.evaluate(`cordova.plugins.backgroundMode.enable()`);
  // The order matters, since each row starts from the state that the earlier ones left: the
  // network can only come back after it was cut. The empty list of the lost permission matches
  // anything; its changes are expected in the last row.
  const happenings: [what: string, happen: () => void, changes: string[]][] = [
    ['no network', () => window.phone.network.set('none'), ['connection.online: true => false']],
    ['another network', () => window.phone.network.set('4g'), ['connection.online: false => true']],
    ['a charger', () => window.phone.battery.set({ isPlugged: true }), ['battery.plugged: false => true']],
    ['no location', () => (window.phone.gps.enabled = false), ['location.enabled: true => false']],
    ['the keyboard', () => window.phone.keyboard.show(), ['keyboard.shown: false => true']],
    ['a call', () => window.phone.call.ring('+49 561 1'), ['calls.state: idle => ringing']],
    ['the end of the call', () => window.phone.call.end(), ['calls.state: ringing => idle']],
    ['a dark screen', () => window.phone.screen.off(), ['screen.on: true => false', 'view.active: true => false']],
    ['a call meanwhile', () => window.phone.call.ring('+49 561 1'), ['calls.state: idle => ringing']],
    ['its answer', () => window.phone.call.answer(), ['calls.state: ringing => offhook']],
    ['a lost permission', () => window.phone.permissions.set({ location: 'deniedAlways' }), []],
    // Permissions are looked at again when the user is back from the settings.
    [
      'the user',
      () => {
        window.phone.call.end();
        window.phone.screen.on();
      },
      ['location.authorized: true => false', 'location.denied: false => true'],
    ],
  ];
  for (const [what, happen, changes] of happenings) {
    // Only lines printed after this point count for the row. Others may come between them and the
    // order is free, as arrayContaining asks just for the expected ones.
    const before = noticed().length;
    await page.evaluate(happen);
    await expect.poll(() => noticed().slice(before), { message: what }).toEqual(expect.arrayContaining(changes));
  }
  expect(faults).toEqual([]);
});

it('a guard sees why no tag is read, and how to change it', async () => {
  app = await startApp();
  const { page } = app;
  await page.waitForSelector('nfc-info ion-icon');
  await page.evaluate(() => (window.phone.nfc.enabled = false));
  await page.click('nfc-info ion-button');
  expect(await page.evaluate(() => window.phone.openedSettings)).toEqual(['NFC']);

  // The resume plays the guard's return from the settings that were opened above. The card then
  // has to bring him to the start view.
  await page.evaluate(() => {
    window.phone.nfc.enabled = true;
    window.phone.app.resume();
  });
  await page.waitForSelector('nfc-info ion-icon');
  await page.evaluate(() => window.phone.nfc.scan('04A2B3C4'));
  await page.waitForSelector('start-view');
});
