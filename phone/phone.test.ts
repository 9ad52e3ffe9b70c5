/*
 * Runs the phone in a real browser against a trial server. The tests open a page whose query names
 * the system, and hand inPage a script as text, which uses the plugins as an app would and returns
 * plain values to compare. Inside the scripts, call turns a pair of success and error callbacks
 * into a promise. The empty type import adds no code at run time and serves the type checker
 * alone.
 */
import type {} from 'phone/Phone';
import { inPage, useTrialPhone } from 'phone/testing/trialPhone';

const trial = useTrialPhone();

it('does nothing in a desktop browser', async () => {
  const page = await trial.browser.open(trial.address);
  // The address has no ?phone= here, so none of these globals may exist. Filtering the names,
  // rather than testing for true, makes a failure show which one slipped in.
  const names = ['cordova', 'phone', 'device', 'sqlitePlugin', 'resolveLocalFileSystemURL'];
  expect(await page.evaluate((all) => all.filter((name) => name in window), names)).toEqual([]);
});

it('keeps databases, files and secrets that were confirmed when the browser is killed', async () => {
  const first = await trial.browser.open(`${trial.address}/?phone=android`);
  // Each step waits for its callback, so the kill below hits only data that the app was told is
  // kept. A FileWriter takes no second write while one is running, hence the wait for onwriteend;
  // its position moves on, so the two texts join to 'Tor 2 verschlossen'. The SecureStorage
  // callback reads s and therefore must not run before the constructor has returned.
  await inPage(
    first,
    `const db = sqlitePlugin.openDatabase({ name: 'app.db', location: 'default' });
    await call((ok, err) => db.executeSql('CREATE TABLE memo (hash VARCHAR(10) PRIMARY KEY, store TEXT)', [], ok, err));
    const folder = await call((ok, err) => resolveLocalFileSystemURL(cordova.file.dataDirectory, ok, err));
    const file = await call((ok, err) => folder.getFile('log 1.txt', { create: true }, ok, err));
    const writer = await call((ok, err) => file.createWriter(ok, err));
    for (const text of ['Tor 2 ', 'verschlossen']) {
      await new Promise((end) => { writer.onwriteend = end; writer.write(text); });
    }
    const secrets = await call((ok, err) => { const s = new cordova.plugins.SecureStorage(() => ok(s), err, 'q'); });
    await call((ok, err) => secrets.set(ok, err, 'token', 'abc'));
    await call((ok, err) => db.executeSql('INSERT INTO memo VALUES (?, ?)', ['a1', 'Müller'], ok, err));`,
  );
  await trial.browser.kill();

  // Nothing of the first page is alive any more, so whatever this one finds comes from storage.
  const second = await trial.browser.open(`${trial.address}/?phone=android`);
  const found = await inPage(
    second,
    `const db = sqlitePlugin.openDatabase({ name: 'app.db', location: 'default' });
    const { rows } = await call((ok, err) => db.executeSql('SELECT * FROM memo', [], ok, err));
    const entry = await call((ok, err) => resolveLocalFileSystemURL(cordova.file.dataDirectory + 'log 1.txt', ok, err));
    const secrets = await call((ok, err) => { const s = new cordova.plugins.SecureStorage(() => ok(s), err, 'q'); });
    return {
      row: rows.item(0),
      file: await fetch(entry.nativeURL.replace('file://', location.origin + '/_app_file_')).then((r) => r.text()),
      token: await call((ok, err) => secrets.get(ok, err, 'token')),
    };`,
  );
  expect(found).toEqual({ row: { hash: 'a1', store: 'Müller' }, file: 'Tor 2 verschlossen', token: 'abc' });
});

it('keeps its databases while an old page still holds them, and opens them once it is gone', async () => {
  const old = await trial.browser.open(`${trial.address}/?phone=ios`);
  // Both pages run this same line, so they compete for the same database.
  const open = `const db = sqlitePlugin.openDatabase({ name: 'kept.db', location: 'default' });`;
  await inPage(
    old,
    `${open}
    await call((ok, err) => db.executeSql('CREATE TABLE memo AS SELECT 1 AS id', [], ok, err));`,
  );
  // Taken from the old page's own context, because pages of separate contexts share no storage and
  // would never meet over the database.
  const page = await old.context().newPage();
  // The width decides in needsFrame whether a page counts as the phone itself, so the new page
  // gets the same size as the old one.
  await page.setViewportSize(old.viewportSize()!);
  const faults: string[] = [];
  page.on('console', (line) => line.type() === 'error' && faults.push(line.text()));
  await page.goto(`${trial.address}/?phone=ios`);
  // Left pending on purpose: awaiting it here would hold up the closing of the old page, which is
  // what the query waits for.
  const found = inPage(
    page,
    `${open}
    const { rows } = await call((ok, err) => db.executeSql('SELECT id FROM memo', [], ok, err));
    return rows.item(0);`,
  );
  // Gives the new page time to run into the databases still held, so that the test covers the
  // waiting and not just a late start.
  await page.waitForTimeout(300);
  await old.close();
  expect(await found).toEqual({ id: 1 });
  expect(faults).toEqual([]);
});

