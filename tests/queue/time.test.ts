// @vitest-environment jsdom
import '@angular/compiler';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { place } from 'phone/bridge/place';
import { NativeTimer } from 'phone/facilities/nativeTimer';
import { clock } from 'phone/testing/clock';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { NativeTimerService } from 'core/utils/timer/NativeTimerService';
import { CaseIdResponseMapper } from 'core/utils/sync/CaseIdResponseMapper';
import { FollowUpSpot } from 'tests/queue/FollowUpSpot';
import { TestPhone } from 'tests/queue/TestPhone';

const MINUTE = 60_000;

let server: DevServer;
let phone: TestPhone;

const saved = () => server.company.incidents.map(({ notes }) => notes);
/**
 * Rounds down, so the seconds that a try comes late don't matter: 10 min 4 s gives 10.
 */
const minutesSince = (start: number, time: number) => Math.floor((time - start) / MINUTE);

beforeEach(async () => {
  pickUpPhone('android', { nativeTimer: NativeTimer });
  // The server shares the simulated clock, so its times can be compared with `clock.now()`.
  server = await createServer({ clock });
  // Leaves `saved()` with nothing but the reports of the test.
  server.company.incidents.length = 0;
  phone = new TestPhone(`${await server.listen()}/api/`, {});
  phoneIsReady();
  await phone.app.logIn('guard');
});

afterEach(async () => {
  phone.close();
  putPhoneAway();
  // One of the tests sets it, and the others must not find it.
  place('navigator.connection', undefined);
  await server.close();
});

it('a report that fails is tried again after growing pauses, for hours', async () => {
  // Five failures, so the sixth try gets through. It comes 600 minutes after the start, which the
  // 12 hours below leave room for.
  server.fail({ kind: 'internalError', route: 'incidents', times: 5 });
  const start = clock.now();
  await phone.app.report('broken door');
  await clock.pass('12 h');
  const tries = server.requests.filter(({ route }) => route === 'incidents');
  expect(tries.map(({ time }) => minutesSince(start, Date.parse(time)))).toEqual([0, 0, 1, 10, 60, 600]);
  expect(saved()).toEqual(['broken door']);
});

it('a report from hours without a connection is sent once there is one, with its own time', async () => {
  phone.isOnline = false;
  const start = clock.now();
  await phone.app.report('broken door');
  await clock.pass('3 h');
  expect(saved()).toEqual([]);
  phone.isOnline = true;
  await clock.pass('10 s');
  expect(saved()).toEqual(['broken door']);
  const { time, eventTime } = server.requests.at(-1)!;
  // Made at minute 0 and sent at minute 180: the waiting shows in `time` only.
  expect([eventTime, time].map((at) => minutesSince(start, Date.parse(at)))).toEqual([0, 180]);
});

it('an alarm that waits for hours leaves the phone in peace, and is sent also when the phone does not notice the network', async () => {
  const statements = vi.spyOn(phone.databases, 'run');
  phone.isOnline = false;
  place('navigator.connection', { type: 'none' });
  await phone.app.report('help', { isInsistent: true });
  await clock.pass('1 min');
  // Forgets the writes of the first minute, so the limit below is for the waiting alone: fewer
  // than 60 in 180 minutes.
  statements.mockClear();
  await clock.pass('3 h');
  const writes = statements.mock.calls.filter(([, statement]) => !statement.startsWith('SELECT'));
  expect(writes.length).toBeLessThan(60);
  // `navigator.connection` still says 'none', so the alarm has to go out without any hint from it.
  phone.isOnline = true;
  await clock.pass('20 s');
  expect(saved()).toEqual(['help']);
});

it('a report that waits keeps its time when somebody sets the clock back, and so does what waits for its id', async () => {
  phone.isOnline = false;
  const ticket = await phone.app.report('broken door', { responseMapper: new CaseIdResponseMapper() });
  await clock.pass('20 min');
  await new FollowUpSpot({ ticket, notes: 'mended' }).take();
  await clock.pass('40 min');
  // By the phone's own clock it is now an hour before the report was made, so a plain difference
  // would give an age of -60 minutes.
  phone.moveClock(-2 * 60 * MINUTE);
  phone.isOnline = true;
  await clock.pass('10 s');
  const ages = server.requests
    .filter(({ route }) => route === 'incidents')
    .map(({ time, eventTime }) => minutesSince(Date.parse(eventTime), Date.parse(time)));
  // The report waited 20 + 40 minutes, the follow-up only the last 40. It comes second, since it
  // needs the id of the first.
  expect(ages).toEqual([60, 40]);
});

it('a report made on a phone that has started with the clock of its first day keeps its time', async () => {
  phone.isOnline = false;
  phone.moveClock(-2000 * 24 * 60 * MINUTE);
  await phone.app.report('broken door');
  await clock.pass('1 h');
  phone.moveClock(2000 * 24 * 60 * MINUTE); // the network tells the phone what time it is
  phone.isOnline = true;
  await clock.pass('10 s');
  const { time, eventTime } = server.requests.at(-1)!;
  // The plain difference between the two readings of the phone's clock would be 2000 days and an
  // hour.
  expect(minutesSince(Date.parse(eventTime), Date.parse(time))).toBe(60);
});

it('the phone rings at the right moments, whatever somebody does to its clock', async () => {
  const timers = phone.app.injector.get(NativeTimerService);
  await timers.init();
  // The simulated clock isn't touched by `moveClock`, so the notes tell the minutes that have
  // really passed.
  const start = clock.now();
  const rung: string[] = [];
  const note = (what: string) => rung.push(`${what} ${minutesSince(start, clock.now())}`);
  const rounds = new NativeTimer();
  rounds.onTick = () => note('round');
  rounds.start(15 * MINUTE, 15 * MINUTE);
  await timers.timeout(() => note('alarm'), 20 * MINUTE, 'ALARM');

  // By the phone's clock both timers are now overdue, yet neither may ring before its time.
  phone.moveClock(2 * 60 * MINUTE);
  await clock.pass('10 min');
  // The phone's clock is now an hour behind. An alarm that went by it would ring at minute 80
  // instead of 20.
  phone.moveClock(-3 * 60 * MINUTE);
  await clock.pass('40 min');
  // 50 minutes pass in all, so the round of minute 60 isn't reached.
  expect(rung).toEqual(['round 15', 'alarm 20', 'round 30', 'round 45']);
  rounds.stop();
});
