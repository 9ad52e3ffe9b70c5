/*
 * Checks that a walk gets the beacon scanner on loan and that the scanner is afterwards in the
 * mode it had before. Scanner, hooks and loans are the real ones; only the Bluetooth service is a
 * stub, whose start a test can make fail. Lending and giving back are asynchronous, so the tests
 * wait for pending work before they read the mode.
 */
import { TestBed } from '@angular/core/testing';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import { TourBeacons } from 'core/module/task/tour/TourBeacons';
import { BluetoothAdvertisementService } from 'core/utils/bluetooth/BluetoothAdvertisementService';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

const RAMP = new Beacon({ id: 1, mac: 'C4:01', classifier: 'C4:01', registered: true });

describe('The beacon scanner', () => {
  let passed: Beacon[];
  let bluetooth: () => Promise<void>;
  // A timer fires only after the promise callbacks that are already queued, so chains of resolved
  // promises have run through by then.
  const settled = () => new Promise((resolve) => setTimeout(resolve));
  const mode = () => {
    const { bScanActive, bLocal } = service(BeaconScanner);
    // Activity is asked first: `bLocal` tells something only while the scanner runs.
    return !bScanActive ? 'off' : bLocal ? 'tour' : 'global';
  };
  const hear = () => service(HookService).execute('BLUETOOTH_ADVERTISEMENT_UPDATED', RAMP);

  beforeEach(() => {
    pickUpPhone('android');
    [passed, bluetooth] = [[], () => Promise.resolve()];
    // The arrow function looks up `bluetooth` at each start, so a test can swap it after the
    // service was injected.
    const advertisements = { startAdvertisementWatcher: () => bluetooth(), stopAdvertisementWatcher: () => undefined };
    TestBed.configureTestingModule({
      providers: [{ provide: BluetoothAdvertisementService, useValue: advertisements }],
    });
  });
  afterEach(putPhoneAway);

  it.each([
    { before: 'global', beacons: [RAMP], during: 'tour' },
    { before: 'off', beacons: [RAMP], during: 'tour' },
    { before: 'global', beacons: [], during: 'off' },
    { before: 'off', beacons: [], during: 'off' },
  ])('that was $before is $during on tour, and $before again after it', async ({ before, beacons, during }) => {
    const scanner = service(BeaconScanner);
    if (before === 'global') await scanner.startListening({ beacons: [] });
    const giveBack = service(TourBeacons).borrow(beacons, (beacon) => passed.push(beacon));
    await settled();
    expect(mode()).toBe(during);
    hear();
    await settled();
    // One signal was sent, so the length of the list is also the expected count: 1 with the
    // beacon, 0 for a walk without any.
    expect(passed).toHaveLength(beacons.length);
    giveBack(false);
    await settled();
    expect(mode()).toBe(before);
    hear();
    await settled();
    // Still the same count after the second signal, because ending the walk has removed its hook.
    expect(passed).toHaveLength(beacons.length);
  });

  it('is given back once, also when the walk ends before it was there, or when Bluetooth refuses', async () => {
    await service(BeaconScanner).startListening({ beacons: [] });
    const stash = vi.spyOn(service(BeaconScanner), 'stashState');
    service(TourBeacons).borrow([RAMP], vi.fn())(false);
    const second = service(TourBeacons).borrow([RAMP], vi.fn());
    // Gives the second walk a single microtask before it ends, so that its lending may be under
    // way but has not settled.
    await Promise.resolve();
    second(false);
    await settled();
    expect(mode()).toBe('global');
    bluetooth = () => Promise.reject(new Error('Not enabled'));
    const third = service(TourBeacons).borrow([RAMP], vi.fn());
    // The start is refused only after the stash was made, so the return can still bring back the
    // old mode from it.
    await settled();
    expect(mode()).toBe('tour');
    third(false);
    await settled();
    expect(mode()).toBe('global');
    // Three walks but at most two stashes: one that ended before its turn must not stash.
    expect(stash.mock.calls.length).toBeLessThanOrEqual(2);
  });

  it('is lent and given back, also when it was just about to start', async () => {
    const scanner = service(BeaconScanner);
    await scanner.startListening({ beacons: [] });
    const stopped = vi.spyOn(service(BluetoothAdvertisementService), 'stopAdvertisementWatcher');
    // This one stop lasts until a timer fires, so the walk asks for the scanner while the restart
    // is still pending.
    stopped.mockReturnValueOnce(settled().then(() => undefined));
    void scanner.stopListening();
    void scanner.startListening({ beacons: [] }); // with a newer list
    await Promise.resolve();
    const giveBack = service(TourBeacons).borrow([RAMP], vi.fn());
    await vi.waitFor(() => expect(mode()).toBe('tour'));
    giveBack(false);
    await vi.waitFor(() => expect(mode()).toBe('global'));
  });

  it('does not go on for a user who has left', async () => {
    await service(BeaconScanner).startListening({ beacons: [] });
    const giveBack = service(TourBeacons).borrow([RAMP], vi.fn());
    await settled();
    // The session ends first and the walk is told so with `true`; the stash then stays unused, and
    // the mode is off instead of global.
    service(HookService).execute('RESET_APP');
    giveBack(true);
    await settled();
    expect(mode()).toBe('off');
  });
});
