/*
 * Kills the phone at awkward moments and checks what the next start makes of its SQL databases,
 * its local storage and the copies in IndexedDB. A test usually waits for a sign that something
 * has been written, kills the browser, opens it again on the same storage and looks at the page or
 * asks the database through `query`. `refuseLock`, `fillLocalStorage`, `copiedTimes` and
 * `keepCopiesBusy` are handed over to run inside the page, so they can use nothing from this
 * module's scope. `startAndListen` runs in the test and lets only its callback work in the page.
 */
import { stringify } from 'flatted';
import { expect, it } from 'vitest';
import type { Page } from 'playwright-core';
import { interceptStatements, query } from 'tests/app/database';
import { giveFeedback, goBack, grantEverything, logIn, logOut, popupText, tap, tapInPopup } from 'tests/app/guard';
import { useKillablePhone } from 'tests/app/killablePhone';

const phone = useKillablePhone();

it('every record that the app was told is stored is there after the phone died in the middle of writing', async () => {
  const promised = new Set<string>();
  // The app writes two records when it starts, and then a burst. Each time the phone dies a little later.
  for (const records of [1, 2, 10]) {
    // Opened empty, because the listening has to be in place before the app's first statement.
    const page = await phone.browser.open('about:blank');
    // `wanted` is a total over all rounds. Each round adds at least 1, 2 and 10 new hashes, which
    // makes the 13 demanded below.
    await new Promise<void>((enough) => void startAndListen(page, promised, promised.size + records, enough));
    await phone.browser.kill();
  }

  const page = await phone.browser.open(phone.address);
  const found = (await query(page, 'app.db', 'SELECT hash FROM log_v2')).map(({ hash }) => hash);
  expect(promised.size).toBeGreaterThanOrEqual(13);
  // Checked in one direction only: the table may hold more, since the phone can die between
  // writing a row and confirming it.
  expect([...promised].filter((hash) => !found.includes(hash))).toEqual([]);
});

it('feedback written without a connection is listed after the phone died, and then sent with its log', async () => {
  const messages = ['The gate is stuck', 'There is no light in the cellar'];
  const page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await logIn(page);
  await page.evaluate(() => window.phone.network.set('none'));
  for (const message of messages) {
    await giveFeedback(page, message);
    // The next form may only be opened once this one is gone, or the wait could be met by the
    // wrong one.
    await page.waitForSelector('feedback-form', { state: 'detached' });
  }
  await phone.browser.kill();

  const restarted = await phone.browser.open(phone.address);
  const waiting = restarted.locator('app-header .entry', { hasText: 'Sync' });
  await expect.poll(() => waiting.innerText()).toContain('2');
  await waiting.click();
  // The message is the second line of a row, hence index 1.
  const details = async () => (await restarted.locator('sync li').allInnerTexts()).map((row) => row.split('\n')[1]);
  await expect.poll(details).toEqual(messages);
  // This is the server's own array, so `arrived` sees what is added to it later.
  const { feedbacks } = phone.server.company;
  expect(feedbacks).toEqual([]);

  await restarted.evaluate(() => window.phone.network.set('wifi'));
  // The message arrives with other lines in front of it; what the guard typed is the last one.
  const arrived = () => feedbacks.map(({ message, log }) => [message.split('\r\n').at(-1), log?.name]);
  await expect.poll(arrived).toEqual(messages.map((message) => [message, 'logcat.zip']));
  // The entry shows a number as long as something waits, so no digit means that nothing is left.
  await expect.poll(() => waiting.innerText()).not.toMatch(/\d/);
});

