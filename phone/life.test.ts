/*
 * Runs an app's plugin calls on a simulated phone in a browser page and checks what the phone lets
 * through: pausing, sleeping, being killed, reading tags, taking a mouse for a finger. The tests
 * open a page of one kind through the shared trial and hand it scripts as text, so a script can't
 * see variables out here except by splicing. What has to last from one script to the next is put
 * on window, or in localStorage where the page itself is to die. The results come back as plain
 * values and are compared here.
 */
import type {} from 'phone/Phone';
import { inPage, useTrialPhone } from 'phone/testing/trialPhone';

const trial = useTrialPhone();

/**
 * Text rather than a function, because it is spliced into scripts that run in the page. It stands
 * at their start, so that the listeners are there before the first pause.
 */
const NOTE_EVENTS = `
  const events = [];
  for (const name of ['pause', 'resume']) document.addEventListener(name, () => events.push(name));`;

it.each([
  { kind: 'android', paused: true },
  { kind: 'ios', paused: false },
])('a question, a call and the camera pause the app on $kind: $paused', async ({ kind, paused }) => {
  const page = await trial.open(kind);
  // count empties events as it reads them, so each entry holds what one step caused: the first
  // question, the same question again, the camera, the call.
  const counts = await inPage(
    page,
    `${NOTE_EVENTS}
    phone.permissions.automaticAnswer = 'granted';
    phone.camera.automaticAnswer = 'take';
    const counts = [];
    const count = () => counts.push(events.splice(0).join());
    await call((ok, err) => cordova.plugins.diagnostic.requestLocationAuthorization(ok, err));
    count();
    await call((ok, err) => cordova.plugins.diagnostic.requestLocationAuthorization(ok, err)); // not asked again
    count();
    await call((ok, err) => navigator.camera.getPicture(ok, err, {}));
    count();
    phone.call.ring('+49 561 1');
    phone.call.end();
    count();
    return counts;`,
  );
  // On Android this gives "pause,resume", "", "pause,resume", "pause,resume", and on an iPhone
  // four empty texts. The second is empty on both, since a question that has its answer covers
  // nothing.
  const both = paused ? 'pause,resume' : '';
  expect(counts).toEqual([both, '', both, both]);
});

it('comes to the front by itself only with a lit screen and the permission, and light alone does not do it', async () => {
  const page = await trial.open('android');
  const states = await inPage(
    page,
    `${NOTE_EVENTS}
    const states = [];
    const bringToFront = async () => {
      plugins.bringtofront();
      await pause(20);
      states.push(phone.app.isInFront);
    };
    phone.app.pause();
    await bringToFront();
    phone.permissions.grantAll();
    phone.screen.off();
    await bringToFront();
    phone.screen.on();
    states.push(phone.app.isInFront, phone.nfc.scan('04D10A01'));
    await bringToFront();
    return { states, events };`,
  );
  // In order: no permission, permission but a dark screen, light alone, a tag that is not read in
  // the background, and at last light and permission together. The single pause and resume show
  // that the refused attempts fired nothing.
  expect(states).toEqual({ states: [false, false, false, false, true], events: ['pause', 'resume'] });
});

it('in the background the page stands still until a position wakes it', async () => {
  const page = await trial.open('ios');
  // The events go on window because the scripts further down run on their own and find the list by
  // its global name.
  await inPage(
    page,
    `${NOTE_EVENTS}
    phone.permissions.grantAll();
    await call((ok, err) => plugins.backgroundLocation.start(ok, err));
    plugins.backgroundLocation.onLocation(() => events.push('position'));
    phone.app.pause();
    window.events = events;`,
  );
  // Sleep does not come at once with the pause, so the work below is planted only when the page is
  // surely asleep.
  await expect.poll(() => page.evaluate(() => window.phone.app.isAsleep)).toBe(true);
  // One sample of each way in which a page could go on: timers, both kinds of request, a plugin's
  // answer and a frame. Whatever runs leaves its word in events.
  await page.evaluate(`
    setTimeout(() => events.push('timer'), 0);
    setInterval(() => events.push('turn'), 20);
    fetch('/dev/requests').then(() => events.push('reply'));
    const request = new XMLHttpRequest();
    request.onload = () => events.push('loaded ' + request.status);
    request.open('GET', '/dev/requests');
    request.send();
    cordova.plugins.diagnostic.isLocationEnabled(() => events.push('answer'));
    requestAnimationFrame(() => events.push('frame'));`);
  await page.waitForTimeout(500);
  // Half a second would have been plenty for a timer of 0 ms and turns of 20 ms. Reading with
  // splice also clears the list, so what follows was caused by the position.
  expect(await page.evaluate('events.splice(0)')).toEqual(['pause']);

  await page.evaluate('phone.gps.moveTo({ latitude: 50 })');
  // The interval may have added "turn" many times and the replies come in no fixed order, hence
  // the set and the sorting. "frame" is missing from the expected list: a position wakes the page
  // but does not show it.
  const woken = () => page.evaluate<string[]>('[...new Set(events)].sort()');
  await expect.poll(woken).toEqual(['answer', 'loaded 200', 'position', 'reply', 'timer', 'turn']);
  await page.evaluate('phone.app.resume()');
  await page.waitForFunction(`events.includes('frame') && events.includes('resume')`);
});

