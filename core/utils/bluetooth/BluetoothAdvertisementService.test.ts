/*
 * Checks how BluetoothAdvertisementService turns scan reports into beacons and how it starts,
 * stops and recovers the scan. A fake phone plays the two plugins; its scan callback, kept in
 * `hear`, is both the way to send reports and the sign that a scan is on. `start` builds phone and
 * service, `report` speaks as a beacon, and `pass` lets seconds go by. Most waits run on fake
 * time, so a promise that depends on them must not be awaited before the clock has moved.
 */
import { TestBed } from '@angular/core/testing';
import type { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BluetoothAdvertisementService } from 'core/utils/bluetooth/BluetoothAdvertisementService';
import type { ScanReport } from 'core/utils/bluetooth/BluetoothLEPlugin';
import { HookService } from 'core/utils/HookService';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

type Ok = (answer: object) => void;

const ADDRESS = 'C4:7C:8D:1A:20:01';
const NAME = 'BlueUp-03-451';
/**
 * The level is the last byte. The service byte can be changed to make a report whose last byte
 * must not be read as a battery level.
 */
const battery = (level: number, service = 0x18) => btoa(String.fromCharCode(2, 1, 6, 4, 0x16, 0x0f, service, level));

describe('the ear for beacons', () => {
  let hear: ((report: ScanReport) => void) | undefined;
  let initialize: Ok | undefined;
  let news: [string, Beacon][];
  let watcher: BluetoothAdvertisementService;
  let isInitialized: boolean;
  /** So long the phone takes to begin a scan. */
  let slowMs: number;
  let starts: number[];
  /** The next calls that the phone neither carries out nor answers. */
  let ignored: string[];

  async function start(kind: 'android' | 'ios' = 'android', answersAtOnce = true): Promise<void> {
    // Each entry swallows one call and is then removed, so naming a call twice silences it twice.
    // The splice result is an array and thus always true.
    const isIgnored = (call: string) => ignored.includes(call) && !!ignored.splice(ignored.indexOf(call), 1);
    pickUpPhone(kind, {
      'cordova.plugins.diagnostic': {
        hasBluetoothLESupport: (ok: (is: boolean) => void) => isIgnored('hasBluetoothLESupport') || ok(true),
      },
      bluetoothle: {
        // Without an answer at once, the callback is kept and the test itself decides when the
        // phone replies.
        initialize: (ok: Ok) => isIgnored('initialize') || (answersAtOnce ? ok({}) : (initialize = ok)),
        isInitialized: (ok: Ok) => ok({ isInitialized }),
        // A scan that was accepted still counts as not running until `slowMs` have passed since
        // the latest start.
        isScanning: (ok: Ok) =>
          isIgnored('isScanning') || ok({ isScanning: !!hear && performance.now() - starts.at(-1)! >= slowMs }),
        startScan: (report: typeof hear, err: (reason: string) => void) => {
          if (isIgnored('startScan')) return;
          // A second scan is refused while one is on, so another entry in `starts` means that the
          // scan was stopped in between.
          if (hear) return err('Scanning already in progress');
          hear = report;
          starts.push(performance.now());
        },
        // Answers first and forgets the listener after that; `void` makes the assigned value
        // undefined.
        stopScan: (ok: Ok) => isIgnored('stopScan') || (hear = void ok({})),
      },
    });
    watcher = TestBed.inject(BluetoothAdvertisementService);
    phoneIsReady();
    const hooks = TestBed.inject(HookService);
    news = [];
    // Registered before the watcher starts, so that the first advertisement is not missed. The
    // news keep the short name and the beacon object.
    for (const name of ['NEW_ADVERTISEMENT', 'ADVERTISEMENT_UPDATED', 'ADVERTISEMENT_REMOVED']) {
      hooks.register(`BLUETOOTH_${name}`, (beacon: Beacon) => news.push([name, beacon]));
    }
    TestBed.inject(HardwareStatus).bluetoothLE.ready = true;
    void watcher.startAdvertisementWatcher();
    await vi.advanceTimersByTimeAsync(200);
  }
  // Fails when no scan is on, as `hear` is undefined then.
  const report = (rssi: number, more?: Partial<ScanReport>) => hear!({ address: ADDRESS, name: NAME, rssi, ...more });
  // Fires TICK after each second, so that listeners of this hook see time pass in even steps.
  const pass = async (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
      await vi.advanceTimersByTimeAsync(1000);
      TestBed.inject(HookService).execute('TICK');
    }
  };

  beforeEach(() => {
    vi.useFakeTimers();
    hear = initialize = undefined;
    // The fake phone reads these variables at each call, so a test may change them before or after
    // `start`.
    [isInitialized, slowMs, starts, ignored] = [false, 0, [], []];
  });
  afterEach(() => {
    vi.useRealTimers();
    putPhoneAway();
  });

  // With a mac the classifier is the address, without one it is the serial. On the iPhone the
  // level comes as service data: the character code of W is 87.
  it.each([
    { kind: 'android', classifier: ADDRESS, mac: ADDRESS, advertisement: battery(87) },
    { kind: 'ios', classifier: 'SN451', mac: undefined, advertisement: { serviceData: { '180F': btoa('W') } } },
  ] as const)('reads on $kind who speaks', async ({ kind, advertisement, ...expected }) => {
    await start(kind);
    report(-60, { advertisement });
    const beacon = watcher.oAdvertisement[ADDRESS];
    expect(beacon).toMatchObject({ ...expected, serial: 'SN451', deviceName: 'SN: 03/451', batteryLevel: 87 });
    // The new name has no serial, so the serial goes, but the classifier stays as it was first
    // read. The 3 under the other service leaves the battery at 87, and two readings are too few
    // for an average.
    report(-61, { advertisement: battery(3, 0x2a), name: 'Gate' });
    expect(beacon).toMatchObject({ classifier: expected.classifier, serial: undefined, deviceName: 'Gate' });
    expect([beacon.batteryLevel, beacon.rssiAvg]).toEqual([87, undefined]);
    expect(news).toEqual([
      ['NEW_ADVERTISEMENT', beacon],
      ['ADVERTISEMENT_UPDATED', beacon],
    ]);
  });

  // The expected values match the median, not the mean: of the ten readings -62 and -63 are in the
  // middle, which gives -62.5, while the mean would be -65.2 because of the outlier -90.
  it.each([
    { readings: [-60, -62, -70, -58, -61, -59, -90, -65, -63, -64], average: -62.5 },
    { readings: [-70, -60, -65, -80], average: -67.5 },
    { readings: [-70, -60], average: undefined },
  ])('smooths $readings to $average', async ({ readings, average }) => {
    await start();
    report(readings[0]);
    // The first reading must still count after this pause: without -70 the middle of the other
    // three in the second row would be -65.
    await vi.advanceTimersByTimeAsync(2001);
    for (const rssi of readings.slice(1)) report(rssi);
    expect(watcher.oAdvertisement[ADDRESS].rssiAvg).toBe(average);
  });

  it('forgets a beacon that has fallen silent, and knows it anew afterwards', async () => {
    await start();
    report(-60);
    const beacon = watcher.oAdvertisement[ADDRESS];
    // Nine seconds of silence are bearable, fifteen are not.
    await pass(9);
    expect(watcher.oAdvertisement[ADDRESS]).toBe(beacon);
    await pass(6);
    expect(watcher.oAdvertisement).toEqual({});
    expect([beacon.lostTimestamp, news.at(-1)]).toEqual([expect.any(Number), ['ADVERTISEMENT_REMOVED', beacon]]);
    report(-60);
    // A returning beacon is a new object; the lost one keeps its lostTimestamp.
    expect(watcher.oAdvertisement[ADDRESS]).not.toBe(beacon);
  });

  it.each(['hasBluetoothLESupport', 'initialize', 'stopScan', 'startScan', 'isScanning'])(
    'hears for this user and the next one, though the phone is silent at %s',
    async (call) => {
      // Two silent calls in a row, so a single repetition is not enough to get through.
      ignored = [call, call];
      await start();
      await vi.advanceTimersByTimeAsync(20_000);
      expect([hear, watcher.watchingAdvertisement]).toEqual([expect.any(Function), true]);
      ignored = [call, call];
      // The stop may fail on a silent phone; what counts is that the scan is off afterwards.
      const stopped = watcher.stopAdvertisementWatcher().catch(() => undefined);
      await vi.advanceTimersByTimeAsync(20_000);
      await stopped;
      expect([hear, watcher.watchingAdvertisement]).toEqual([undefined, false]);

      const again = watcher.startAdvertisementWatcher();
      await vi.advanceTimersByTimeAsync(1000);
      ignored = ['stopScan', 'stopScan'];
      watcher.stopAdvertisementWatcher().catch(() => undefined);
      // The next user starts while the stop before it is still unanswered. Both starts must
      // settle, and the scan must be on in the end.
      const next = watcher.startAdvertisementWatcher();
      await vi.advanceTimersByTimeAsync(30_000);
      await Promise.all([again, next]);
      expect([hear, watcher.watchingAdvertisement]).toEqual([expect.any(Function), true]);
    },
  );

  it('opens as soon as the user of an iPhone has allowed it, however long he reads the question', async () => {
    await start('ios', false);
    // The initialization stays unanswered for 8 s, and the scan must follow within a second of the
    // answer.
    await vi.advanceTimersByTimeAsync(8000);
    isInitialized = true;
    initialize!({});
    await vi.advanceTimersByTimeAsync(1000);
    expect([hear, watcher.watchingAdvertisement]).toEqual([expect.any(Function), true]);
  });

  it('does not begin again and again on a phone that needs 6 s for it', async () => {
    slowMs = 6000;
    await start();
    await vi.advanceTimersByTimeAsync(60_000);
    // One repetition is accepted, but a third start within the minute would mean that the slow
    // scan is cut off again and again.
    expect([starts.length, watcher.watchingAdvertisement]).toEqual([2, true]);
  });

  it('rests with the app, and a start that a stop has overtaken hears nothing', async () => {
    await start();
    const hooks = TestBed.inject(HookService);
    // Checked without moving the clock: the fake phone answers stopScan at once.
    hooks.execute('APP_PAUSED');
    expect([hear, watcher.watchingAdvertisement]).toEqual([undefined, false]);
    hooks.execute('APP_RESUMED');
    await vi.advanceTimersByTimeAsync(200);
    expect(hear).toBeDefined();
    const restart = watcher.restartAdvertisementWatcher();
    await vi.advanceTimersByTimeAsync(1200);
    expect([await restart, hear]).toEqual([true, expect.any(Function)]);
    // The stop comes while the restart is under way, so the restart resolves to false and leaves
    // no scan behind.
    const overtaken = watcher.restartAdvertisementWatcher();
    await watcher.stopAdvertisementWatcher();
    await vi.advanceTimersByTimeAsync(6000);
    expect([await overtaken, hear]).toEqual([false, undefined]);

    const { view } = TestBed.inject(HardwareStatus);
    view.active = false; // begun when the phone is in the pocket already
    // The start is rejected while the view is inactive, yet the later APP_RESUMED must begin the
    // scan without another call.
    await expect(watcher.startAdvertisementWatcher()).rejects.toBeDefined();
    view.active = true;
    hooks.execute('APP_RESUMED');
    await vi.advanceTimersByTimeAsync(200);
    expect(hear).toBeDefined();

    putPhoneAway();
    TestBed.resetTestingModule();
    await start('android', false);
    await watcher.stopAdvertisementWatcher();
    // The phone answers only after the stop; this late answer must not open a scan.
    initialize!({});
    await vi.advanceTimersByTimeAsync(6000);
    expect([hear, watcher.watchingAdvertisement]).toEqual([undefined, false]);
  });
});
