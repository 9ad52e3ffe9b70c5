import { clock } from 'phone/testing/clock';
import { awake } from 'phone/bridge/page';
import { Injector, NgZone, ɵINJECTOR_SCOPE, ɵNoopNgZone, runInInjectionContext } from '@angular/core';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import { startAlarms } from 'core/module/alarm/AlarmManager';
import { AlarmCheckController } from 'core/module/alarm/loginCheck/AlarmCheckController';
import { AlarmPhone } from 'core/module/alarm/testing/AlarmPhone';
import { TimeAlarm } from 'core/module/alarm/timeAlarm/TimeAlarm';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { startServerEvents } from 'core/module/notifications/serverNotices';
import { User } from 'core/module/user/User';
import { UserSessionStorage } from 'core/module/user/UserSessionStorage';
import { registerDataClasses } from 'core/start/models';
import { serviceTokens } from 'core/start/tokens';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { Screens } from 'core/utils/navigation/Screens';
import { StateService } from 'core/utils/navigation/StateService';
import { startBackgroundMode } from 'core/utils/phone/BackgroundModeService';
import { Platform } from 'core/utils/platform/Platform';
import { PopupHandle } from 'core/utils/popup/PopupHandle';
import { PopupService } from 'core/utils/popup/PopupService';
import { FullAttention } from 'core/utils/screen/FullAttention';
import { service, useInjector } from 'core/utils/service';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { testStorage } from 'core/utils/storage/testing/storage';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { registerSyncStores } from 'core/utils/sync/syncStores';
import { startSyncService } from 'core/utils/sync/SyncService';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { restartHeartbeatOnReset } from 'core/utils/timer/NativeTimerService';

/** Works alone at night: 30 minutes until the time alarm, a warning one minute before, 5 for the connection. */
const LONE_GUARD = 103;
const send = globalThis.fetch;
const PATIENCE = { timeout: 60_000, interval: 20 };

let server: DevServer;
let phone: AlarmPhone;
let injector: Injector;
let isOnline = true;

const hooks = () => service(HookService);
const touch = () => hooks().execute('SCREEN_TOUCHED');
const popup = (): PopupHandle | undefined => service(PopupService).open.at(-1);
const title = () => popup()?.settings.subTitle ?? popup()?.settings.title;
const tap = () => {
  touch();
  popup()!.tap(popup()!.buttons[0], new Event('click'));
};
const confirm = async () => {
  server.raiseEvent('alarm:confirmed');
  await clock.pass('1 s');
};
const hears = async (sound: string) => {
  const before = phone.played.length;
  await clock.pass('4 s');
  return phone.played.slice(before).includes(sound);
};
const siren = () => hears('alarm');
/** The databases of the phone take their real time, while the clock runs fast. */
const arrives = (kind: string) => vi.waitFor(() => expect(atServer()).toContain(kind), PATIENCE);
const atServer = () => {
  server.timeAlarms.checkAll();
  return server.company.alarms.map(({ kind }) => kind);
};
const TIME_ALARM = 'Lone worker protection alarm triggered';
const WARNING = 'Warning';

/** The system gives the app no time, and then all that has waited comes at once. */
const sleep = async (span: Parameters<typeof clock.pass>[0]) => {
  awake.close();
  await clock.pass(span);
  awake.open();
  await clock.pass('1 s');
};

/** The guard logs in. */
async function goOnDuty(): Promise<void> {
  await service(StateService).go('START', null, { fast: true });
  service(TokenSessionStorage).setToken(server.sessions.open(LONE_GUARD));
  void service(UserSessionStorage).set(new User({ id: LONE_GUARD }));
  server.timeAlarms.noteActivity(LONE_GUARD, server.now());
  await service(DeviceDAO).loadSettings();
  hooks().execute('LOGIN_VALID');
  hooks().execute('LOGIN_COMPLETE');
  await clock.pass('1 s');
}

