/*
 * Opens a blank page eight times, killing the browser after each, and logs how many milliseconds
 * each opening took.
 */
import { KillableBrowser } from 'phone/testing/KillableBrowser';
import { appendFileSync } from 'node:fs';
it('x', async () => {
  const browser = new KillableBrowser();
  for (let i = 0; i < 8; i++) {
    const t = Date.now();
    await browser.open('about:blank');
    appendFileSync('/tmp/phone/log.txt', `${Date.now() - t}\n`);
    await browser.kill();
  }
  await browser.throwAway();
}, 100000);
