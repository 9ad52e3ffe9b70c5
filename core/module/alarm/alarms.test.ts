import { clock } from 'phone/testing/clock';
import { runInInjectionContext } from '@angular/core';
import { AlarmCheckController } from 'core/module/alarm/loginCheck/AlarmCheckController';
import {
  arrives,
  atServer,
  confirm,
  goOnDuty,
  hears,
  hooks,
  injector,
  LONE_GUARD,
  network,
  phone,
  popup,
  server,
  siren,
  sleep,
  tap,
  TIME_ALARM,
  title,
  touch,
  useLoneWorker,
  WARNING,
} from 'core/module/alarm/testing/loneWorker';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { StateService } from 'core/utils/navigation/StateService';
import { FullAttention } from 'core/utils/screen/FullAttention';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';

useLoneWorker();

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
    ['there is no network', () => (network.isOnline = false)],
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
    network.isOnline = false;
    tap();
    await clock.pass('31 min');
    expect(await siren()).toBe(true);
    network.isOnline = true;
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

  it('is not called for ever, but can still read it, and hears the next warning', async () => {
    await expire();
    await clock.pass('10 min');
    hooks().execute('RESET_APP');
    await sleep('6 min');
    const calls = async () => [await isWarned(), phone.isKeptRunning, service(FullAttention).hasLitTheScreen()];
    service(FullAttention).hasLitTheScreen(); // it goes dark again
    expect(await calls()).toEqual([false, false, false]);
    hooks().execute('RESET_APP');
    expect(await calls()).toEqual([false, false, false]);
    expect(popup()?.settings.template).toMatch(/no longer protected/);
    await goOnDuty();
    await expire();
    expect(await isWarned()).toBe(true);
  });

  it('can read why his login fails, and is still warned', async () => {
    await expire();
    const warning = title();
    hooks().execute('LOGIN_STARTED');
    void service(PopupService).create({ isAlert: true, titleI18n: 'LOGIN_FAILED' });
    expect([title(), await isWarned()]).toEqual(['Login failed', true]);
    tap();
    expect([title(), await isWarned()]).toEqual([warning, true]);
    tap();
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
