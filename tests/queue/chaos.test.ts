// @vitest-environment jsdom
import '@angular/compiler';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { groupBy } from 'es-toolkit';
import { clock } from 'phone/testing/clock';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import type { Fault } from 'server/http/Failures';
import { Priority } from 'core/utils/Priority';
import { CaseIdResponseMapper } from 'core/utils/sync/CaseIdResponseMapper';
import { FollowUpSpot } from 'tests/queue/FollowUpSpot';
import { generator } from 'tests/queue/generator';
import { TestPhone } from 'tests/queue/TestPhone';

/**
 * Plays random sequences of work, faults, kills and clock jumps against a running server, then
 * checks what arrived. The one test plays Night after Night; run() draws its steps from a seeded
 * generator, morning() puts everything right and empties the queues, and check() compares the
 * records. Those are the promises and authors kept here, the requests the server logged and the
 * phone's traffic. The server is shared by all nights, the phone is new for each. A failed check
 * names the seed, with which the same draws can be repeated.
 */
const TIME_FOR_ALL_MS = 12_000;
/** Also on a busy machine. */
const LEAST_NIGHTS = 10;
const STEPS = 25;
const HOUR = 3_600_000;

const FAULTS: Fault[] = [
  { kind: 'disconnect' },
  { kind: 'lostAnswer' },
  { kind: 'delay', ms: 15 },
  { kind: 'status', status: 500 },
  { kind: 'status', status: 503 },
  { kind: 'html' },
  { kind: 'empty' },
  { kind: 'maintenance' },
  { kind: 'internalError' },
  { kind: 'refusal', code: 'NOT_ALLOWED' },
  { kind: 'expiredSession' },
];
const STATEMENTS = [/INSERT INTO requests/, /UPDATE requests/, /DELETE FROM requests/, /responses/, /SELECT/];

let server: DevServer;

beforeEach(async () => {
  server = await createServer({ clock });
});

afterEach(() => server.close());

it('nothing is lost, nothing is sent twice or under another name, whatever comes together', async () => {
  const api = `${await server.listen()}/api/`;
  const end = clock.now() + TIME_FOR_ALL_MS;
  let seed = 1;
  // Ten nights are played however long they take, and more while the twelve seconds last. The time
  // is looked at only between nights, so a night that has begun is finished. close() takes back
  // the clock moves of a night, which keeps `end` comparable.
  for (; seed <= LEAST_NIGHTS || clock.now() < end; seed++) await new Night(seed, api).run();
}, 300_000);

/** Guards at work, and everything that can go wrong in one night. */
class Night {
  private readonly phone: TestPhone;
  /**
   * Written before a report is handed over, so that one which arrives without ever being promised
   * still has an author to compare with.
   */
  private readonly authors = new Map<string, string>();
  /** What the guards were told is saved. */
  private readonly promised = new Set<string>();
  /** When the app was killed. */
  private readonly kills: number[] = [];

  constructor(
    private readonly seed: number,
    api: string,
  ) {
    this.phone = new TestPhone(api);
    this.random = generator(seed);
  }

  /**
   * All draws of a night come from this one generator, so a draw added or dropped shifts all later
   * ones of the same seed.
   */
  private readonly random: (below: number) => number;

  async run(): Promise<void> {
    // Emptied in place, because the server outlives the night and check() must not count earlier
    // arrivals.
    server.company.incidents.length = server.requests.length = 0;
    await this.phone.app.logIn('guard');
    for (let step = 0; step < STEPS; step++) await this.step(step);
    await this.morning();
    this.check();
    this.phone.close();
  }

  private async step(step: number): Promise<void> {
    const { phone } = this;
    const pick = <T>(list: readonly T[]): T => list[this.random(list.length)];
    // Numbers 9 to 13 have no case of their own and end in a report, so about 5 of 14 steps are
    // reports.
    switch (this.random(14)) {
      case 0:
        phone.isOnline = !phone.isOnline;
        break;
      case 1:
      case 2:
        server.fail({ ...pick(FAULTS), route: 'incidents', times: 1 + this.random(2) });
        break;
      case 3:
        // A full phone says so, and what it can't store ends with the app.
        if (!phone.databases.isFull) this.kill();
        break;
      case 4:
        if (!phone.databases.isFull) {
          phone.app.killAt = { moment: pick(['before', 'after']), statement: pick(STATEMENTS) };
        }
        break;
      case 5:
        phone.moveClock(pick([-1, 1, 30, 24 * 30]) * HOUR);
        break;
      case 6:
        await this.changeGuard(pick(['guard', 'nowak']));
        break;
      case 7:
        // A full phone and a planned death exclude each other: case 4 plans none while the phone
        // is full, and here a phone with killAt set stays as it is, with room.
        phone.databases.isFull = !phone.databases.isFull && !phone.app.killAt;
        if (!phone.databases.isFull) await sleep(100); // the next pass stores what had no room
        break;
      case 8:
        phone.app.queue.startSyncing(true);
        break;
      default:
        this.report(`${this.seed}.${step}`);
    }
    await sleep(this.random(12));
    // The app may have died by itself through killAt. It is restarted before the user is looked
    // at, since the check has to concern the app that goes on.
    if (phone.app.gone.aborted) this.kill();
    if (!phone.app.user) await this.changeGuard('guard');
  }