it('tells the app what went wrong with a statement, and goes on', async () => {
  const page = await trial.browser.open(`${trial.address}/?phone=ios`);
  // After 'a' and 'b' are in, a second 'a' breaks the primary key and 'c' fails for lack of space.
  // The DELETE then matches 'b' alone, since 'a' is not greater than 'a', and reports 1 row; a 'c'
  // that had slipped in would make it 2. Each failure must leave the database usable for the next
  // statement, until its folder is removed beneath it.
  const result = await inPage(
    page,
    `const db = sqlitePlugin.openDatabase({ name: 'user.db', location: 'default' });
    const run = (sql, values) => call((ok, err) => db.executeSql(sql, values, ok, err));
    const message = (promise) => promise.then(() => 'no error', (error) => error.message);
    await run('CREATE TABLE t (hash TEXT PRIMARY KEY)');
    await run('INSERT INTO t VALUES (?), (?)', ['a', 'b']);
    const duplicate = await message(run('INSERT INTO t VALUES (?)', ['a']));
    await phone.storage.fill();
    const full = await message(run('INSERT INTO t VALUES (?)', ['c']));
    await phone.storage.free();
    const deleted = await run('DELETE FROM t WHERE hash > ?', ['a']);
    const folder = await call((ok, err) =>
      resolveLocalFileSystemURL(cordova.file.applicationStorageDirectory + 'Library/LocalDatabase/', ok, err));
    await call((ok, err) => folder.removeRecursively(ok, err));
    const removed = await message(run('SELECT * FROM t'));
    return { duplicate, full, rowsAffected: deleted.rowsAffected, removed };`,
  );
  expect(result).toEqual({
    duplicate: expect.stringContaining('UNIQUE constraint failed') as string,
    full: 'database or disk is full',
    rowsAffected: 1,
    removed: expect.stringContaining('not open') as string,
  });
});

it('cuts running and new requests when the network is lost, and tells the app', async () => {
  const page = await trial.browser.open(`${trial.address}/?phone=android`);
  // One silence for each of the two requests started before the loss, which therefore hang until
  // the cut ends them. The request after the return of the network gets a normal answer.
  trial.server.fail({ kind: 'silence', times: 2 });
  // The pause of 200 ms lets the first two requests get under way before the network goes. The
  // wasm file is fetched during the outage and must still arrive, because the app's own files do
  // not depend on the phone's connection.
  const result = await inPage(
    page,
    `const events = [];
    for (const name of ['offline', 'online']) document.addEventListener(name, () => events.push(name));
    const request = () => new Promise((end) => {
      const xhr = new XMLHttpRequest();
      xhr.onload = () => end('answered');
      xhr.onerror = () => end('error ' + xhr.status);
      xhr.open('POST', '/api/login');
      xhr.send('{}');
    });
    const fetched = () => fetch('/api/login').then(() => 'answered', (error) => error.message);
    const running = [request(), fetched()];
    await new Promise((end) => setTimeout(end, 200));
    phone.network.set('none');
    const cut = await Promise.all([...running, request(), fetched()]);
    const own = await fetch('assets/sqlite3.wasm').then((answer) => answer.ok);
    phone.network.set('wifi');
    return { cut, own, after: await request(), events };`,
  );
  // An XMLHttpRequest without a connection reports status 0, while fetch rejects with the
  // browser's own text. The pair is expected twice: for the requests that were running and for
  // those begun offline.
  const failed = ['error 0', 'Failed to fetch'];
  expect(result).toEqual({ cut: [...failed, ...failed], own: true, after: 'answered', events: ['offline', 'online'] });
});

it('calls the app back from outside its zone', async () => {
  const page = await trial.browser.open(`${trial.address}/?phone=android`);
  // All four calls start in a zone named 'app', and each callback reports the zone it runs in. The
  // Set folds equal names together, so a single '<root>', the name zone.js gives its outermost
  // zone, proves that none of them came back inside 'app'.
  const zones = await inPage(
    page,
    `const name = () => Zone.current.name;
    const answers = await Zone.current.fork({ name: 'app' }).run(() => {
      const db = sqlitePlugin.openDatabase({ name: 'zone.db' });
      const timer = new nativeTimer();
      return Promise.all([
        call((ok, err) => db.executeSql('SELECT 1', [], () => ok(name()), err)),
        call((ok, err) => resolveLocalFileSystemURL(cordova.file.dataDirectory, () => ok(name()), err)),
        call((ok, err) => { timer.onTick = () => ok(name()); timer.start(5, 1000, null, err); }),
        call((ok, err) => new FileTransfer().download('/', cordova.file.cacheDirectory + 'x', () => ok(name()), err)),
      ]);
    });
    return [...new Set(answers)];`,
  );
  expect(zones).toEqual(['<root>']);
});