it('a user is told what will not be sent, also when the phone dies before he has read it', async () => {
  const page = await phone.browser.open(phone.address);
  await grantEverything(page);
  // Left by an earlier login, and damaged since.
  const details = 'The cellar door is stuck';
  // Table and row are made before the login, so that they are already there when the app turns to
  // this user's requests.
  await query(page, '101.db', 'CREATE TABLE requests( hash PRIMARY KEY, date, req_id, unique_marker, store );');
  await query(page, '101.db', "INSERT INTO requests VALUES ('aaaaa', '2026', '1', NULL, ?);", [
    stringify({ options: { description: { details } } }),
  ]);
  await logIn(page);
  await expect.poll(() => popupText(page)).toContain(details);
  // The row is gone before the kill. The popup after the restart can therefore not be made from it
  // again: the message itself must have been stored.
  await expect.poll(() => query(page, '101.db', 'SELECT hash FROM requests')).toEqual([]);
  await phone.browser.kill();

  const restarted = await phone.browser.open(phone.address);
  await expect.poll(() => popupText(restarted)).toContain(details);
});

it('a guard finds his settings as he has chosen them, also when the phone dies right after', async () => {
  const page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await logIn(page);
  await tap(page, 'Einstellungen');
  await page.selectOption('settings-view [name=theme]', 'light');
  await tap(page, 'Kamera');
  await page.check('camera-settings-view [name=album]');
  await tap(page, 'Übernehmen');
  // No pause before this: the settings have to be on the phone by the time the tap returns.
  await phone.browser.kill();

  const restarted = await phone.browser.open(phone.address);
  await restarted.waitForSelector('camera-settings-view');
  expect(await restarted.isChecked('camera-settings-view [name=album]')).toBe(true);
  await goBack(restarted);
  expect(await restarted.inputValue('settings-view [name=theme]')).toBe('light');

  await restarted.evaluate(() => {
    // `[{` is no valid JSON, so none of these records can be read any more, and the theme must
    // come from somewhere other than local storage. The three added names are damaged even if
    // nothing was stored under them yet.
    const records = Object.keys(localStorage).filter((key) => key.startsWith('qlm_') && key !== 'qlm_debug');
    for (const key of [...records, 'qlm_language', 'qlm_scans', 'qlm_timeclock']) localStorage.setItem(key, '[{');
  });
  await restarted.reload();
  await tapInPopup(restarted, 'Weiter'); // so soon after the last start he is asked
  await restarted.waitForSelector('settings-view');
  expect(await restarted.inputValue('settings-view [name=theme]')).toBe('light');
});

// Each burden runs in the restarted page ahead of the app: one holds up the IndexedDB copies, the
// other leaves no room in local storage.
it.each([
  ['slow', keepCopiesBusy],
  ['full', fillLocalStorage],
])('a phone that dies right after an SOS opens nobody’s session, also when it is %s', async (_state, burden) => {
  const page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await logIn(page, 'nowak');
  // Keeps the lock out of local storage, so that the copy in IndexedDB has to carry it over the
  // kill.
  await page.evaluate(refuseLock);
  await page.evaluate(() => window.phone.keys.holdSos());
  await expect.poll(() => phone.server.company.alarms.length, { timeout: 60_000 }).toBe(1);
  // The kill may come only after the lock is on the disk; before that there would be nothing for
  // the restart to find.
  await expect.poll(() => page.evaluate(copiedTimes)).toContain('lock');
  await phone.browser.kill();

  // Opened empty, since an init script only acts on pages loaded after it was added.
  const restarted = await phone.browser.open('about:blank');
  await restarted.addInitScript(burden);
  await restarted.goto(phone.address);
  await restarted.waitForSelector('login-view input[name=username]');
  await expect.poll(() => query(restarted, 'app.db', 'SELECT hash FROM session'), { timeout: 60_000 }).toEqual([]);
  // Asked a second time, because the form could have been shown first and then been replaced by
  // the session. By now the session's row is deleted.
  expect(await restarted.isVisible('login-view input[name=username]')).toBe(true);
});

