/*
 * Plays long stretches of a shift on the fast clock, to check what starts the 30 minutes of the
 * time alarm anew and what does not. `useLoneWorker` puts the guard on duty before each test. The
 * tests then judge by the title of the topmost popup, and some also by the alarms noted at the
 * server.
 */
import { clock } from 'phone/testing/clock';
import {
  atServer,
  hooks,
  network,
  phone,
  sleep,
  tap,
  TIME_ALARM,
  title,
  touch,
  useLoneWorker,
  WARNING,
} from 'core/module/alarm/testing/loneWorker';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { service } from 'core/utils/service';

useLoneWorker();

describe('A quiet shift', () => {
  it('of ten hours raises no alarm, on the phone or at the server', async () => {
    const alarm = vi.fn();
    hooks().register('ALARM', alarm);
    // A round takes 3 + 10 + 7 = 20 minutes and has one touch, so 20 minutes lie between two
    // touches: less than the 29 until a warning.
    for (let minutes = 0; minutes < 600; minutes += 20) {
      // In a cellar for three minutes.
      network.isOnline = false;
      hooks().execute('CONNECTION_LOST');
      await clock.pass('3 min');
      network.isOnline = true;
      hooks().execute('CONNECTION_ESTABLISHED');
      await clock.pass('10 min');
      touch();
      await clock.pass('7 min');
    }
    expect(alarm).not.toHaveBeenCalled();
    expect(atServer()).toEqual([]);
  }, 600_000);

  it('is no shift in which only the phone is at work', async () => {
    // 29 rounds and two minutes more make 31 without a touch. A connection that comes back or
    // settings that are loaded must not count as activity.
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
    // Counted from this one, 4 + 27 = 31 minutes would raise the alarm; counted from the next, 27
    // stay below the warning at 29.
    answer(4 * 60_000); // it had waited for the network
    answer(0);
    await clock.pass('27 min');
    expect(title()).toBeUndefined();
  });

  it('goes on while he does nothing but scan, but not while his phone lies between two tags', async () => {
    const scan = (tagId = '04D10A01') => hooks().execute('NFC_SCAN', tagId);
    for (let minutes = 0; minutes < 40; minutes += 10) {
      await clock.pass('10 min');
      scan();
    }
    await clock.pass('1 s');
    expect(title()).toBeUndefined();
    for (let seconds = 0; seconds < 31 * 60; seconds += 5) {
      if (seconds === 20 * 60) clock.turn('1 min');
      scan(seconds % 15 ? '04D10A01' : '04D10A02');
      await clock.pass('5 s');
    }
    expect(title()).toBe(TIME_ALARM);
  });

  // The warning is due at 1740 s and the alarm at 1800 s. The first row sleeps past both, the
  // second until 1790 s, and the last two fall asleep when the warning is five seconds old.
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

  it('ends with an alarm, however often the phone falls asleep again', async () => {
    await clock.pass('1745 s');
    // Each sleep leaves one second awake. Ten of them take 310 s, so the extra time to answer must
    // not start anew with every sleep.
    for (let times = 0; times < 10; times++) await sleep('30 s');
    expect(title()).toBe(TIME_ALARM);
  });

  it('goes on after a warning, when the guard answers and the server has heard it', async () => {
    await clock.pass('29 min');
    network.isOnline = false;
    await clock.pass('10 s');
    expect(title()).toBe(WARNING);
    tap();
    // His tap is not enough while the server has not heard of it: the warning stays until the
    // network is back.
    await clock.pass('10 s');
    expect(title()).toBe(WARNING);
    network.isOnline = true;
    await clock.pass('15 s');
    expect(title()).toBeUndefined();
    await clock.pass('20 min');
    expect(title()).toBeUndefined();
    expect(atServer()).toEqual([]);
  });
});
