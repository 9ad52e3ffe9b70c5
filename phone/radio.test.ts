/*
 * Tries out what reaches the phone from outside: beacons, positions, notices, push messages and
 * the serial port. The scripts play both sides, calling the plugins as the app does and moving the
 * world through phone. SCAN and TRACK are script text set before a test's own steps, so their
 * constants last for one inPage call and have to be included again in the next. Where a test calls
 * restart, the following script starts the app anew and sees what the phone has kept.
 */
import { inPage, restart, useTrialPhone } from 'phone/testing/trialPhone';

const trial = useTrialPhone();

/**
 * The callback of startScan serves two purposes: the 'scanStarted' report settles listen, and
 * every later report lands in heard. Since send empties heard first, its result counts the reports
 * of that one advertisement, 0 or 1 in these tests.
 */
const SCAN = `
  phone.permissions.grantAll();
  const heard = [];
  const listen = async () => {
    await call((ok) => bluetoothle.initialize(ok, { request: true, statusReceiver: false }));
    return call((ok, err) => bluetoothle.startScan((report) => {
      if (report.status === 'scanStarted') ok();
      else heard.push(report);
    }, err, {}));
  };
  const send = async () => {
    heard.length = 0;
    phone.bluetooth.advertise({ address: 'C4:7C:8D:1A:20:01', name: 'BlueUp-04-2001', rssi: -60 });
    await call((ok) => bluetoothle.isScanning(ok)); // answered after the report
    return heard.length;
  };`;

// With location switched off, Android hears no beacon while iOS still does. On iOS the app gets an
// identifier in the form of a UUID instead of the radio address: 8 digits, a dash and 27 more
// characters, 36 in all.
it.each([
  { kind: 'android', withoutLocation: 0, address: /^C4:7C:8D:1A:20:01$/ },
  { kind: 'ios', withoutLocation: 1, address: /^[\dA-F]{8}-[\dA-F-]{27}$/ },
])('hears beacons on $kind as long as it may', async ({ kind, withoutLocation, address }) => {
  const page = await trial.open(kind);
  // The address and name are read before the next send, which empties heard. Switching Bluetooth
  // off and on ends the scan for good, so afterPause is 0 although the radio is back, and only a
  // second listen brings the count to 1 again. Taking the permission away silences a scan that is
  // still running.
  const found = await inPage<Record<string, unknown>>(
    page,
    `${SCAN}
    await listen();
    const first = await send();
    const { address, name } = heard[0];
    phone.gps.enabled = false;
    const withoutLocation = await send();
    phone.gps.enabled = true;
    phone.bluetooth.enabled = false;
    phone.bluetooth.enabled = true;
    const afterPause = await send();
    await listen();
    const again = await send();
    phone.permissions.set({ bluetooth: 'deniedAlways' });
    return { first, address, name, withoutLocation, afterPause, again, withoutPermission: await send() };`,
  );
  expect(found).toEqual({
    first: 1,
    address: expect.stringMatching(address) as string,
    name: 'BlueUp-04-2001',
    withoutLocation,
    afterPause: 0,
    again: 1,
    withoutPermission: 0,
  });
});

it('asks for Bluetooth, and hears a beacon the less, the farther it is', async () => {
  const page = await trial.open('android');
  // Bluetooth is off at first, so the status 'enabled' shows that initialize with request: true
  // has switched it on. In strengthAt the list is emptied after layDown, so that no report from
  // the former distance is taken for the new one.
  const found = await inPage<{ status: string; near: number; far: number }>(
    page,
    `${SCAN}
    phone.bluetooth.enabled = false;
    phone.permissions.automaticAnswer = 'granted';
    const { status } = await call((ok) => bluetoothle.initialize(ok, { request: true }));
    await listen();
    const strengthAt = async (metres) => {
      phone.bluetooth.layDown({ address: 'C4:7C:8D:1A:20:01' }, metres);
      heard.length = 0;
      await until(() => heard.length);
      return heard[0].rssi;
    };
    return { status, near: await strengthAt(1), far: await strengthAt(20) };`,
  );
  expect(found.status).toBe('enabled');
  // In free space a signal loses 20 · log10(20), about 26 dB, between 1 and 20 metres, so a drop
  // of more than 20 leaves some room.
  expect(found.far).toBeLessThan(found.near - 20);
});

