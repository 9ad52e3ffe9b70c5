/*
 * Checks the alarms that do not depend on the guard's silence: the manual one of the SOS key and
 * the technical one for a lost connection, and how they get along with other popups, a sleeping
 * phone and a failing server. The tests switch `network.isOnline`, report key presses through
 * `phone.sosKey` and let the clock run. Setting `isOnline` only makes requests fail; a loss that
 * the app should notice at once is announced by the hook `CONNECTION_LOST`.
 */
import { clock } from 'phone/testing/clock';
import { runInInjectionContext } from '@angular/core';
import { AlarmCheckController } from 'core/module/alarm/loginCheck/AlarmCheckController';
import {
  arrives,
  atServer,
  confirm,
  hooks,
  injector,
  network,
  phone,
  popup,
  server,
  siren,
  sleep,
  tap,
  title,
  useLoneWorker,
} from 'core/module/alarm/testing/loneWorker';
import { PopupService } from 'core/utils/popup/PopupService';
import { FullAttention } from 'core/utils/screen/FullAttention';
import { service } from 'core/utils/service';

useLoneWorker();

describe('The red key', () => {
  it('raises one alarm, which takes the place of an automatic one', async () => {
    await clock.pass('31 min');
    const end = vi.fn();
    hooks().register('ALARM_RESET', end);
    // With a number the key is still held and only the warning shows; without one it raises the
    // alarm. The second report without a number must not open another popup.
    phone.sosKey!(4000);
    phone.sosKey!();
    phone.sosKey!();
    await clock.pass('2 s');
    expect(title()).toBe('Alarm executed');
    expect(service(PopupService).open).toHaveLength(1);
    expect(phone.called).toHaveLength(2);
    // The time alarm was replaced, not ended: `ALARM_RESET` may come only once, after the
    // confirmation and the tap.
    expect(end).not.toHaveBeenCalled();
    await confirm();
    tap();
    await clock.pass('1 s');
    expect(end).toHaveBeenCalledTimes(1);
    await arrives('manual');
    expect(atServer().sort()).toEqual(['manual', 'time']);
  });

  it('gets through seconds after the network is back, whatever the server has failed at before', async () => {
    network.isOnline = false;
    phone.sosKey!();
    await clock.pass('20 min');
    expect(await siren()).toBe(true);
    network.isOnline = true;
    server.fail({ kind: 'internalError', route: 'alarms', times: 2 });
    await arrives('manual');
  });
});

it('The function test goes by the position alone, not by whatever else the phone reports', () => {
  const test = runInInjectionContext(injector, () => new AlarmCheckController());
  test.beforeEnter();
  test.location.ready = true;
  // Opens the details again before each event, so that each result shows what this event alone has
  // done: the battery leaves them open, the position closes them.
  const isOpenAfter = (type: string) => {
    test.expandGpsDetails = true;
    hooks().execute('HARDWARE_UPDATE', { type });
    return test.expandGpsDetails;
  };
  expect(['battery.level', 'location.ready'].map(isOpenAfter)).toEqual([true, false]);
  test.beforeLeave();
});

it('The connection alarm goes off when nobody could be reached for five minutes', async () => {
  network.isOnline = false;
  hooks().execute('CONNECTION_LOST');
  await clock.pass('40 s');
  expect(title()).toBe('Internet connection lost');
  // Together with the 40 s before, this is 340 s since the loss, beyond the limit of 300 s.
  await clock.pass('5 min');
  expect(title()).toBe('Technical alarm triggered');
});

it('The warning of a lost connection ends with the loss, also when another alarm has come between', async () => {
  network.isOnline = false;
  hooks().execute('CONNECTION_LOST');
  await clock.pass('40 s');
  phone.sosKey!();
  await clock.pass('6 min');
  expect(title()).toBe('Alarm executed');
  popup()!.close();
  await clock.pass('1 min');
  expect(title()).toBe('Internet connection lost');
  network.isOnline = true;
  await clock.pass('10 s');
  // Asked twice on purpose: the first call tells that an alarm lit the screen, and the second no
  // longer does.
  const isLitByAlarm = () => service(FullAttention).hasLitTheScreen();
  expect([title(), isLitByAlarm(), isLitByAlarm()]).toEqual([undefined, true, false]);
});

it('The connection alarm knows that the connection came back while the phone slept until the end', async () => {
  network.isOnline = false;
  hooks().execute('CONNECTION_LOST');
  await clock.pass('1 min');
  network.isOnline = true;
  // 60 + 239 = 299 s: the phone wakes one second before the alarm is due, with the network back
  // but no answer received yet.
  await sleep('239 s');
  await clock.pass('1 min');
  expect([title(), phone.played.includes('alarm')]).toEqual([undefined, false]);
});

// No loss is announced here. After a sleep of twice the limit, the app has to find out by itself
// whether the server still answers.
it.each([
  ['goes off after a sleep of the phone when the server does not answer', false, 'Technical alarm triggered'],
  ['knows that a sleep of the phone is no loss of the connection', true, undefined],
])('The connection alarm %s', async (_what, isThere, expected) => {
  await clock.pass('1 min');
  network.isOnline = isThere;
  await sleep('10 min');
  await clock.pass('1 min');
  expect(title()).toBe(expected);
});