  private report(notes: string): void {
    const { app } = this.phone;
    if (!app.user) return;
    this.authors.set(notes, app.user.username!);
    const priority = this.random(4) ? Priority.MEDIUM : Priority.VERY_HIGH;
    const options = { priority, responseMapper: new CaseIdResponseMapper() };
    const follow = this.random(3) === 0;
    // Not awaited, so that later steps can hit the report while it is under way. The notes become
    // a promise only when the app has resolved the report.
    void app
      .report(notes, options)
      .then(
        async (ticket) => {
          this.promised.add(notes);
          // The guard may have changed since the report was made. The follow-up belongs to whoever
          // is logged in now: 7.3 can be guard's and 7.3f nowak's.
          if (!follow || app.gone.aborted || !app.user) return;
          this.authors.set(`${notes}f`, app.user.username!);
          await new FollowUpSpot({ ticket, notes: `${notes}f` }).take();
          this.promised.add(`${notes}f`);
        },
        () => undefined, // refused at once: nobody was told that it is saved
      )
      .catch(() => undefined);
  }

  private kill(): void {
    // Noted before the restart, so that whatever the new app sends is not earlier than the kill
    // that explains it.
    this.kills.push(clock.now());
    this.phone.restart();
  }

  private async changeGuard(username: string): Promise<void> {
    const { phone } = this;
    const { isOnline } = phone;
    if (phone.app.user) phone.app.logOut();
    // A login needs the connection, so it is lent for that long and then put back as the steps had
    // left it.
    phone.isOnline = true;
    phone.app.killAt = undefined; // a login that dies has nothing to lose
    await phone.app.logIn(username);
    phone.isOnline = isOnline;
  }

  /** Everything works again, and both guards come back to their phone. */
  private async morning(): Promise<void> {
    const { phone } = this;
    server.recover();
    phone.databases.isFull = false;
    phone.app.killAt = undefined;
    phone.isOnline = true;
    for (const guard of ['guard', 'nowak']) {
      await this.changeGuard(guard);
      await vi.waitFor(
        async () => {
          const rows = await phone.app.queue.getQueuedRequests();
          // A poll that still finds rows turns the clock on by 25 hours, so that waits reckoned by
          // the clock are not sat out.
          if (rows.length) phone.moveClock(25 * HOUR);
          expect(rows.map(({ options }) => options?.description.details)).toEqual([]);
        },
        { timeout: 60_000, interval: 10 },
      );
    }
  }

  private check(): void {
    const told = this.phone.told.join('\n');
    const arrivals = groupBy(
      server.requests.filter(({ route, status }) => route === 'incidents' && status === 100),
      ({ body }) => notesOf(body),
    );
    for (const notes of this.promised) {
      // A promise is kept if the notes arrived or the user was told of them. The line break or
      // line end after the notes keeps 7.1 from being found in 7.12.
      const isKnown = notes in arrivals || new RegExp(`· ${notes}(<br>|$)`, 'm').test(told);
      expect(isKnown, `seed ${this.seed}: ${notes} is lost`).toBe(true);
    }
    for (const [notes, requests] of Object.entries(arrivals)) {
      const users = requests.map(({ user }) => user);
      // Compares sets, so repeated arrivals from the right user pass here; checkRepetitions()
      // judges those.
      expect(new Set(users), `seed ${this.seed}: author of ${notes}`).toEqual(new Set([this.authors.get(notes)]));
    }
    this.checkRepetitions();
  }

  /** Once the app has the reply, only its end can make it forget that. */
  private checkRepetitions(): void {
    const answered = new Map<string, number>();
    for (const { at, url, body, reply } of this.phone.traffic) {
      if (!url.endsWith('/incidents')) continue;
      const notes = notesOf(JSON.parse(body) as object);
      if (reply?.includes('"status":100')) answered.set(notes, at);
      // An entry without a reply is a request leaving the phone. If the accepted reply came at 100
      // and the same notes leave again at 160, a kill from 100 to 160 must explain it.
      const since = reply === undefined ? answered.get(notes) : undefined;
      const isNeedless = since !== undefined && !this.kills.some((time) => time >= since && time <= at);
      expect(isNeedless, `seed ${this.seed}: ${notes} was sent again`).toBe(false);
    }
  }
}

const notesOf = (body: { notes?: unknown }) => String(body.notes).split(' ')[0];
const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
