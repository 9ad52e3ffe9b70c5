/*
 * Drives the watcher and its groups on a fake Android phone with fake timers. A test changes
 * `phone`, runs the `TICK` hook and then compares two results: the groups left in `failedGroups`,
 * and the values that `onChange` has pushed into `told`. `start` has to come first, since the
 * watcher listens to `TICK` only after its delay.
 */
import { TestBed } from '@angular/core/testing';
import { BootstrapPluginWatcher } from 'core/utils/bootstrap/setup/BootstrapPluginWatcher';
import { Dependency } from 'core/utils/bootstrap/setup/Dependency';
import { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';
import { HookService } from 'core/utils/HookService';
import type { ModalOptions } from 'core/utils/modal/ModalOptions';
import { ModalService } from 'core/utils/modal/ModalService';
import { pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { SETUP_NOTICE } from 'core/utils/tokens/SETUP_NOTICE';

/** The phone, as the checks find it. */
let phone: Record<string, boolean>;
/**
 * Reads `phone` at the time of the check, so a test may replace the whole record. A missing name
 * gives undefined, which is not met. A `check` in `options` takes the place of this one.
 */
const needs = (name: string, options: Partial<Dependency> = {}) =>
  new Dependency({ watch: true, check: () => phone[name], ...options });
const group = (name: string, ...dependencies: Dependency[]) => new DependencyGroup({ name, dependencies });

describe('the watch over the set-up of the phone', () => {
  let told: boolean[];
  // A pass awaits its checks even when they answer at once, so the zero advance lets it finish
  // before the test looks.
  const tick = async () => {
    TestBed.inject(HookService).execute('TICK');
    await vi.advanceTimersByTimeAsync(0);
  };
  const start = async (groups: DependencyGroup[]) => {
    const watcher = new BootstrapPluginWatcher(groups);
    watcher.start({ onChange: (allPass) => told.push(allPass) });
    await vi.advanceTimersByTimeAsync(100);
    return watcher;
  };
  const failing = ({ failedGroups }: BootstrapPluginWatcher) => failedGroups.map(({ name }) => name);

  beforeEach(() => {
    vi.useFakeTimers();
    pickUpPhone('android');
    phone = {};
    told = [];
  });
  afterEach(() => {
    vi.useRealTimers();
    putPhoneAway();
  });

  it('tells first of all, and then whenever another number of groups fails', async () => {
    const watcher = await start([group('nfc', needs('nfc')), group('location', needs('gps'), needs('permission'))]);
    expect([failing(watcher), told]).toEqual([['nfc', 'location'], [false]]);

    phone['nfc'] = phone['gps'] = true;
    await tick();
    expect([failing(watcher), told]).toEqual([['location'], [false, false]]);
    // `nfc` fails anew while `location` recovers: the count stays 1, so `failedGroups` changes but
    // `onChange` is not called.
    phone['nfc'] = false;
    phone['permission'] = true;
    await tick(); // one more, one less
    expect([failing(watcher), told]).toEqual([['nfc'], [false, false]]);
    phone['nfc'] = true;
    await tick();
    expect(told).toEqual([false, false, true]);

    // The hook stops the watcher, so the failure set next goes unseen and the list of the last
    // pass stays.
    TestBed.inject(HookService).execute('RESET_APP');
    phone['nfc'] = false;
    await tick();
    expect(failing(watcher)).toEqual([]);
  });

  it('asks a slow phone again only once it has answered, and tells nobody after the logout', async () => {
    const answers: ((passes: boolean) => void)[] = [];
    const slow = needs('', { check: () => new Promise<boolean>((resolve) => answers.push(resolve)) });
    await start([group('location', slow)]);
    const answer = async (passes: boolean) => {
      // While a question is open, three more ticks add no second one.
      for (let second = 0; second < 3; second++) await tick();
      expect(answers).toHaveLength(1);
      answers.pop()!(passes);
      await vi.advanceTimersByTimeAsync(0);
      // Starts the next pass, whose question is the one that the next call of `answer` finds.
      await tick();
    };
    await answer(false);
    await answer(true);
    expect(told).toEqual([false, true]);
    TestBed.inject(HookService).execute('RESET_APP');
    await answer(false); // the next user need not know
    expect(told).toEqual([false, true]);
  });

  it('what is not watched blocks its group for good; what cannot change is checked once; other phones do not count', async () => {
    const check = vi.fn(() => true);
    const beacons = group('beacons', needs('bluetoothLE', { watch: false }), needs('bluetooth'));
    const nfc = group('nfc', needs('', { check, skipOnResolve: true }), needs('', { iosOnly: true }));
    const watcher = await start([beacons, nfc]);
    // Both conditions of `beacons` would be met now, yet the first pass has set `blocked`, and
    // `isMet` then answers false without asking.
    phone = { bluetoothLE: true, bluetooth: true };
    await tick();
    expect(failing(watcher)).toEqual(['beacons']);
    expect(check).toHaveBeenCalledTimes(1);
  });

  it('shows one notice of what fails, until the user closes it, nothing fails any more, or the watch ends', async () => {
    const open: ModalOptions[] = [];
    // Runs `fnOnClose` as well, because the watcher resets `hasNotice` there and would open no
    // second notice without it.
    const close = () => open.splice(0).forEach((notice) => notice.fnOnClose?.());
    const create = (notice: ModalOptions) => open.push(notice);
    TestBed.configureTestingModule({
      providers: [
        { provide: ModalService, useValue: { create, close } },
        { provide: SETUP_NOTICE, useValue: class {} },
      ],
    });
    const watcher = await start([group('nfc', needs('nfc')), group('location', needs('gps'))]);
    const onClose = vi.fn();
    watcher.notifyUser('beacons');
    expect(open).toEqual([]);
    for (let time = 0; time < 2; time++) watcher.notifyUser('location', onClose);
    expect(open.map(({ scopeParams }) => scopeParams)).toEqual([{ watcher, groupFilter: 'location' }]);
    // `nfc` still fails, but the filter looks at `location` alone, so the next call closes the
    // notice and `onClose` runs once.
    phone = { gps: true };
    await tick();
    watcher.notifyUser('location');
    expect([open.length, onClose.mock.calls.length]).toEqual([0, 1]);
    watcher.notifyUser();
    expect(open).toHaveLength(1);
    watcher.stop();
    expect(open).toEqual([]);
  });

  it('a check that fails hides none of the others, and tells nothing new about its own condition', async () => {
    const asked = (name: string) => () => {
      if (phone['broken']) throw new Error('The plugin is broken');
      return phone[name];
    };
    const reader = group('nfc', needs('', { check: asked('nfc') }));
    const beacons = group('beacons', needs('', { check: asked('bluetoothLE'), watch: false }), needs('bluetooth'));
    // Thrown when `beacons` begins to fail. `notifications` comes after it and must still be
    // checked.
    beacons.onChange = () => {
      throw new Error('A screen is broken');
    };
    phone = { bluetoothLE: true, bluetooth: true, notices: true };
    const watcher = await start([reader, beacons, group('notifications', needs('notices'))]);
    expect(failing(watcher)).toEqual(['nfc']);
    // `nfc` was failing and stays so. In `beacons` the condition that throws is passed over, and
    // the group fails by `bluetooth`, which is missing from the record.
    phone = { broken: true };
    await tick();
    expect(failing(watcher)).toEqual(['nfc', 'beacons', 'notifications']);
    // `beacons` recovers: its unwatched condition threw instead of answering, so the group was not
    // blocked.
    phone = { nfc: true, bluetoothLE: true, bluetooth: true };
    await tick();
    expect(failing(watcher)).toEqual(['notifications']);
  });
});