it('without reception a request for a position ends in time, and is answered when the reception is back', async () => {
  const page = await trial.open('android');
  // The move to 52 happens without reception, so the phone still knows 51 with accuracy 8, which
  // maximumAge lets it return. Without maximumAge an old position will not do, and the request
  // ends after 50 ms with code 3, a timeout. The third request is still waiting when reception
  // returns and gets 52, now with the indoor accuracy of 65. With location off the answer is code
  // 2, position unavailable.
  const outcomes = await inPage(
    page,
    `phone.permissions.grantAll();
    const locate = (options) => call((ok, err) => navigator.geolocation.getCurrentPosition(ok, err, options))
      .then(({ coords }) => [coords.latitude, coords.accuracy], ({ code }) => code);
    phone.gps.moveTo({ latitude: 51, accuracy: 8 });
    phone.gps.reception = 'none';
    phone.gps.moveTo({ latitude: 52 });
    const known = await locate({ maximumAge: 60000 });
    const late = await locate({ timeout: 50 });
    const waiting = locate({ timeout: 60000 });
    await pause(50);
    phone.gps.reception = 'indoors';
    const found = await waiting;
    phone.gps.enabled = false;
    return [known, late, found, await locate({})];`,
  );
  expect(outcomes).toEqual([[51, 8], 3, [52, 65], 2]);
});

/**
 * Here ask puts the two callbacks behind a member's own arguments. The settings matter to the
 * tests that follow: moves of less than 30 m are dropped, the newest position is sent first, and
 * the header says 'first' until setConfig replaces it.
 */
const TRACK = `
  const location = plugins.backgroundLocation;
  const ask = (member, ...args) => call((ok, err) => location[member](...args, ok, err));
  await ask('ready', {
    autoSync: true, distanceFilter: 30, url: '/api/positions', headers: { Authorization: 'first' },
    locationTemplate: '{ "latitude": {{latitude}}, "longitude": {{longitude}}, "type": "{{activity.type}}" }',
    locationsOrderDirection: 'DESC', maxRecordsToPersist: -1,
  });`;

it('tracks only who allows it, keeps positions without a connection, and sends them as it was told last', async () => {
  const page = await trial.open('android');
  await inPage(page, `phone.permissions.grantAll(); phone.gps.moveTo({ latitude: 51, longitude: 9 });`);
  // Collected in the test and not in the page, so the list outlives the restart.
  const sent: string[] = [];
  // Answers in place of the server and notes header, latitude and activity as one text, such as
  // 'first 51 still'.
  await page.route('**/api/positions', (route, request) => {
    const { latitude, type } = request.postDataJSON() as { latitude: number; type: string };
    sent.push([request.headers()['authorization'], latitude, type].join(' '));
    return route.fulfill({ json: {} });
  });
  // The wait for an empty kept makes sure that 51 has been sent before the network goes. Of the
  // three moves, 51.0001 is about 11 m from 51 and falls under the filter, while 51.1 and 51.2 are
  // some 11 km further each and are kept.
  const refused = await inPage(
    page,
    `${TRACK}
    phone.gps.enabled = false;
    const refused = await ask('start').then(() => 'started', ({ code }) => code);
    phone.gps.enabled = true;
    await ask('start');
    await until(() => !phone.backgroundLocation.kept.length);
    phone.network.set('none');
    for (const latitude of [51.0001, 51.1, 51.2]) phone.gps.moveTo({ latitude }); // the first is no 30 m away
    return refused;`,
  );
  expect([refused, sent]).toEqual([2, ['first 51 still']]);

  // They are still there after a restart, and nobody asks whose they are.
  await restart(page);
  // TRACK sets the header 'first' again, so setConfig has to come before the network returns; the
  // positions kept from before the restart then go out with 'second'.
  await inPage(
    page,
    `${TRACK}
    await ask('setConfig', { headers: { Authorization: 'second' } });
    await ask('start');
    phone.network.set('wifi');
    await until(() => !phone.backgroundLocation.kept.length);`,
  );
  // The slice drops the position sent before the restart. 51.2 comes twice because start records
  // the current position once more, and 51.1 comes last as the oldest.
  expect(sent.slice(1)).toEqual(['second 51.2 still', 'second 51.2 still', 'second 51.1 still']);
});

it('enters a geofence around the phone with the next position, also when it is armed again', async () => {
  const page = await trial.open('ios');
  // Adding the fence reports nothing by itself, although the phone is already inside: 0. The next
  // position enters it, and the one after, about 22 m from the centre and within the 40 m, adds
  // nothing: 1. Adding the same identifier again leaves the count at 1, but arms the fence once
  // more, so the following move makes it 2.
  const entered = await inPage(
    page,
    `phone.permissions.grantAll();
    phone.gps.moveTo({ latitude: 51, longitude: 9 });
    ${TRACK}
    const entered = [];
    const fence = { identifier: 'yard', latitude: 51, longitude: 9, radius: 40 };
    location.onGeofence(({ identifier }) => entered.push(identifier));
    await ask('startGeofences');
    const count = () => ask('getState').then(() => entered.length);
    const counts = [];
    for (let time = 0; time < 2; time++) {
      await ask('addGeofences', [fence]);
      counts.push(await count());
      phone.gps.moveTo({ latitude: 51.0001 });
      phone.gps.moveTo({ latitude: 51.0002 });
      counts.push(await count());
    }
    return counts;`,
  );
  expect(entered).toEqual([0, 1, 1, 2]);
});

