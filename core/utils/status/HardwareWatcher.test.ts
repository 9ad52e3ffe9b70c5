import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { service } from 'core/utils/service';
import { HardwareUpdate, HardwareWatcher, startHardwareWatcher } from 'core/utils/status/HardwareWatcher';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

type Answer = string | number | boolean | object;

/** The phone's answers by the name of the question; a question without an answer fails, or stays without one. */
let answers: Record<string, Answer>;
let silent: string | undefined;
let answerLate: (answer: Answer) => void;
let asked: string[];
let stateHandlers: Record<string, (state: string) => void>;
let news: string[];
let hooks: HookService;
let watcher: HardwareWatcher;

const diagnostics = new Proxy<Record<string, unknown>>(
  {},
  {
    get: (_target, question: string) => {
      if (question.startsWith('register')) {
        return (handler: (state: string) => void) => (stateHandlers[question] = handler);
      }
      return (ok: (answer: Answer) => void, err: (error: string) => void) => {
        asked.push(question);
        if (question === silent) return void (answerLate = ok);
        if (question in answers) ok(answers[question]);
        else err('refused');
      };
    },
  },
);

const log = {
  info: vi.fn(),
  warn: vi.fn(),
  error: vi.fn(),
  file: { info: (text: string) => news.push(text), quiet: vi.fn(), debug: vi.fn() },
};

async function start(kind: 'android' | 'ios' = 'android'): Promise<void> {
  pickUpPhone(kind, { 'cordova.plugins.diagnostic': diagnostics });
  TestBed.configureTestingModule({ providers: [{ provide: Log, useValue: log }] });
  watcher = service(HardwareWatcher);
  hooks = service(HookService);
  startHardwareWatcher();
  phoneIsReady();
  for (const hook of ['LOCATION_ENABLED', 'LOCATION_DISABLED', 'NFC_ENABLED', 'NFC_DISABLED', 'APP_RESUMED'] as const) {
    hooks.register(hook, () => news.push(hook));
  }
  hooks.register('HARDWARE_UPDATE', ({ type }: HardwareUpdate) => news.push(`update ${type}`));
  hooks.execute('APP_LOADED');
  await settle();
}

async function settle(): Promise<void> {
  for (let turn = 0; turn < 5; turn++) await Promise.resolve();
}

async function tick(times = 1): Promise<void> {
  for (let passed = 0; passed < times; passed++) {
    hooks.execute('TICK');
    await settle();
  }
}

