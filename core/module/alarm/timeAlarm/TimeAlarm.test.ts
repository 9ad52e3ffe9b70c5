import { clock } from 'phone/testing/clock';
import {
  atServer,
  confirm,
  hooks,
  LONE_GUARD,
  network,
  phone,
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
import { TimeAlarm } from 'core/module/alarm/timeAlarm/TimeAlarm';
import { service } from 'core/utils/service';

useLoneWorker();

describe('The time alarm counts from the last sign of life', () => {
  it('although somebody sets the clock back while the sign waits for the network', async () => {
    await clock.pass('10 min');
    network.isOnline = false;
    touch();
    await clock.pass('3 min');
    clock.turn('-1 h');
    network.isOnline = true;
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
    network.isOnline = isThere;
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
    network.isOnline = false;
    hooks().execute('LOGIN_COMPLETE', { sessionRestored: true });
    await clock.pass('1 s');
    phone.sosKey!();
    await clock.pass('1 min');
    tap();
    await clock.pass('35 min');
    network.isOnline = true;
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
