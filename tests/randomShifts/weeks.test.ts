// @vitest-environment jsdom
import '@angular/compiler';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { clock } from 'phone/testing/clock';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { configurationSteps } from 'core/start/configuration';
import { HookService } from 'core/utils/HookService';
import { startLogHousekeeping } from 'core/utils/log/LogHousekeeping';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { fillForm, reportIncident, SITE, writeComment, writeUnderMemo } from 'tests/randomShifts/acts';
import { during } from 'tests/randomShifts/during';
import { ShiftPhone } from 'tests/randomShifts/ShiftPhone';

/**
 * Days between the two counts in the test: with 30 days the first is taken at the end of day 23,
 * the second at the end of day 30.
 */
const WEEK = 7;
/** Longer than the app keeps anything. */
const DAYS = 30;
/**
 * The keys are names of databases as `phone.databases.run` takes them; held() counts the rows of
 * each table listed here.
 */
const TABLES = { app: ['log_v2', 'session'], 101: ['requests', 'responses'], 103: ['requests', 'responses'] };

let server: DevServer;
let phone: ShiftPhone;
beforeEach(async () => {
  for (const configure of configurationSteps) configure();
  server = await createServer({ clock });
  phone = new ShiftPhone(`${await server.listen()}/api/`, {});
  startLogHousekeeping();
  await during(phone.app.open());
});
afterEach(async () => {
  phone.close();
  await server.close();
});

/**
 * One turn of a guard on the shared phone. He logs in and opens the site with signal, but loses it
 * before the four acts, so that what they write has to wait on the phone. With `hasSignalAgain`
 * false he leaves while it is still waiting.
 */
async function work(guard: string, words: string, hasSignalAgain = true): Promise<void> {
  const { app } = phone;
  phone.isOnline = true;
  await during(app.logIn(guard), '10 min');
  await during(app.get(StateService).go(State.ZONE, { zoneId: SITE }, { fast: true }));
  // Read only after the change to the zone screen, which makes the site the current one.
  const zone = app.get(ZoneDAO).getCurrent()!;
  phone.isOnline = false;
  for (const act of [fillForm, reportIncident]) await during(act(app, zone, words));
  for (const write of [writeComment, writeUnderMemo]) await during(write(app, words));
  phone.isOnline = hasSignalAgain;
  await clock.pass('5 min');
  await app.leave();
}

/** All that could grow from day to day. */
async function held(): Promise<Record<string, number>> {
  const counts: Record<string, number> = {
    timers: clock['timerIds'].length,
    'characters of records': Object.entries(localStorage).join().length,
  };
  // A hook may have several sets of handlers, so their sizes are added up: sets of 2 and 3 count
  // as 5.
  for (const [hook, handlers] of phone.app.get(HookService)['pool']) {
    counts[`handlers of ${hook}`] = [...handlers.values()].reduce((sum, { size }) => sum + size, 0);
  }
  for (const [database, tables] of Object.entries(TABLES)) {
    for (const table of tables) {
      const [row] = await phone.databases.run(database, `SELECT COUNT(*) AS rows FROM ${table}`, []);
      counts[`${table} of ${database}`] = Number(row['rows']);
    }
  }
  return counts;
}

it('a phone that goes from guard to guard for a month fills up with nothing, and keeps what one of them has not sent', async () => {
  const { incidents } = server.company;
  const leftAt = clock.now();
  await work('supervisor', 'before her leave', false);
  let before: Record<string, number> = {};
  for (let day = 1; day <= DAYS; day++) {
    for (const guard of ['guard', 'nowak']) {
      await work(guard, `day ${day} of ${guard}`);
      await clock.pass('11 h');
    }
    // Taken after both guards have worked that day, as `after` is, so that the two counts compare
    // like with like.
    if (day === DAYS - WEEK) before = await held();
  }
  const after = await held();
  // A tenth more is tolerated: 200 may become 220, but 221 is reported. What was 0 or had no entry
  // a week earlier is reported from the first one on.
  const grown = Object.keys(after).filter((what) => after[what] > 1.1 * (before[what] ?? 0));
  expect(grown.map((what) => `${what}: ${before[what]}, a week later ${after[what]}`)).toEqual([]);

  // Her second login has signal again, so the report from before the month must now arrive along
  // with the new one, each of them once.
  await work('supervisor', 'after her leave');
  const hers = incidents.filter(({ userId }) => userId === 102).map(({ notes }) => notes);
  expect(hers.sort()).toEqual(['after her leave', 'before her leave']);
  const { created } = incidents.find(({ notes }) => notes === 'before her leave')!;
  // The report must bear the time at which she wrote it, not that of its arrival a month later.
  expect(Math.abs(Date.parse(created) - leftAt)).toBeLessThan(5 * 60_000);
}, 600_000);