it('a guard never finds the session of the one before, when the phone did not remove it and then died', async () => {
  const page = await phone.browser.open('about:blank');
  await interceptStatements(page, (run, sql, ...rest) => {
    // The statement is dropped without calling back, so the app hears neither success nor failure.
    // `window.name` is the switch, as the callback runs in the page and cannot see the test's
    // variables.
    if (window.name !== 'silent' || sql !== 'DELETE FROM session;') run(sql, ...rest);
  });
  await page.goto(phone.address);
  await grantEverything(page);
  await logIn(page);
  // Set only after the login, so that nothing but the coming logout is affected.
  await page.evaluate(() => (window.name = 'silent'));
  await logOut(page);
  await page.waitForSelector('login-view:not(.ion-page-invisible)');
  await logIn(page, 'petersen');
  await phone.browser.kill();

  const restarted = await phone.browser.open(phone.address);
  // The first guard's row was not removed by his logout, yet the restart must end at the login
  // page.
  await restarted.waitForSelector('login-view input[name=username]');
  await logIn(restarted, 'petersen');
});

/** The local storage has no room for it. */
function refuseLock(): void {
  const { setItem } = Storage.prototype;
  Storage.prototype.setItem = function (this: Storage, key, text) {
    // Everything without a lock is still stored through the original method.
    if (text.includes('"lock"')) throw new Error('Setting the value exceeded the quota.');
    setItem.call(this, key, text);
  };
}

/** To the last byte, once. */
function fillLocalStorage(): void {
  // The init script runs at each load of the page. The mark in `sessionStorage` outlasts a reload,
  // so space that the app has freed is not filled again.
  if (sessionStorage.getItem('filled')) return;
  sessionStorage.setItem('filled', 'yes');
  // Each refusal halves the size: 4,000,000 characters until they no longer fit, then 2,000,000,
  // and so on down to 1, after which `Math.floor(0.5)` is 0 and ends the loop. `name` rises after
  // a refusal too, so no entry is overwritten.
  for (let size = 4_000_000, name = 0; size >= 1; name++) {
    try {
      localStorage.setItem(`fill${name}`, 'x'.repeat(size));
    } catch {
      size = Math.floor(size / 2);
    }
  }
}

/** What is on the disk of the times that decide about the session. */
function copiedTimes(): Promise<string> {
  return new Promise((resolve) => {
    const opening = indexedDB.open('qlm_records');
    opening.onsuccess = () => {
      const asked = opening.result.transaction('copies').objectStore('copies').get('qlm_session_loader');
      asked.onsuccess = () => resolve((asked.result as { text?: string }).text ?? '');
    };
  });
}

/** As on a phone that mends its databases after a sudden end. */
function keepCopiesBusy(): void {
  const opening = indexedDB.open('qlm_records');
  opening.onsuccess = () => {
    const copies = opening.result.transaction('copies', 'readwrite').objectStore('copies');
    const goOn = () => {
      // Each answer sets off the next request, which keeps the one `readwrite` transaction open.
      // Others that want this store wait behind it until five seconds after the page began to
      // load.
      if (performance.now() < 5000) copies.count().onsuccess = goOn;
    };
    goOn();
  };
}

/** Collects the hashes of the records whose writing the phone confirms to the app. */
async function startAndListen(page: Page, promised: Set<string>, wanted: number, enough: () => void): Promise<void> {
  // Exposed before the page is loaded, so that the app's first insert can already be reported.
  await page.exposeFunction('confirmed', (hash: string) => {
    promised.add(hash);
    if (promised.size >= wanted) enough();
  });
  // Six values are two rows, with the hashes at index 0 and 3. Other statements yield no hashes
  // and run as they are.
  await interceptStatements(page, (run, sql, values, ok, err) => {
    const { confirmed } = window as unknown as { confirmed(hash: unknown): void };
    // A row has three values, the first of them its hash.
    const hashes = sql.startsWith('INSERT INTO log_v2') ? values.filter((_, index) => index % 3 === 0) : [];
    // Reports the hashes before the app gets its answer, so whatever the app believes to be stored
    // has been passed on first.
    const confirm: typeof ok = (answer) => {
      hashes.forEach(confirmed);
      ok(answer);
    };
    run(sql, values, confirm, err);
  });
  // The page dies while it loads, or soon after.
  await page.goto(phone.address).catch(() => undefined);
}