beforeAll(async () => {
  localStorage.clear();
  registerDataClasses();
  registerSyncStores();
  phone = new AlarmPhone();
  pickUpPhone('android', phone.facilities());
  server = await createServer({ clock });
  // One app for all shifts, as on a real phone.
  const user = () => new User({ id: LONE_GUARD });
  const root = [
    { provide: ɵINJECTOR_SCOPE, useValue: 'root' },
    { provide: NgZone, useClass: ɵNoopNgZone },
  ];
  injector = Injector.create({ providers: [...root, ...serviceTokens, ...testStorage({ user })] });
  useInjector(injector);
  Object.assign(service(Config).stage, { api: `${await server.listen()}/api/` });
  vi.stubGlobal('fetch', async (...call: Parameters<typeof fetch>) => {
    const reply = isOnline ? await send(...call) : undefined;
    await new Promise<void>((resolve) => awake.pass(resolve));
    if (!reply) throw new TypeError('Failed to fetch');
    return reply;
  });
  service(Platform);
  phoneIsReady();
  startSyncService();
  startBackgroundMode();
  service(Screens).register({ LOGIN: { component: class {} }, START: { component: class {} } });
  startAlarms();
  startServerEvents();
  restartHeartbeatOnReset();
  hooks().execute('RESET_APP');
  service(HardwareStatus).calls.enabled = true;
});

beforeEach(goOnDuty);

afterEach(async () => {
  isOnline = true;
  Object.assign(phone, { isVolumeKnown: true, canCall: true });
  for (const one of [...service(PopupService).open]) one.close();
  hooks().execute('BEFORE_LOGOUT');
  hooks().execute('LOGOUT');
  hooks().execute('RESET_APP');
  server.timeAlarms.end(LONE_GUARD);
  await clock.pass('1 min');
  for (const list of [phone.played, phone.called, server.company.alarms]) list.length = 0;
}, 60_000);

afterAll(async () => {
  vi.unstubAllGlobals();
  putPhoneAway();
  await server.close();
});

describe('A guard who lies at the foot of a staircase', () => {
  it('is warned, then called for, until the control centre has confirmed and he is back', async () => {
    await clock.pass('28 min');
    expect(title()).toBeUndefined();
    await clock.pass('90 s');
    expect(title()).toBe(WARNING);
    expect(phone.called).toEqual([]);
    await clock.pass('1 min');
    expect(title()).toBe(TIME_ALARM);
    expect(phone.called).toEqual(['+49 69 90009100']);
    expect(await siren()).toBe(true);
    expect(phone.volume).toBe(100);
    expect(atServer()).toEqual(['time']);

    tap();
    await clock.pass('10 s');
    expect(title()).toBe(TIME_ALARM);
    expect(await siren()).toBe(true);
    await confirm();
    expect(title()).toBeUndefined();
    expect(await siren()).toBe(false);
    await clock.pass('5 s');
    expect(phone.volume).toBe(20);
    // From now on he is protected again.
    await clock.pass('31 min');
    expect(title()).toBe(TIME_ALARM);
  });

  it.each<[string, () => unknown]>([
    ['there is no network', () => (isOnline = false)],
    ['the phone does not tell its volume', () => (phone.isVolumeKnown = false)],
    ['the phone refuses the call', () => (phone.canCall = false)],
    ['somebody has set the clock back', () => clock.turn('-1 h')],
    ['somebody has set the clock ahead', () => clock.turn('1 h')],
    [
      'another feature fails whenever an alarm is up',
      () =>
        hooks().register('ALARM', () => {
          throw new Error('A fault');
        }),
    ],
  ])('is heard although %s', async (_what, breakIt) => {
    await clock.pass('5 min');
    breakIt();
    await clock.pass('26 min');
    expect(phone.played).toContain('alarm');
    expect(title()).toMatch(/alarm triggered/i);
    expect(await siren()).toBe(true);
    expect(phone.volume).toBe(100);
  });

  it('is heard of a second time, though the first alarm was ended without a connection', async () => {
    await clock.pass('31 min');
    await confirm();
    isOnline = false;
    tap();
    await clock.pass('31 min');
    expect(await siren()).toBe(true);
    isOnline = true;
    await arrives('manual');
    await confirm();
    tap();
    await clock.pass('1 s');
    expect(title()).toBeUndefined();
  });

  it('is missed by the server when he has fallen while he tried out his alarm', async () => {
    hooks().execute('BEFORE_LOGOUT');
    const test = runInInjectionContext(injector, () => new AlarmCheckController());
    test.beforeEnter();
    for (let minutes = 0; minutes < 45; minutes += 9) {
      await clock.pass('9 min');
      touch();
    }
    expect(atServer()).toEqual([]);
    await clock.pass('41 min');
    expect(atServer()).toEqual(['time']);
    test.beforeLeave();
  });

  it('is still heard when his session ends, and whoever finds him can end the siren', async () => {
    await clock.pass('31 min');
    hooks().execute('BEFORE_LOGOUT');
    hooks().execute('RESET_APP');
    expect(await siren()).toBe(true);
    tap();
    await clock.pass('1 s');
  });
});