it('shows notices for their time, also after the end of the app, and opens the app when one is tapped', async () => {
  const page = await trial.open('android');
  // The first notice goes after 50 ms, while the second has an hour and must survive the restart.
  // The push message arrives before any handler is registered and has to be kept for the next
  // start of the app.
  const first = await inPage(
    page,
    `phone.permissions.grantAll();
    const show = (notice) => call((ok) => cordova.plugins.notification.local.schedule(notice, ok, null, {}));
    await show({ id: 1, title: 'Beacon', androidTimeoutAfter: 50 });
    await show({ id: 2, title: 'Memo', androidTimeoutAfter: 3600000 });
    await until(() => !phone.notifications[0].isShown);
    phone.push.receive({ data: '{"id":1}' });
    return phone.notifications[1].isShown;`,
  );
  expect(first).toBe(true);
  await restart(page);
  // The handler is registered without a network, so even the message from before the restart has
  // to wait: offline is 0. Once the connection is back, both arrive in the order in which they
  // were received. The tap on 'Memo' must bring the paused app to the front and take the notice
  // away.
  const found = await inPage(
    page,
    `phone.app.pause();
    phone.tapNotification('Memo');
    const messages = [];
    phone.network.set('none');
    FirebasexMessaging.onMessageReceived((message) => messages.push(message.data));
    phone.push.receive({ data: '{"id":2}' });
    await pause(50);
    const offline = messages.length;
    phone.network.set('wifi');
    await until(() => messages.length === 2);
    return { isInFront: phone.app.isInFront, isShown: phone.notifications[0].isShown, offline, messages };`,
  );
  expect(found).toEqual({ isInFront: true, isShown: false, offline: 0, messages: ['{"id":1}', '{"id":2}'] });
});

it('the tracking service tells when it begins and ends, and forgets its way, its log and its orders', async () => {
  const page = await trial.open('android');
  // Start reports a position at rest with an empty odometer; after changePace the move of about
  // 1.1 km reports motion and a distance. The line break for split is written with two backslashes
  // because the script is itself a template text, and one would put a real line break inside the
  // quotes.
  const found = await inPage(
    page,
    `phone.permissions.grantAll();
    phone.gps.moveTo({ latitude: 51, longitude: 9 });
    ${TRACK}
    const [enabled, way] = [[], []];
    location.on('enabledchange', (is) => enabled.push(is));
    location.onLocation(({ is_moving, odometer }) => way.push([is_moving, odometer > 0]));
    await ask('start');
    await ask('changePace', true);
    phone.gps.moveTo({ latitude: 51.01 });
    await ask('resetOdometer');
    const { odometer } = await ask('getCurrentPosition', {});
    const log = (await ask('getLog')).split('\\n').slice(0, 2);
    await ask('destroyLog');
    const { url } = await ask('reset');
    await ask('stop');
    await ask('finish', 1);
    return { enabled, way, odometer, log, url, later: await ask('getLog') };`,
  );
  // The later log begins with 'reset', since destroyLog has removed all before it, and ends with
  // 'getLog', because a call is logged before it is answered. The missing url shows that reset has
  // dropped the settings from TRACK.
  expect(found).toEqual({
    enabled: [true, false],
    way: [
      [false, false],
      [true, true],
    ],
    odometer: 0,
    log: ['ready', 'start'],
    url: undefined,
    later: 'reset\nstop\nfinish\ngetLog',
  });
});

it('the serial port hands over whole lines, and ends with Bluetooth', async () => {
  const page = await trial.open('android');
  // An unknown id and a write without a connection must both fail first. The parts do not match
  // the lines: '12 k' and 'g;' make '12 kg;', then '13 kg;' follows whole, each with its
  // delimiter, and '1' and '4' stay behind as '14' until a ';' comes. Switching Bluetooth off ends
  // the connection, so isConnected fails.
  const found = await inPage(
    page,
    `const ask = (member, ...args) => call((ok, err) => bluetoothSerial[member](...args, ok, err));
    const outcome = (member, ...args) => ask(member, ...args).then(() => true, () => false);
    phone.serialPort.pair('00:1A', 'Scale');
    const [{ id, name }] = await ask('list');
    const before = [await outcome('connect', '00:1B'), await outcome('write', 'weigh')];
    await ask('connect', id);
    await ask('write', 'weigh');
    const lines = [];
    bluetoothSerial.subscribe(';', (line) => lines.push(line));
    for (const part of ['12 k', 'g;13 kg;1', '4']) phone.serialPort.receive(part);
    await until(() => lines.length === 2);
    phone.bluetooth.enabled = false;
    return { name, before, written: phone.serialPort.written, lines, after: await outcome('isConnected') };`,
  );
  expect(found).toEqual({
    name: 'Scale',
    before: [false, false],
    written: ['weigh'],
    lines: ['12 kg;', '13 kg;'],
    after: false,
  });
});