it('tells a failed upload by its HTTP status, and a missing file by its code', async () => {
  const page = await trial.browser.open(`${trial.address}/?phone=android`);
  trial.server.fail({ kind: 'status', status: 413, body: 'too large' });
  const result = await inPage(
    page,
    `const uri = await phone.camera.takePicture({ targetWidth: 320 });
    const upload = (file) => call((ok, err) =>
      new FileTransfer().upload(file, '/api/incidents', ok, err, { fileKey: 'file', params: { token: 'x' } }, false));
    const outcome = (promise) => promise.catch(({ code, http_status }) => ({ code, http_status }));
    return [await outcome(upload(uri)), await outcome(upload(cordova.file.dataDirectory + 'missing.jpg'))];`,
  );
  // Both failures carry code 1, so http_status is what tells them apart: 413 from the server for
  // the first, and none for the file that never left the phone. An undefined http_status would
  // pass too, as toEqual ignores undefined properties.
  expect(result).toEqual([{ code: 1, http_status: 413 }, { code: 1 }]);
});

// The words expected after the first and the second request. On iOS they are equal, because one
// refusal is already final there.
it.each([
  ['android', 'DENIED_ONCE', 'DENIED_ALWAYS'],
  ['ios', 'denied_always', 'denied_always'],
])('asks the user for a permission and answers in the words of %s', async (kind, first, second) => {
  const page = await trial.browser.open(`${trial.address}/?phone=${kind}`);
  const request = () =>
    inPage(page, `return call((ok, err) => cordova.plugins.diagnostic.requestLocationAuthorization(ok, err));`);
  // Not awaited yet, since it settles only after the tap on the next line.
  const answer = request();
  await page.getByRole('button', { name: 'Don’t allow' }).click();
  expect(await answer).toBe(first);
  // Stands in for a second tap. On Android the stored 'deniedOnce' turns this answer into the
  // final refusal; on iOS the stored state is returned and the answer is not used.
  await page.evaluate(() => (window.phone.permissions.automaticAnswer = 'deniedOnce'));
  expect(await request()).toBe(second);
});

it('tells each new position to who watches it, as well as to the listeners', async () => {
  const page = await trial.browser.open(`${trial.address}/?phone=android`);
  // The move to 51 reaches the watcher first and then the listener. Once the watch is stopped, the
  // move to 52 must reach neither, and the wait for getState leaves a late report the chance to
  // show up in told.
  const told = await inPage(
    page,
    `phone.permissions.grantAll();
    const told = [];
    const note = (name) => ({ coords }) => told.push(name + ' ' + coords.latitude);
    const location = plugins.backgroundLocation;
    location.onLocation(note('listener'));
    location.watchPosition({ interval: 1000, persist: false }, note('watcher'));
    phone.gps.moveTo({ latitude: 51 });
    await call((ok, err) => location.stopWatchPosition(ok, err));
    phone.gps.moveTo({ latitude: 52 });
    await call((ok, err) => location.getState(ok, err));
    return told;`,
  );
  expect(told).toEqual(['watcher 51', 'listener 51']);
});

it('lies beside its panel in a wide window', async () => {
  const page = await trial.browser.open('about:blank');
  // Set while the page is still blank, so that the phone's script finds 1200px, more than the 700
  // of needsFrame, as soon as it runs.
  await page.setViewportSize({ width: 1200, height: 900 });
  await page.goto(`${trial.address}/?phone=android`);
  const screen = page.frameLocator('iframe');
  await screen.getByText('The app').waitFor();
  // Waits until the panel shows the state of the phone in the frame. Before that the box may still
  // be unchecked, and uncheck would then do nothing.
  await page.waitForFunction(() => document.querySelector<HTMLInputElement>('aside input')?.checked);
  await page.getByLabel('In front').uncheck();
  await screen.getByRole('button', { name: 'Back to the app' }).click();
  // The button was tapped inside the frame, so the box is checked again only if the panel follows
  // changes that it did not make itself.
  await page.getByLabel('In front').and(page.locator(':checked')).waitFor();
  // The app's globals belong in the frame; finding cordova here would mean that the desk page had
  // started a phone of its own.
  expect(await page.evaluate(() => 'cordova' in window)).toBe(false);
});