describe('A guard whose session the server ends', () => {
  /** The phone hears of it with whatever it asks next. */
  const expire = async () => {
    server.expireTokens();
    await expect(service(DeviceDAO).loadSettings()).rejects.toMatchObject({ sessionExpired: true });
    await clock.pass('1 s');
  };
  const isWarned = () => hears('connection_lost');

  it('hears in his pocket that he is not protected any more, until he has answered', async () => {
    await clock.pass('5 min');
    await expire();
    expect(service(StateService).is('LOGIN')).toBe(true);
    expect(popup()?.settings.template).toMatch(/no longer protected/);
    expect([await isWarned(), phone.isKeptRunning]).toEqual([true, true]);
    hooks().execute('RESET_APP');
    await clock.pass('1 min');
    expect([await isWarned(), phone.isKeptRunning, service(FullAttention).hasLitTheScreen()]).toEqual([
      true,
      true,
      true,
    ]);
    tap();
    await clock.pass('1 s');
    expect([title(), await isWarned(), phone.isKeptRunning]).toEqual([undefined, false, false]);
  });

  it('hears nothing more of it when he has logged in', async () => {
    await expire();
    expect(await isWarned()).toBe(true);
    await goOnDuty();
    expect([title(), await isWarned(), phone.isKeptRunning]).toEqual([undefined, false, true]);
  });

  it('hears his alarm first', async () => {
    await clock.pass('31 min');
    await expire();
    expect(title()).toBe(TIME_ALARM);
    expect(await siren()).toBe(true);
    tap();
    await clock.pass('1 s');
    expect(popup()?.settings.template).toMatch(/no longer protected/);
    expect([await siren(), await isWarned(), phone.isKeptRunning]).toEqual([false, true, true]);
  });

  it('is only told why, when he was about to log out', async () => {
    hooks().execute('BEFORE_LOGOUT');
    await expire();
    expect(title()).toMatch(/automatically logged out/);
    expect([popup()?.settings.template, await isWarned()]).toEqual([undefined, false]);
  });

  it('is only told why, when no alarm protected him', async () => {
    const settings = server.company.settingsOf(LONE_GUARD);
    const { alarmprofile } = settings;
    settings.alarmprofile = { alertButton: false, alarmPhone: '+49 69 90009100' };
    await goOnDuty();
    settings.alarmprofile = alarmprofile;
    await expire();
    expect(title()).toMatch(/automatically logged out/);
    expect([popup()?.settings.template, await isWarned()]).toEqual([undefined, false]);
  });
});

