/*
 * Takes one guard through a trial alarm, a timed warning, a real alarm and a session that the
 * server ends, all in a single running app. Each stage starts from the screen and the alarm list
 * that the one before has left, so the steps can't change places. Taps and the simulated phone
 * drive the page, while events raised directly on the server play the other side. `clock.pass`
 * stands in for the long waits.
 */
import { expect, it } from 'vitest';
import { look } from 'tests/app/everyScreen';
import { grantEverything, popupText, tap, tapInPopup } from 'tests/app/guard';
import { accessibilityFaults, layoutFaults } from 'tests/app/look';
import { startApp } from 'tests/app/startApp';

const LONE_GUARD = 103;
/**
 * For steps that may have to wait out a countdown; all of them together must still fit into the
 * 300 s of the test.
 */
const PATIENCE = { timeout: 60_000 };

it('a guard who works alone tries out her alarm, is warned, and gets help', async () => {
  const app = await startApp({ clock: true, tools: true });
  const { page, server, clock } = app;
  /** While a countdown runs there is no time for more. */
  const glance = async (name: string) => {
    if (process.env.SCREENSHOTS) await page.screenshot({ path: `${process.env.SCREENSHOTS}/alarm-${name}.png` });
    expect([...(await layoutFaults(page)), ...(await accessibilityFaults(page))], name).toEqual([]);
  };
  const hold = () => page.evaluate(() => window.phone.keys.holdSos());
  const alarms = () => server.company.alarms.map(({ kind }) => kind);
  try {
    server.company.settingsOf(LONE_GUARD).alarmprofile!.functionTest = true;
    await grantEverything(page);
    await page.fill('input[name=username]', 'nowak');
    await page.fill('input[name=password]', 'nowak');
    await page.click('login-view ion-button[type=submit]');

    await page.waitForSelector('alarm-check-view:not(.ion-page-invisible)');
    await page.waitForFunction(() => window.phone.calls.length === 0);
    // Two themes in three views make six passes, so this comes before the key is held and not
    // after.
    await look(page, 'alarm check');
    await hold();
    // The locator matches nothing while the button is disabled, so the click itself waits until it
    // can be used.
    await page.locator('alarm-check-view details ion-button:not([disabled])').click(PATIENCE);
    await expect.poll(alarms, PATIENCE).toEqual(['test']);
    await glance('check-sent');
    server.raiseEvent('alarm:confirmed');
    await page.waitForSelector('start-view:not(.ion-page-invisible)');
    await tapInPopup(page, 'Pausieren'); // the tour on which she was interrupted

    await page.locator('app-header .alarm').click();
    await page.waitForSelector('alarm-dialog');
    await look(page, 'alarm dialog');
    await page.locator('alarm-dialog modal-header button').last().click();

    await clock.pass('29 min');
    await clock.pass('30 s');
    expect(await popupText(page)).toContain('Alarm');
    await glance('warning');
    await tapInPopup(page, /zurücksetzen/i);
    await page.waitForSelector('time-alarm-warning', { state: 'detached' });

    await hold();
    await expect.poll(() => page.evaluate(() => window.phone.calls.length), PATIENCE).toBe(1);
    // The list grows over the whole test: the trial stays in front, and the second hold adds
    // exactly one entry.
    await expect.poll(alarms, PATIENCE).toEqual(['test', 'manual']);
    await page.evaluate(() => window.phone.call.end());
    await page.waitForSelector('[role=alertdialog]');
    await glance('alarm');
    server.raiseEvent('alarm:confirmed');
    await clock.pass('2 s');
    await tapInPopup(page, /zurücksetzen/i);
    await page.waitForSelector('[role=alertdialog]', { state: 'detached' });
    await tap(page, /Objekte/);

    // The server ends her session while the phone is in her pocket.
    const warnings = () =>
      page.evaluate(() => window.phone.sounds.filter(({ src }) => /connection_lost/.test(src)).length);
    await page.evaluate(() => window.phone.screen.off());
    server.expireTokens();
    await clock.pass('2 min');
    // Counted when the sound may already have played. Only a sound that repeats raises the number
    // in the next 5 s: after 4, a fifth is needed, and one that played just once would fail.
    const before = await warnings();
    await clock.pass('5 s');
    expect(await warnings()).toBeGreaterThan(before);
    await page.waitForSelector('login-view:not(.ion-page-invisible)');
    await glance('session-ended');
    await tapInPopup(page, 'OK');
    await page.waitForSelector('[role=alertdialog]', { state: 'detached' });
    expect(app.faults).toEqual([]);
  } finally {
    // Runs after a failed step too, so that no browser or server is left over.
    await app.close();
  }
}, 300_000);