it('on Android goes on in the background when the app has asked for it', async () => {
  const page = await trial.open('android');
  await inPage(page, `cordova.plugins.backgroundMode.enable(); phone.app.pause();`);
  await page.waitForTimeout(5500);
  // A page that stood still would never get past its pause, so the answer itself is the proof.
  expect(await inPage(page, `await pause(10); return 'awake';`)).toBe('awake');
});

it('is killed without a farewell, and its picture and notices outlive it', async () => {
  const page = await trial.open('android');
  // localStorage is the witness, as it survives the page. The script waits until the camera is
  // open and the notice is there, because both have to exist before the kill if they are to
  // outlive it.
  await inPage(
    page,
    `for (const name of ['pagehide', 'visibilitychange']) {
      addEventListener(name, () => localStorage.setItem('farewell', name));
    }
    phone.permissions.grantAll();
    cordova.plugins.notification.local.schedule({ id: 7, title: 'Memo', text: 'Key 12' }, null, null, {});
    navigator.camera.getPicture(() => localStorage.setItem('farewell', 'picture'), null, { targetWidth: 320 });
    await until(() => phone.camera.isOpen && phone.notifications.length);
    phone.app.kill();`,
  );
  // Notice and camera are still on the screen without the app, and taking the picture starts it
  // anew.
  await page.getByText('Key 12').waitFor();
  await page.getByText('Take this picture').click();
  await page.waitForURL(/phone=android$/);
  // The callback of getPicture died with the old page, so the picture arrives with the resume
  // event as pendingResult. A farewell of null means that neither the two page events nor the old
  // callback ran.
  const restarted = await inPage<object>(
    page,
    `const { pendingResult } = await new Promise((heard) => document.addEventListener('resume', heard));
    const { isShown, title } = phone.notifications[0];
    return { ...pendingResult, isShown, title, farewell: localStorage.getItem('farewell') };`,
  );
  expect(restarted).toEqual({
    pluginServiceName: 'Camera',
    pluginStatus: 'OK',
    result: expect.stringMatching(/\/\d+\.jpg$/) as string,
    isShown: true,
    title: 'Memo',
    farewell: null,
  });
});

it('reads blank tags, and on an iPhone several in one minute', async () => {
  const android = await trial.open('android');
  const read = await inPage(
    android,
    `const tags = [];
    NfcPlugin.readerMode(1, (tag) => tags.push(tag.ndefMessage?.length ?? 'blank'), null);
    await pause(20);
    const scans = [phone.nfc.scan(), phone.nfc.scan('04D10A01')];
    await pause(20);
    return [...scans, ...tags];`,
  );
  // Both scans found a reader. The tag without an argument carries no message and counts as
  // "blank", the other has one record.
  expect(read).toEqual([true, true, 'blank', 1]);

  const iPhone = await trial.open('ios');
  const scans = await inPage(
    iPhone,
    `await call((ok, err) => NfcPlugin.addNdefListener(() => undefined, ok, err));
    await call((ok, err) => NfcPlugin.beginSession(ok, err));
    const scans = ['a', 'b'].map((id) => phone.nfc.scan(id));
    phone.app.pause();
    phone.app.resume();
    return [...scans, phone.nfc.scan('c')];`,
  );
  // One session reads "a" and "b". The pause ends it and resuming does not bring it back, so "c"
  // finds nobody.
  expect(scans).toEqual([true, true, false]);
});

it('takes the mouse of a computer for a finger', async () => {
  const page = await trial.open('ios');
  await inPage(
    page,
    `window.touches = [];
    for (const name of ['touchstart', 'touchend']) {
      addEventListener(name, ({ changedTouches }) => touches.push(name, changedTouches[0].clientX));
    }`,
  );
  await page.mouse.move(300, 5);
  await page.mouse.down();
  await page.mouse.move(100, 5);
  await page.mouse.up();
  // The move in between is not listened for, but shows in the end of the touch, which lies at 100
  // instead of 300.
  expect(await page.evaluate('touches')).toEqual(['touchstart', 300, 'touchend', 100]);
});
