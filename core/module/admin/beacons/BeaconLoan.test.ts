/*
 * Checks who has the beacon scanner when a supervisor comes, leaves, logs out or starts a walk
 * while the phone or the server is slow. The first group replaces the scanner and notes the order
 * of its steps, with a server answer that the test gives when it likes. The second group uses the
 * real scanner over a fake phone that leaves one call unanswered for a while. There the state of
 * the scanner after all waiting is what counts.
 */
import { TestBed } from '@angular/core/testing';
import { BeaconLoan } from 'core/module/admin/beacons/BeaconLoan';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BeaconDAO } from 'core/module/scannable/checkpoint/beacon/BeaconDAO';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import { BeaconModal } from 'core/module/scannable/checkpoint/beacon/ui/BeaconModal';
import { ScanService } from 'core/module/scannable/ScanService';
import { TourBeacons } from 'core/module/task/tour/TourBeacons';
import { BluetoothAdvertisementService } from 'core/utils/bluetooth/BluetoothAdvertisementService';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

describe('The beacon scanner of a supervisor who sets beacons up', () => {
  let steps: string[];
  // Settles the fetch that end() is waiting for: with a text it fails, without one it brings an
  // empty list.
  let answer: (failure?: string) => void;
  let loan: BeaconLoan;

  beforeEach(() => {
    steps = [];
    const step = (name: string) => Promise.resolve(void steps.push(name));
    const scanner = {
      // Resolves with true, so end() takes the way that restores the stash, not the one that stops
      // the scanner.
      stashState: () => step('stash').then(() => true),
      stopListening: () => step('stop'),
      // Both ways of starting go through one method; the admin flag tells in the notes which one
      // it was.
      startListening: ({ isAdmin }: { isAdmin?: boolean }) => step(isAdmin ? 'set up' : 'restore'),
    };
    const fetch = () =>
      new Promise((resolve, reject) => (answer = (failure) => (failure ? reject(failure) : resolve([]))));
    TestBed.configureTestingModule({
      providers: [
        { provide: BeaconScanner, useValue: scanner },
        { provide: BeaconDAO, useValue: { fetch } },
        { provide: BeaconModal, useValue: { addHeader: () => steps.push('entry') } },
        { provide: ScanService, useValue: { restart: () => step('restart') } },
        { provide: Log, useValue: { warn: vi.fn() } },
      ],
    });
    loan = TestBed.inject(BeaconLoan);
  });

  const settled = () => new Promise((resolve) => setTimeout(resolve));

  it('works for the guard again when he leaves, also when the new list of beacons does not come', async () => {
    await loan.begin();
    // Not awaited, because end() hangs at the fetch until the test answers.
    const end = loan.end();
    await settled();
    // The guard's scan is back before the server has said anything, so a slow connection does not
    // keep it from him.
    expect(steps).toEqual(['stash', 'set up', 'restore']);
    answer('no connection');
    await end;
    // A failed fetch is logged and the remaining steps still follow, in the same order as after a
    // success.
    expect(steps.slice(3)).toEqual(['restart', 'entry']);
  });

  // Each case changes one of the things that end() looks at again after the fetch: a new loan, a
  // walk, or another login.
  it.each<{ what: string; comeBack: () => unknown }>([
    { what: 'he is back on the screen', comeBack: () => loan.begin() },
    { what: 'he is on a walk', comeBack: () => TestBed.inject(TourBeacons).borrow([], () => undefined) },
    { what: 'his session has ended', comeBack: () => TestBed.inject(HookService).execute('RESET_APP') },
  ])('is left alone by a late answer when $what', async ({ comeBack }) => {
    await loan.begin();
    const end = loan.end();
    await settled();
    // Happens between the fetch and its answer, the gap in which the scanner may pass to someone
    // else.
    await comeBack();
    answer();
    await end;
    // A restart now would take the scanner away from its new user.
    expect(steps).not.toContain('restart');
  });
});

describe('The beacon scanner of a supervisor whose phone is silent', () => {
  const phone = { start: vi.fn(() => Promise.resolve()), stop: vi.fn(() => Promise.resolve()) };
  // Just the next call is concerned: it fails with NO_ANSWER after five seconds of fake time, and
  // later calls succeed at once again.
  const keepSilent = (call: keyof typeof phone) =>
    phone[call].mockReturnValueOnce(new Promise((_, reject) => setTimeout(() => reject(NO_ANSWER), 5000)));

  beforeEach(() => {
    vi.useFakeTimers();
    pickUpPhone('android');
    const advertisements = { startAdvertisementWatcher: phone.start, stopAdvertisementWatcher: phone.stop };
    // BeaconScanner is not replaced here, so its own handling of the silent phone is tested along
    // with the loan.
    TestBed.configureTestingModule({
      providers: [
        { provide: BluetoothAdvertisementService, useValue: advertisements },
        { provide: ScanService, useValue: {} },
      ],
    });
  });
  afterEach(() => {
    vi.useRealTimers();
    putPhoneAway();
  });

  it.each([
    { what: 'rests after his logout when nobody else logs in', wasScanning: true, silent: 'stop', hasNext: false },
    { what: 'works after his logout for the next guard', wasScanning: false, silent: 'start', hasNext: true },
  ] as const)('$what', async ({ wasScanning, silent, hasNext }) => {
    const scanner = TestBed.inject(BeaconScanner);
    const loan = TestBed.inject(BeaconLoan);
    if (wasScanning) await scanner.startListening({ beacons: [] });
    // Comes after the first start, so that the silence hits a call made for the loan and not the
    // preparation.
    keepSilent(silent);
    void loan.begin();
    // One of the five silent seconds has passed, so the logout falls into a step that is still
    // waiting.
    await vi.advanceTimersByTimeAsync(1000);
    for (const hook of ['LOGOUT', 'RESET_APP'] as const) TestBed.inject(HookService).execute(hook);
    // The screen is left after the login has ended, so the loan must give nothing back to whoever
    // comes next.
    void loan.end();
    if (hasNext) void scanner.startListening({ beacons: [] });
    // Far longer than the silence of five seconds, so the waiting steps have had their turn by
    // now.
    await vi.advanceTimersByTimeAsync(60_000);
    // Scanning has to depend on the next guard alone: off after the logout if nobody follows,
    // although it was on before, and on if somebody does.
    expect(scanner.bScanActive).toBe(hasNext);
  });

  it('is given back by his walk before he sets beacons up', async () => {
    const scanner = TestBed.inject(BeaconScanner);
    await scanner.startListening({ beacons: [] });
    keepSilent('start');
    // The walk's start gets no answer at first, and the function it returns is called while that
    // start is still open.
    const giveBack = TestBed.inject(TourBeacons).borrow([new Beacon({ mac: 'C4:01' })], () => undefined);
    await vi.advanceTimersByTimeAsync(1000);
    giveBack(false);
    // Asked for right after the walk's return, so the two have to be worked off one after the
    // other for the scanner to end up with the supervisor.
    void TestBed.inject(BeaconLoan).begin();
    await vi.advanceTimersByTimeAsync(60_000);
    expect([scanner.bScanActive, scanner.bLocal]).toEqual([true, false]);
  });
});
