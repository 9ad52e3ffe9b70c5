/*
 * Checks how sessions begin, end and survive, from the login screen to a browser that is killed
 * and restarted. The first group gets a fresh app and server for each test and provokes failures
 * through `server.fail` or the phone's network switch. What the user is told is read from popups
 * and toasts, and what was sent is read from `server.requests`. The tests with a killable phone
 * wait a second before the kill, because the session must be stored by then.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import type { Failure } from 'server/http/Failures';
import { hookHandlers } from 'tests/app/developerTools';
import {
  giveFeedback,
  goBack,
  grantEverything,
  holdTag,
  logIn,
  logOut,
  popupText,
  tap,
  tapInPopup,
  typeCredentials,
} from 'tests/app/guard';
import { useKillablePhone } from 'tests/app/killablePhone';
import { RunningApp, startApp } from 'tests/app/startApp';

describe('the login', () => {
  let app: RunningApp;

  beforeEach(async () => {
    app = await startApp();
    await grantEverything(app.page);
  });

  afterEach(() => app.close());

  it('works with the identity card alone', async () => {
    // The card is held to the phone once the icon is there, not while the login screen is still
    // being built.
    await app.page.waitForSelector('nfc-info ion-icon');
    await holdTag(app.page, '04A2B3C4');
    await app.page.waitForSelector('start-view');
    expect(await app.page.innerText('start-view')).toContain('Jonas Brandt');
    expect(app.faults).toEqual([]);
  });

  it.each<{ what: string; failure: Failure; told: RegExp }>([
    { what: 'maintenance', failure: { kind: 'maintenance' }, told: /Wartung/ },
    { what: 'a hotel’s web page', failure: { kind: 'html' }, told: /Verbindung/ },
    { what: 'a server that fails', failure: { kind: 'status', status: 500 }, told: /Fehler/ },
  ])('tells of $what in plain words, and goes on when the user tries again', async ({ failure, told }) => {
    // `fail` returns the function that ends the failure. It is limited to the login route, so
    // other requests are answered as usual.
    const mend = app.server.fail({ ...failure, route: 'auth/app' });
    await typeCredentials(app.page, 'guard');
    await app.page.waitForSelector('[role=alertdialog]');
    expect(await popupText(app.page)).toMatch(told);
    // The failure has to end before the button is tapped, because the tap sends the login again
    // and would meet the same answer.
    mend();
    await tapInPopup(app.page, 'weiter versuchen');
    await app.page.waitForSelector('start-view');
  });

  it('tells of a wrong password, and of a phone without a connection', async () => {
    const { page } = app;
    await typeCredentials(page, 'guard', 'wrong');
    await page.waitForSelector('[role=alertdialog]');
    expect(await popupText(page)).toMatch(/Passwort/);
    await tapInPopup(page, 'OK');

    await page.evaluate(() => window.phone.network.set('none'));
    await typeCredentials(page, 'guard');
    await page.waitForSelector('[role=alertdialog]');
    expect(await popupText(page)).toMatch(/Verbindung/);
    // The connection must be back before the second try, or the same popup would come again.
    await page.evaluate(() => window.phone.network.set('wifi'));
    await tapInPopup(page, 'weiter versuchen');
    await page.waitForSelector('start-view');
  });

  it('lets a trainee in only with a password of his own, and ends the session with the old one', async () => {
    const { page, server } = app;
    const setPassword = (password: string) => page.fill('input[name=password]', password);
    await typeCredentials(page, 'trainee');
    await page.waitForSelector('password-view li:nth-child(2)');
    // One digit is too few: `Neues-Wort-7` leaves exactly one rule unmet, the one whose text
    // contains a 2, and the button stays disabled. `Neues-Wort-27` has two digits and can be
    // submitted.
    await setPassword('Neues-Wort-7');
    await page.fill('input[name=confirmation]', 'Neues-Wort-7');
    expect(await page.locator('password-view li:not(.met)').allInnerTexts()).toEqual([expect.stringContaining('2')]);
    expect(await page.getAttribute('password-view ion-button', 'aria-disabled')).toBe('true');

    await setPassword('Neues-Wort-27');
    await page.fill('input[name=confirmation]', 'Neues-Wort-27');
    // With `times: 1` the first attempt to save gets the web page, and the second click reaches
    // the real route.
    server.fail({ kind: 'html', method: 'PUT', route: 'user', times: 1 }); // a hotel's web page has saved nothing
    await page.click('password-view ion-button[type=submit]');
    // Joins the messages of the toasts recorded so far, so the poll also finds one that others
    // have followed.
    const told = () => page.evaluate(() => window.phone.toasts.map(({ message }) => message).join());
    await expect.poll(told).toContain('Keine Verbindung');

    await page.click('password-view ion-button[type=submit]');
    // Saving the password ends the session. The login screen returns with the name filled in, and
    // the logout was requested as the trainee, so the next login has to use the new password.
    await page.waitForSelector('login-view');
    expect(await page.inputValue('input[name=username]')).toBe('trainee');
    const logout = { route: 'auth/logout', user: 'trainee' };
    expect(server.requests).toContainEqual(expect.objectContaining(logout));

    await typeCredentials(page, 'trainee', 'Neues-Wort-27');
    await page.waitForSelector('start-view');
  });

  it('leads back to the login screen, in plain words, when the server has ended the session', async () => {
    const { page, server } = app;
    await typeCredentials(page, 'trainee');
    await page.waitForSelector('password-view li');
    // The tokens expire after the password screen has loaded, so it is the saving of the password
    // that meets the ended session.
    server.expireTokens();
    await page.fill('input[name=password]', 'Neues-Wort-2027');
    await page.fill('input[name=confirmation]', 'Neues-Wort-2027');
    await page.click('password-view ion-button[type=submit]');
    await page.waitForSelector('[role=alertdialog]');
    expect(await popupText(page)).toMatch(/abgemeldet/);
    await tapInPopup(page, 'OK');
    await logIn(page);
  });

  it('lets a guard go without a connection, and sends his work under his name when he is back', async () => {
    const { page, server } = app;
    // Gives the user behind each feedback request, in the order of arrival; an empty list means
    // that nothing was sent.
    const feedback = () => server.requests.filter(({ route }) => route === 'feedbacks').map(({ user }) => user);
    await logIn(page, 'guard');
    await page.evaluate(() => window.phone.network.set('none'));
    await giveFeedback(page, 'Das Tor klemmt', { withLog: false });

    await logOut(page);
    await page.waitForSelector('sync-prompt');
    // The guard still has unsent feedback, so logging out asks first. This answer lets him go and
    // leaves the feedback on the phone.
    await tapInPopup(page, /nächster/);
    await page.waitForSelector('login-view');
    await page.evaluate(() => window.phone.network.set('wifi'));
    await logIn(page, 'supervisor');
    // A poll for an empty list would succeed at once. The fixed wait gives the guard's feedback
    // time to go out wrongly during the supervisor's session, now that there is a connection.
    await page.waitForTimeout(1500);
    expect(feedback()).toEqual([]);

    await logOut(page);
    await page.waitForSelector('login-view');
    await logIn(page, 'guard');
    await expect.poll(feedback).toEqual(['guard']);
  });

  it('speaks the language picked on the login screen, also after the login', async () => {
    await app.page.click('.links button:first-child');
    await app.page.click('select-dialog >> text=Polski');
    // The login follows once the screen itself has changed to Polish.
    await app.page.waitForSelector('text=Zaloguj');
    await logIn(app.page);
    expect(await app.page.innerText('start-view')).toContain('Wyloguj');
  });
});

it('the second session leaves no more handlers of hooks behind than the first', async () => {
  const app = await startApp({ tools: true });
  const { page } = app;
  // One whole session: log in, walk through several screens, log out. It ends on the visible login
  // screen, so it can be run again straight away.
  const work = async () => {
    await logIn(page);
    for (const way of [['Objekte', 'Zentrallager', 'Rundgänge'], ['Schichten'], ['Zeitplan'], ['Schlüssel']]) {
      for (const name of way) await tap(page, name);
      // The ways differ in depth, from one tap to three, so it goes back until the start screen is
      // visible instead of a fixed number of times.
      while (!(await page.locator('start-view').isVisible())) await goBack(page);
    }
    await logOut(page);
    await page.waitForSelector('login-view:not(.ion-page-invisible)');
  };
  try {
    await grantEverything(page);
    await work();
    // Counted after a complete first session, so handlers that are registered once and stay are
    // part of the baseline. The second session must then end with the same result; the poll leaves
    // time for clean-up after the logout.
    const handlers = await hookHandlers(page);
    await work();
    await expect.poll(() => hookHandlers(page)).toEqual(handlers);
  } finally {
    await app.close();
  }
});

describe('a phone that died', () => {
  const phone = useKillablePhone();

  it.each([
    { user: 'guard', screen: 'start-view >> text=Jonas Brandt' },
    // The second line is a rule that the server tells only who is logged in.
    { user: 'trainee', screen: 'password-view li:nth-child(2)' },
  ])('is back on the same screen after the restart, with the $user logged in', async ({ user, screen }) => {
    const { browser, server, address } = phone;
    const page = await browser.open(address);
    await grantEverything(page);
    await typeCredentials(page, user);
    await page.waitForSelector(screen);
    await page.waitForTimeout(1000); // the session is on the phone
    await browser.kill();

    // Empties the server's record in place. Otherwise the login before the kill would still be in
    // it, and the check for `auth/app` below would fail although the restart sent none.
    server.requests.length = 0;
    const restarted = await browser.open(address);
    await restarted.waitForSelector(screen);
    expect(server.requests.filter(({ route }) => route === 'auth/app')).toEqual([]);
  });

  it('tells a colleague who holds her card to it meanwhile whose session it brings back', async () => {
    const { browser, server, address } = phone;
    const page = await browser.open(address);
    await grantEverything(page);
    await logIn(page, 'supervisor');
    for (const name of ['Verwaltung', 'Ausweis registrieren']) await tap(page, name);
    await page.waitForTimeout(1000); // the session is on the phone
    await browser.kill();

    // Slows the route `users` by five seconds, which keeps the restart busy long enough for the
    // colleague to hold her card to the phone.
    server.fail({ kind: 'delay', ms: 5000, route: 'users' });
    const restarted = await browser.open(address);
    await restarted.waitForSelector('login-view >> text=/letzte Sitzung/');
    await holdTag(restarted, '04A2B3C5');
    const told = () => restarted.evaluate(() => window.phone.toasts.map(({ message }) => message).join());
    await expect.poll(told, { timeout: 60_000 }).toContain('letzte Sitzung');
    // The interrupted session wins: its last screen comes back, and the popup names Katrin Vogel,
    // the supervisor who was logged in before the kill.
    await restarted.waitForSelector('admin-users-view');
    await restarted.waitForSelector('[role=alertdialog]');
    expect(await popupText(restarted)).toContain('Katrin Vogel');
  });
});