describe('The time alarm counts from the last sign of life', () => {
  it('although somebody sets the clock back while the sign waits for the network', async () => {
    await clock.pass('10 min');
    isOnline = false;
    touch();
    await clock.pass('3 min');
    clock.turn('-1 h');
    isOnline = true;
    await clock.pass('25 min');
    expect(title()).toBeUndefined();
    await clock.pass('3 min');
    expect(title()).toBe(TIME_ALARM);
    expect(atServer()).toEqual(['time']);
  });

  it('although the phone has slept before it read the answer', async () => {
    await clock.pass('10 min');
    server.fail({ kind: 'delay', ms: 2000, route: 'notifications/app', times: 1 });
    touch();
    await clock.pass('1 s');
    await sleep('25 min');
    await clock.pass('20 s');
    expect(title()).toBeUndefined();
    await clock.pass('6 min');
    expect(title()).toBe(TIME_ALARM);
  });

  it('although the app has started anew by itself', async () => {
    await clock.pass('20 min');
    hooks().execute('LOGIN_COMPLETE', { sessionRestored: true });
    await clock.pass('11 min');
    expect(title()).toBe(TIME_ALARM);
  });

  it.each([
    ['was set back', false],
    ['was an hour back for a moment', true],
  ])('although the clock %s before the app started anew', async (_what, isPutRight) => {
    await clock.pass('20 min');
    clock.turn('-1 h');
    await clock.pass('2 s');
    if (isPutRight) clock.turn('1 h');
    await clock.pass('2 s');
    hooks().execute('LOGIN_COMPLETE', { sessionRestored: true });
    await clock.pass('8 min');
    expect(title()).toBeUndefined();
    await clock.pass('3 min');
    if (!isPutRight) clock.turn('1 h');
    expect(title()).toBe(TIME_ALARM);
  });

  it('and asks the guard when nobody knows how old that is', async () => {
    await clock.pass('20 min');
    clock.turn('-1 h');
    hooks().execute('LOGIN_COMPLETE', { sessionRestored: true });
    await clock.pass('5 s');
    expect(title()).toBe(WARNING);
    tap();
    await clock.pass('2 min');
    clock.turn('1 h');
    expect([title(), phone.played.includes('alarm')]).toEqual([undefined, false]);
  });

  it.each([
    ['after the warning was due, without a connection', 28_000, false],
    ['a moment before the time alarm would have gone off', 88_200, true],
  ])('that ended another alarm, %s', async (_what, ms, isThere) => {
    await clock.pass('1650 s');
    phone.sosKey!();
    await clock.pass('1 min');
    await confirm();
    isOnline = isThere;
    await clock.pass(ms);
    tap();
    await clock.pass('70 s');
    expect([await siren(), title() === TIME_ALARM]).toEqual([false, false]);
  });

  it('also when the control centre has ended an alarm long after he had answered it', async () => {
    phone.sosKey!();
    await clock.pass('1 min');
    tap();
    await clock.pass('20 min');
    await confirm();
    expect(title()).toBeUndefined();
    await clock.pass('10 min');
    expect(title()).toBe(TIME_ALARM);
  });

  it('and leaves him time to answer when the control centre has ended an alarm just before it is over', async () => {
    await clock.pass('31 min');
    tap();
    await clock.pass('1785 s');
    await confirm();
    expect(title()).toBe(WARNING);
    await clock.pass('20 s');
    tap();
    await clock.pass('10 s');
    expect([title(), atServer()]).toEqual([undefined, ['time']]); // the first one
  });

  it('and not from the alarm that the phone has reported by itself', async () => {
    isOnline = false;
    hooks().execute('LOGIN_COMPLETE', { sessionRestored: true });
    await clock.pass('1 s');
    phone.sosKey!();
    await clock.pass('1 min');
    tap();
    await clock.pass('35 min');
    isOnline = true;
    await clock.pass('10 s');
    await confirm();
    await clock.pass('40 s');
    expect(title()).toBe(TIME_ALARM);
  });

  it('that ended an alarm, although the server does not answer', async () => {
    await clock.pass('31 min');
    const recover = server.fail({ kind: 'internalError', route: 'notifications/app' });
    tap();
    await confirm();
    expect(title()).toBeUndefined();
    expect(service(TimeAlarm).oTimer).toBeDefined();
    recover();
  });

  it('which the server learns of soon after it has failed for minutes', async () => {
    await clock.pass('10 min');
    const recover = server.fail({ kind: 'internalError', route: 'notifications/app' });
    touch();
    await clock.pass('3 min');
    recover();
    await clock.pass('20 s');
    expect(server.now() - server.company.lastActivity[LONE_GUARD]).toBeLessThan(4 * 60_000);
  });
});

describe('The red key', () => {
  it('raises one alarm, which takes the place of an automatic one', async () => {
    await clock.pass('31 min');
    const end = vi.fn();
    hooks().register('ALARM_RESET', end);
    phone.sosKey!(4000);
    phone.sosKey!();
    phone.sosKey!();
    await clock.pass('2 s');
    expect(title()).toBe('Alarm executed');
    expect(service(PopupService).open).toHaveLength(1);
    expect(phone.called).toHaveLength(2);
    expect(end).not.toHaveBeenCalled();
    await confirm();
    tap();
    await clock.pass('1 s');
    expect(end).toHaveBeenCalledTimes(1);
    await arrives('manual');
    expect(atServer().sort()).toEqual(['manual', 'time']);
  });

  it('gets through seconds after the network is back, whatever the server has failed at before', async () => {
    isOnline = false;
    phone.sosKey!();
    await clock.pass('20 min');
    expect(await siren()).toBe(true);
    isOnline = true;
    server.fail({ kind: 'internalError', route: 'alarms', times: 2 });
    await arrives('manual');
  });
});

