import { grantEverything, logIn, tap } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';
import { longestFreeze, scrollDown, search, slowDown } from 'tests/bench/longestFreeze';
import { measure } from 'tests/bench/measure';

const KEYS = 1000;
/** By then the phone has done what follows a login. */
const AFTER_LOGIN_MS = 8000;

measure('keys', async () => {
  const { page, server, close } = await startApp();
  try {
    const [ring] = server.company.keys;
    for (let number = 1; number <= KEYS; number++) {
      server.company.keys.push({
        id: 10_000 + number,
        zoneId: ring.zoneId,
        type: 'key',
        name: `Tor ${number}`,
        keyNumber: `T-${number}`,
        description: '',
        deliverable_to_everyone: false,
      });
    }
    await grantEverything(page);
    await logIn(page);
    await page.waitForTimeout(AFTER_LOGIN_MS);
    await slowDown(page);
    const opened = await longestFreeze(page, () => tap(page, 'Schlüssel'));
    await tap(page, 'Hasselbach');
    const folded = await longestFreeze(page, async () => {
      for (const _time of ['open', 'close', 'open']) await tap(page, 'Zentrallager');
    });
    const scrolled = await longestFreeze(page, () => scrollDown(page));
    const taken = await longestFreeze(page, async () => {
      await page.locator('ion-tree-list tap-row', { hasText: 'T-' }).last().getByRole('button').click();
      await page.locator('assign-key-modal ion-footer ion-button').click();
      await page.waitForSelector('assign-key-modal', { state: 'detached' });
    });
    const searched = await longestFreeze(page, () => search(page));
    return [
      { what: 'Longest freeze when a thousand keys open', value: opened, unit: 'ms', aim: 100 },
      { what: 'Longest freeze when a site with them is folded', value: folded, unit: 'ms', aim: 100 },
      { what: 'Longest freeze while they are scrolled', value: scrolled, unit: 'ms', aim: 100 },
      { what: 'Longest freeze when one of them is taken', value: taken, unit: 'ms', aim: 100 },
      { what: 'Longest freeze while they are searched', value: searched, unit: 'ms', aim: 100 },
    ];
  } finally {
    await close();
  }
});
