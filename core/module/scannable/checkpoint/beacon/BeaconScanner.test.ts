/*
 * Drives BeaconScanner from outside, through the hooks that Bluetooth, the clock and a logout
 * would fire, on fake timers. Fakes replace the Bluetooth watcher and both DAOs; they and the
 * registered hooks write to scans, events, watching and marked, which the tests compare with the
 * scanner's own lists. These variables are shared, so beforeEach has to renew them before a
 * scanner is created.
 */
import { TestBed } from '@angular/core/testing';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import { ScannableDAO } from 'core/module/scannable/ScannableDAO';
import { BluetoothAdvertisementService } from 'core/utils/bluetooth/BluetoothAdvertisementService';
import { HookService } from 'core/utils/HookService';
import { pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

const [RAMP, ROOF] = ['C4:01', 'C4:02'];
/**
 * The scanner drops a beacon that is not registered or has no id, so both are set here; a test
 * overrides them through more.
 */
const known = (mac: string, id: number, more?: Partial<Beacon>) =>
  new Beacon({ mac, classifier: mac, id, name: `Beacon ${id}`, registered: true, ...more });

describe('the beacons that a guard passes', () => {
  let scanner: BeaconScanner;
  let scans: (string | undefined)[];
  let events: string[];
  let watching: boolean;
  let marked: number;
  const lookUp = vi.fn(() => Promise.resolve(known(ROOF, 9)));

  // A new object for each advertisement, stamped by the fake clock. The hook does not wait for the
  // scanner's async handler, so advancing by zero lets its promises settle before the test looks.
  const hear = async (mac: string, more?: Partial<Beacon>) => {
    const beacon = new Beacon({ mac, classifier: mac, timestamp: Date.now(), ...more });
    TestBed.inject(HookService).execute('BLUETOOTH_ADVERTISEMENT_UPDATED', beacon);
    await vi.advanceTimersByTimeAsync(0);
    return beacon;
  };
  // Cleanup is scheduled by TICK, not by time alone: advancing the timers without this helper
  // leaves silent beacons in the list.
  const pass = async (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
      await vi.advanceTimersByTimeAsync(1000);
      TestBed.inject(HookService).execute('TICK');
    }
  };

  beforeEach(() => {
    vi.useFakeTimers();
    pickUpPhone('android');
    [scans, events, watching, marked] = [[], [], false, 0];
    const advertisements = {
      startAdvertisementWatcher: () => Promise.resolve(void (watching = true)),
      stopAdvertisementWatcher: () => Promise.resolve(void (watching = false)),
    };
    const checkpoints = {
      scan: ({ classifier, markedForReplacement }: Beacon) => {
        // The scanner clears the mark only after it has reported the scan, so the first scan still
        // carries it.
        if (markedForReplacement) marked++;
        return Promise.resolve(scans.push(classifier));
      },
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: BluetoothAdvertisementService, useValue: advertisements },
        { provide: CheckPointDAO, useValue: checkpoints },
        { provide: ScannableDAO, useValue: { get: lookUp } },
      ],
    });
    scanner = TestBed.inject(BeaconScanner);
    for (const hook of ['BEACON_ADDED', 'BEACON_REMOVED', 'BEACON_SCAN']) {
      TestBed.inject(HookService).register(hook, () => events.push(hook));
    }
  });
  afterEach(() => {
    vi.useRealTimers();
    // lookUp is shared by the tests, so its calls must be forgotten for the next count to start at
    // zero.
    vi.clearAllMocks();
    putPhoneAway();
  });

  it('count once as long as they are heard, and again in the next round, the phone in a pocket in between', async () => {
    await scanner.startListening({ beacons: [known(RAMP, 1, { workTimeTrack: { start: true } })] });
    const beacon = await hear(RAMP);
    await pass(20);
    await hear(RAMP);
    expect([scans, events, beacon.name]).toEqual([[RAMP], ['BEACON_ADDED', 'BEACON_SCAN'], 'Beacon 1']);
    expect(scanner.oTimeTrack.work).toMatchObject({ start: { id: 1 }, stop: undefined });

    // One millisecond over the hold time of 30,000: the comparison is strict, so at exactly 30,000
    // the lock would be renewed. It counts from the second advertisement, which renewed it at 20
    // seconds.
    await vi.advanceTimersByTimeAsync(30_001); // in the background nobody cleans up
    await hear(RAMP);
    expect([scans, scanner.aHistory.length]).toEqual([[RAMP, RAMP], 2]);
    // Silence must exceed 30 seconds, and a cleanup runs 5 seconds after the tick that schedules
    // it; 45 leaves room for both.
    await pass(45);
    expect([events.at(-1), scanner.aList, scanner.oTimeTrack.work?.start]).toEqual(['BEACON_REMOVED', [], undefined]);
  });

  it('are found again only once when they were reported as gone', async () => {
    await scanner.startListening({ beacons: [known(RAMP, 1, { markedForReplacement: { remarks: 'Silent' } })] });
    // The second round begins past the hold time and is a scan of its own. The first has cleared
    // the mark on the known beacon too, so marked stays at 1.
    for (let round = 0; round < 2; round++) {
      await hear(RAMP);
      await vi.advanceTimersByTimeAsync(30_001);
    }
    expect([scans.length, marked]).toEqual([2, 1]);
  });

  it('with a threshold count when they are strong enough; unregistered and unknown ones never do', async () => {
    const beacons = [known(RAMP, 1, { rssiThreshold: -70 }), known(ROOF, 2, { registered: false })];
    await scanner.startListening({ beacons });
    // With a threshold of -70, updateRelativeStrength gives 3 for an average of -70 (5 - 2 - 0)
    // and 4 for -69.
    await hear(RAMP, { relativeStrength: 3 });
    await hear(ROOF);
    await hear('C4:03');
    // The one in the list is the weak RAMP: a beacon is listed before its strength is looked at.
    expect([scans, scanner.aList.length]).toEqual([[], 1]);
    await hear(RAMP, { relativeStrength: 4 });
    expect(scans).toEqual([RAMP]);
  });

  it('belong to a tour while it runs, which hears of each of them; then everything is as before', async () => {
    await scanner.startListening({ beacons: [known(RAMP, 1)] });
    await hear(RAMP);
    // Not awaited one by one: the scanner queues its operations, so the state is put aside before
    // the tour begins.
    await Promise.all([scanner.stashState(), scanner.startListening({ beacons: [known(ROOF, 2)], isLocal: true })]);
    events = [];
    // The tour does not know RAMP, so it is ignored. ROOF is added once but reported twice, as a
    // local scan sets no lock and stores nothing.
    for (const mac of [RAMP, ROOF, ROOF]) await hear(mac);
    expect([scans, events]).toEqual([[RAMP], ['BEACON_ADDED', 'BEACON_SCAN', 'BEACON_SCAN']]);
    await scanner.startListening({ fromStash: true });
    expect([scanner.bLocal, Object.keys(scanner.oLocked), scanner.aHistory.length]).toEqual([false, [RAMP], 1]);

    TestBed.inject(HookService).execute('RESET_APP');
    // The lists are emptied at once, but the watcher is stopped in a queued turn, which needs this
    // step.
    await vi.advanceTimersByTimeAsync(0);
    expect([watching, scanner.bScanActive, scanner.aHistory]).toEqual([false, false, []]);
    await expect(scanner.startListening({ fromStash: true })).rejects.toBeDefined();
    await expect(scanner.stopListening()).rejects.toBeDefined();
  });

  it('count for nobody else when the phone takes its time at the logout', async () => {
    const silent = new Promise<void>((resolve) => setTimeout(resolve, 5000));
    const advertisements = TestBed.inject(BluetoothAdvertisementService);
    vi.spyOn(advertisements, 'startAdvertisementWatcher').mockReturnValueOnce(silent);
    const first = scanner.startListening({ beacons: [known(RAMP, 1)] });
    // Its turn comes after the silent start, when the login has already changed, so it is refused.
    const overtaken = expect(scanner.stashState()).rejects.toBeDefined();
    // Lets the first start reach the watcher; a reset before that would refuse its turn and make
    // it reject.
    await vi.advanceTimersByTimeAsync(0);
    TestBed.inject(HookService).execute('RESET_APP');
    const next = scanner.startListening({ beacons: [known(ROOF, 2)] });
    await hear(RAMP);
    await vi.advanceTimersByTimeAsync(5000);
    await Promise.all([first, overtaken, next]);
    for (const mac of [RAMP, ROOF]) await hear(mac);
    expect(scans).toEqual([ROOF]);
  });

  it('are looked up for an administrator, once at a time and with a pause after a failure', async () => {
    lookUp.mockRejectedValueOnce('no network');
    await scanner.startListening({ isAdmin: true });
    for (let time = 0; time < 3; time++) await hear(ROOF);
    expect([lookUp.mock.calls.length, scanner.aList.length]).toEqual([1, 0]);
    await vi.advanceTimersByTimeAsync(10_000);
    for (let time = 0; time < 3; time++) await hear(ROOF);
    // The second lookup succeeds and the beacon becomes known, so later advertisements need no
    // request. BEACON_SCAN is missing because nothing counts as passed for an administrator.
    expect([lookUp.mock.calls.length, scanner.aList.length, events]).toEqual([2, 1, ['BEACON_ADDED']]);
  });
});
