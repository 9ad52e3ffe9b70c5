/*
 * Opens the developer dialog once for dark and once for light and saves screenshots of the menu,
 * the dialog and its scrolled content under /tmp. The pictures are not compared; a step fails when
 * its element does not appear in time. Each round gets its own app, closed before the next one
 * starts.
 */
import { startApp } from './app/startApp';
import { it, expect } from 'vitest';

it('shows the developer dialog', async () => {
  for (const theme of ['dark', 'light']) {
    const { page, server, close, faults, address } = await startApp({ context: { colorScheme: theme as 'dark' } });
    try {
      // Has to be in place before the login; 101 is the user id under which guard's work times
      // arrive in the work time test.
      server.company.deviceSettings[101] = { gps: { active: false }, admin: true, force_feedback: false, modules: ['forms'] } as never;
      await page.fill('[name=username]', 'guard');
      await page.fill('[name=password]', 'guard');
      await page.click('ion-button[type=submit]');
      await page.waitForSelector('.logged-in', { timeout: 15000 });
      await page.waitForTimeout(1500);
      if (theme === 'light') await page.evaluate(() => {
        const link = [...document.querySelectorAll('link')].find((l) => l.href.includes('dark.css'));
        console.log('LINK', link?.href);
        if (link) link.href = link.href.replace('dark.css', 'light.css');
      });
      console.log(await page.evaluate(() => [...document.styleSheets].map((s) => s.href)));
      await page.evaluate(() => {
        const r = JSON.parse(localStorage.getItem('qlm_debug') ?? 'null');
        console.log(r);
      });
      await page.click('.icon-button[aria-expanded]');
      await page.waitForTimeout(400);
      await page.screenshot({ path: `/tmp/h-${theme}-menu.png` });
      await page.click('.menu .row:has-text("Debug")');
      await page.waitForTimeout(900);
      await page.evaluate(() => ((globalThis as any).$debug.sosButton = () => 1));
      await page.waitForTimeout(200);
      await page.screenshot({ path: `/tmp/h-${theme}-1.png` });
      // The scrolling element lies in the shadow root of ion-content. If 9999 is past the end, the
      // browser stops at the end.
      await page.evaluate(() => document.querySelector('debug-dialog ion-content')!.shadowRoot!.querySelector('main, .inner-scroll')!.scrollTo(0, 9999));
      await page.waitForTimeout(300);
      await page.screenshot({ path: `/tmp/h-${theme}-2.png` });
      if (theme === 'dark') {
        await page.fill('[name=name]', 'guard');
        await page.fill('[name=pass]', 'guard');
        await page.click('debug-dialog ion-button[type=submit]');
        // A navigation that is over before this wait begins lets it time out; that is only logged,
        // since the login field below decides.
        await page.waitForNavigation({ timeout: 15000 }).catch((e) => console.log(String(e)));
        await page.waitForSelector('[name=username]', { timeout: 15000 });
        await page.waitForTimeout(2500);
        console.log(await page.inputValue('[name=username]'), await page.inputValue('[name=password]'));
        console.log(await page.evaluate(() => localStorage.getItem('qlm_debug')));
        await page.screenshot({ path: `/tmp/h-after.png` });
      }
    } catch (e) {
      // Taken before finally closes the app; the error is thrown on so the test still fails.
      await page.screenshot({ path: `/tmp/h-error.png` });
      throw e;
    } finally {
      console.log(faults);
      await close();
    }
  }
}, 90000);
