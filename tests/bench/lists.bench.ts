import { goBack, grantEverything, logIn, tap } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';
import { longestFreeze, scrollDown, search, slowDown } from 'tests/bench/longestFreeze';
import { measure } from 'tests/bench/measure';

measure('lists', async () => {
  const { page, close } = await startApp({ styleGuide: true });
  try {
    await grantEverything(page);
    await logIn(page);
    await tap(page, 'Styleguide');
    await tap(page, 'Karten');
    await slowDown(page);

    const scrolled = await longestFreeze(page, () => scrollDown(page));
    const searched = await longestFreeze(page, () => search(page));
    await goBack(page);
    await tap(page, 'Formulare');
    const opened = await longestFreeze(page, () => page.locator('single-choice[name=thousand] button').click());
    const chosen = await longestFreeze(page, () => search(page));
    return [
      { what: 'Longest freeze while a thousand cards are scrolled', value: scrolled, unit: 'ms', aim: 100 },
      { what: 'Longest freeze while a thousand cards are searched', value: searched, unit: 'ms', aim: 100 },
      { what: 'Longest freeze when a choice of a thousand opens', value: opened, unit: 'ms', aim: 100 },
      { what: 'Longest freeze while a thousand choices are searched', value: chosen, unit: 'ms', aim: 100 },
    ];
  } finally {
    await close();
  }
});