describe('A quiet shift', () => {
  it('of ten hours raises no alarm, on the phone or at the server', async () => {
    const alarm = vi.fn();
    hooks().register('ALARM', alarm);
    for (let minutes = 0; minutes < 600; minutes += 20) {
      // In a cellar for three minutes.
      isOnline = false;
      hooks().execute('CONNECTION_LOST');
      await clock.pass('3 min');
      isOnline = true;
      hooks().execute('CONNECTION_ESTABLISHED');
      await clock.pass('10 min');
      touch();
      await clock.pass('7 min');
    }
    expect(alarm).not.toHaveBeenCalled();
    expect(atServer()).toEqual([]);
  }, 600_000);

  it('is no shift in which only the phone is at work', async () => {
    for (let minutes = 0; minutes < 29; minutes++) {
      hooks().execute('CONNECTION_LOST');
      hooks().execute('CONNECTION_ESTABLISHED');
      await service(DeviceDAO).loadSettings(); // as after a push message
      await clock.pass('1 min');
    }
    await clock.pass('2 min');
    expect(title()).toBe(TIME_ALARM);
  });

  it('counts from his latest touch, though the answer to an older sign of life comes at the same moment', async () => {
    const answer = (timeOffset: number) =>
      hooks().execute('RESPONSE', { request: { options: { isNotification: true }, data: { timeOffset } } });
    await clock.pass('10 min');
    answer(4 * 60_000); // it had waited for the network
    answer(0);
    await clock.pass('27 min');
    expect(title()).toBeUndefined();
  });

  it('goes on while he does nothing but scan, but not while his phone lies at a tag', async () => {
    const scan = () => hooks().execute('NFC_SCAN', '04D10A01');
    for (let minutes = 0; minutes < 40; minutes += 10) {
      await clock.pass('10 min');
      scan();
    }
    await clock.pass('1 s');
    expect(title()).toBeUndefined();
    for (let seconds = 0; seconds < 31 * 60; seconds += 5) {
      scan();
      await clock.pass('5 s');
    }
    expect(title()).toBe(TIME_ALARM);
  });

  it.each([
    ['10 min', '25 min'],
    ['10 min', '1190 s'],
    ['1745 s', '54 s'],
    ['1745 s', '44 s'],
  ] as const)('goes on after a warning that nobody could answer: after %s the phone slept %s', async (before, span) => {
    await clock.pass(before);
    await sleep(span);
    await clock.pass('15 s'); // time to answer, also when it woke up just before the alarm
    expect(title()).toBe(WARNING);
    tap();
    await clock.pass('1 min');
    expect(title()).toBeUndefined();
    expect(phone.played).not.toContain('alarm');
  });

  it('goes on after a warning, when the guard answers and the server has heard it', async () => {
    await clock.pass('29 min');
    isOnline = false;
    await clock.pass('10 s');
    expect(title()).toBe(WARNING);
    tap();
    await clock.pass('10 s');
    expect(title()).toBe(WARNING);
    isOnline = true;
    await clock.pass('15 s');
    expect(title()).toBeUndefined();
    await clock.pass('20 min');
    expect(title()).toBeUndefined();
    expect(atServer()).toEqual([]);
  });
});

it('The function test goes by the position alone, not by whatever else the phone reports', () => {
  const test = runInInjectionContext(injector, () => new AlarmCheckController());
  test.beforeEnter();
  test.location.ready = true;
  const isOpenAfter = (type: string) => {
    test.expandGpsDetails = true;
    hooks().execute('HARDWARE_UPDATE', { type });
    return test.expandGpsDetails;
  };
  expect(['battery.level', 'location.ready'].map(isOpenAfter)).toEqual([true, false]);
  test.beforeLeave();
});

it('The connection alarm goes off when nobody could be reached for five minutes', async () => {
  isOnline = false;
  hooks().execute('CONNECTION_LOST');
  await clock.pass('40 s');
  expect(title()).toBe('Internet connection lost');
  await clock.pass('5 min');
  expect(title()).toBe('Technical alarm triggered');
});

it('The warning of a lost connection ends with the loss, also when another alarm has come between', async () => {
  isOnline = false;
  hooks().execute('CONNECTION_LOST');
  await clock.pass('40 s');
  phone.sosKey!();
  await clock.pass('6 min');
  expect(title()).toBe('Alarm executed');
  popup()!.close();
  await clock.pass('1 min');
  expect(title()).toBe('Internet connection lost');
  isOnline = true;
  await clock.pass('10 s');
  const isLitByAlarm = () => service(FullAttention).hasLitTheScreen();
  expect([title(), isLitByAlarm(), isLitByAlarm()]).toEqual([undefined, true, false]);
});

it('The connection alarm knows that the connection came back while the phone slept until the end', async () => {
  isOnline = false;
  hooks().execute('CONNECTION_LOST');
  await clock.pass('1 min');
  isOnline = true;
  await sleep('239 s');
  await clock.pass('1 min');
  expect([title(), phone.played.includes('alarm')]).toEqual([undefined, false]);
});

it.each([
  ['goes off after a sleep of the phone when the server does not answer', false, 'Technical alarm triggered'],
  ['knows that a sleep of the phone is no loss of the connection', true, undefined],
])('The connection alarm %s', async (_what, isThere, expected) => {
  await clock.pass('1 min');
  isOnline = isThere;
  await sleep('10 min');
  await clock.pass('1 min');
  expect(title()).toBe(expected);
});