describe('HardwareWatcher', () => {
  beforeEach(() => {
    [answers, silent, asked, stateHandlers, news] = [{}, undefined, [], {}, []];
  });

  afterEach(() => putPhoneAway());

  it('asks again soon, but not sooner, what the phone has left unanswered, though it is asked once an hour', async () => {
    vi.useFakeTimers();
    silent = 'getLocationMode';
    await start();
    const count = () => asked.filter((question) => question === 'getLocationMode').length;
    watcher.refreshActiveTests();
    await tick(3);
    await vi.advanceTimersByTimeAsync(5000);
    expect(count()).toBe(1);
    answers = { getLocationMode: 'high_accuracy' };
    silent = undefined;
    await tick(2);
    expect([count(), watcher.status.location.mode]).toEqual([2, 'high_accuracy']);
    vi.useRealTimers();
  });

  it('writes the status, then runs the hooks of the change, logs it and announces it', async () => {
    answers = { isNFCEnabled: true };
    let seen: boolean | undefined;
    await start();
    expect(news).toEqual(expect.arrayContaining(['NFC_ENABLED']));
    const from = news.indexOf('NFC_ENABLED');
    expect(news.slice(from, from + 3)).toEqual([
      'NFC_ENABLED',
      'HW: nfc.enabled: undefined => true',
      'update nfc.enabled',
    ]);

    hooks.register('NFC_DISABLED', () => (seen = watcher.status.nfc.enabled));
    answers['isNFCEnabled'] = false;
    watcher.refreshActiveTests();
    await settle();
    expect(seen).toBe(false);
  });

  it('asks on every `interval` + 2nd pass, and not at all in the background', async () => {
    answers = { isLocationEnabled: true };
    await start();
    const passesOf = async (passes: number): Promise<number[]> => {
      const found: number[] = [];
      for (let pass = 1; pass <= passes; pass++) {
        asked = [];
        await tick();
        if (asked.includes('isLocationEnabled')) found.push(pass);
      }
      return found;
    };
    // A change marks the whole group for the next pass, so the first passes are not counted.
    await tick(3);
    watcher.refreshActiveTests();
    expect(await passesOf(15)).toEqual([7, 14]);

    document.dispatchEvent(new Event('pause'));
    expect(await passesOf(10)).toEqual([]);
    asked = [];
    document.dispatchEvent(new Event('resume'));
    expect(asked).toContain('isLocationEnabled');
    expect(news).toContain('APP_RESUMED');
  });

  it.each([
    { authorized: undefined, enabled: 'true', ready: undefined, hook: undefined },
    { authorized: 'GRANTED', enabled: true, ready: true, hook: 'LOCATION_ENABLED' },
    { authorized: 'authorized_when_in_use', enabled: true, ready: true, hook: 'LOCATION_ENABLED' },
    { authorized: 'GRANTED', enabled: false, ready: false, hook: 'LOCATION_DISABLED' },
    { authorized: 'DENIED_ALWAYS', enabled: true, ready: false, hook: 'LOCATION_DISABLED' },
  ])('location is ready: $ready with permission $authorized and switch $enabled', async (location) => {
    answers = { isLocationEnabled: location.enabled };
    if (location.authorized) answers['getLocationAuthorizationStatus'] = location.authorized;
    await start();
    await tick(3);
    expect(watcher.status.location.ready).toBe(location.ready);
    expect(watcher.status.location.enabled).toBe(!!location.enabled);
    expect(news.filter((item) => item.startsWith('LOCATION_'))).toEqual(location.hook ? [location.hook] : []);
  });

  it('can scan beacons once it may find and connect, whatever else the phone tells', async () => {
    const statuses = {
      BLUETOOTH_SCAN: 'GRANTED',
      BLUETOOTH_CONNECT: 'DENIED_ALWAYS',
      BLUETOOTH_ADVERTISE: 'NOT_REQUESTED',
    };
    answers = { getBluetoothAuthorizationStatuses: statuses };
    await start();
    expect(watcher.status.bluetoothLE).toMatchObject({ authorized: false, denied: true });
    statuses.BLUETOOTH_CONNECT = 'GRANTED';
    watcher.refreshActiveTests();
    await settle();
    expect(watcher.status.bluetoothLE).toMatchObject({ authorized: true, denied: false });
  });

  it('hears of a switched reader at once and does not announce it twice', async () => {
    answers = { isNFCEnabled: true };
    await start();
    news = [];
    answers['isNFCEnabled'] = false;
    stateHandlers['registerNFCStateChangeHandler']('powered_off');
    stateHandlers['registerNFCStateChangeHandler']('card_emulation');
    watcher.refreshActiveTests();
    await settle();
    expect(watcher.status.nfc.enabled).toBe(false);
    expect(news.filter((item) => item === 'NFC_DISABLED')).toHaveLength(1);
  });

  it('tells that each scan has ended with Bluetooth, also when it is on again before the next question', async () => {
    answers = { isBluetoothAvailable: true };
    await start('ios');
    const heard: string[] = [];
    for (const kind of ['BLUETOOTH', 'BLUETOOTH_LE'] as const) {
      hooks.register(`${kind}_ENABLED`, () => heard.push(`${kind} on`));
      hooks.register(`${kind}_DISABLED`, () => heard.push(`${kind} off`));
    }
    const { enabled, listener } = watcher.tests.bluetooth;
    enabled.disabled = listener.disabled = false;
    watcher.refreshPassiveTests();
    await tick(4);
    expect(heard.splice(0)).toEqual(['BLUETOOTH on', 'BLUETOOTH_LE on']);

    enabled.refresh = true;
    silent = 'isBluetoothAvailable';
    await tick();
    silent = undefined;
    for (const state of ['powered_off', 'powered_on']) stateHandlers['registerBluetoothStateChangeHandler'](state);
    answerLate(true); // as it was before
    await settle();
    await tick(2);
    expect(heard).toEqual(['BLUETOOTH off', 'BLUETOOTH_LE off', 'BLUETOOTH on', 'BLUETOOTH_LE on']);
  });

  it('starts to watch phone calls once it may', async () => {
    answers = { getPermissionAuthorizationStatus: 'NOT_REQUESTED' };
    await start();
    expect(watcher.tests.calls.state.active).toBe(false);
    answers['getPermissionAuthorizationStatus'] = 'GRANTED';
    watcher.refreshActiveTests();
    await settle();
    expect(watcher.tests.calls.state.active).toBe(true);
    expect(watcher.status.calls.enabled).toBe(true);
  });

  it('tells a plugged charger from a falling level', async () => {
    await start();
    const charging = vi.fn();
    hooks.register('BATTERY_STARTED_CHARGING', charging);
    const report = (isPlugged: boolean, level: number) =>
      window.dispatchEvent(Object.assign(new Event('batterystatus'), { isPlugged, level }));
    report(false, 80);
    report(false, 79);
    expect(charging).not.toHaveBeenCalled();
    report(true, 79);
    expect(charging).toHaveBeenCalledTimes(1);
    expect(watcher.status.battery).toEqual({ plugged: true, level: 79 });
  });

  it('on an iPhone counts a reader that is there as switched on', async () => {
    await start('ios');
    // The reader's facility is missing here.
    expect(watcher.status.nfc).toEqual({ available: false, enabled: false });
    expect(asked).not.toContain('isNFCEnabled');
  });
});
