import { goBack, grantEverything, logIn, screenRests, tap } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';
import { longestFreeze, scrollDown, search, slowDown } from 'tests/bench/longestFreeze';
import { measure } from 'tests/bench/measure';

const USERS = 1000;

measure('administration', async () => {
  const { page, server, close } = await startApp();
  const { users } = server.company;
  const [guard] = users;
  while (users.length < USERS) {
    const id = 1000 + users.length;
    const lastName = `${['Özdemir', 'Tornow', 'Müller', 'Ćwik'][id % 4]} ${id}`;
    users.push({ ...guard, id, lastName, username: `user${id}`, authCardTagId: id % 2 ? `04C0${id}` : '' });
  }
  try {
    await grantEverything(page);
    await logIn(page, 'supervisor');
    await tap(page, 'Verwaltung');
    await slowDown(page);
    const opened = await longestFreeze(page, () => tap(page, 'Ausweis registrieren'));
    const scrolled = await longestFreeze(page, () => scrollDown(page));
    const searched = await longestFreeze(page, () => search(page));
    const left = await longestFreeze(page, async () => {
      await page.locator('admin-users-view tap-row button').first().click();
      await page.waitForSelector('admin-user-view:not(.ion-page-invisible)');
      await screenRests(page);
      await goBack(page);
    });
    return [
      { what: 'Longest freeze when the list of a thousand users opens', value: opened, unit: 'ms', aim: 100 },
      { what: 'Longest freeze while a thousand users are scrolled', value: scrolled, unit: 'ms', aim: 100 },
      { what: 'Longest freeze while a thousand users are searched', value: searched, unit: 'ms', aim: 100 },
      { what: 'Longest freeze on the way to a user and back', value: left, unit: 'ms', aim: 100 },
    ];
  } finally {
    await close();
  }
});
