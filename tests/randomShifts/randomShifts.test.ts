// @vitest-environment jsdom
import '@angular/compiler';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { clock } from 'phone/testing/clock';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import type { Fault } from 'server/http/Failures';
import { WorkTimeTrackDAO } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackDAO';
import { UserDAO } from 'core/module/user/UserDAO';
import type { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { configurationSteps } from 'core/start/configuration';
import { isSafe } from 'core/utils/sync/isSafe';
import { generator } from 'tests/queue/generator';
import {
  abortTour,
  fillForm,
  giveKeyAway,
  refuseJob,
  reportIncident,
  SITE,
  writeComment,
} from 'tests/randomShifts/acts';
import type { ShiftApp } from 'tests/randomShifts/ShiftApp';
import { ShiftPhone } from 'tests/randomShifts/ShiftPhone';

/** `SHIFTS=500 npx vitest run tests/randomShifts` plays more of them, `SHIFT=17` one alone. */
const [FIRST, SHIFTS] = process.env.SHIFT
  ? [Number(process.env.SHIFT), 1]
  : [Number(process.env.FIRST ?? 1), Number(process.env.SHIFTS ?? 2)];
const STEPS = 30;
const GUARDS = ['guard', 'nowak', 'supervisor'];

const FAULTS: Fault[] = [
  { kind: 'disconnect' },
  { kind: 'lostAnswer' },
  { kind: 'delay', ms: 30 },
  { kind: 'status', status: 500 },
  { kind: 'status', status: 503 },
  { kind: 'html' },
  { kind: 'empty' },
  { kind: 'internalError' },
  { kind: 'expiredSession' },
];

let server: DevServer;
let api: string;

beforeEach(async () => {
  for (const configure of configurationSteps) configure();
  server = await createServer({ clock });
  api = `${await server.listen()}/api/`;
});

afterEach(() => server.close());

it(
  'three guards share two phones: the server has each act once, under the name of who did it',
  async () => {
    for (let seed = FIRST; seed < FIRST + SHIFTS; seed++) await new Shift(seed).run();
  },
  Math.max(600_000, SHIFTS * 20_000),
);

interface Act {
  user: string;
  at: number;
}

/** What guards do in one night, in a random order, while everything fails at random. */
class Shift {
  private readonly phones = [new ShiftPhone(api), new ShiftPhone(api)];
  private phone = this.phones[1];
  private readonly random: (below: number) => number;
  /** By the words that tell it from all others. */
  private readonly acts = new Map<string, Act>();
  /** What the guards were told is saved. */
  private readonly promised = new Set<string>();

  private readonly clocked: { user: string; step: string; isTold: boolean }[] = [];
  /** When an app ended. */
  private readonly kills: number[] = [];

  constructor(private readonly seed: number) {
    this.random = generator(seed);
  }

  private get app(): ShiftApp {
    return this.phone.app;
  }

  async run(): Promise<void> {
    server.requests.length = 0;
    this.phones[0].putDown();
    await this.app.open();
    await this.changeGuard('guard');
    for (let step = 0; step < STEPS; step++) await this.step(`act ${this.seed}.${step}.`);
    await this.morning();
    this.check();
    for (const phone of this.phones) phone.close();
  }

  private pick<T>(list: readonly T[]): T {
    return list[this.random(list.length)];
  }

  private async step(words: string): Promise<void> {
    const { phone } = this;
    switch (this.random(21)) {
      case 0:
      case 1:
        phone.isOnline = !phone.isOnline;
        break;
      case 2:
      case 3:
        server.fail({ ...this.pick(FAULTS), times: 1 + this.random(2), skip: this.random(2) });
        break;
      case 4:
        await this.restart();
        break;
      case 5:
        break;
      case 6:
        await this.changePhone();
        break;
      case 7:
        await this.changeGuard(this.pick(GUARDS));
        break;
      case 8:
      case 9:
        this.clock();
        break;
      case 10:
        await clock.pass(this.pick(['5 min', '40 min']));
        break;
      default:
        await this.act(words);
    }
    await sleep(this.random(30));
    if (phone.app.gone.aborted) await this.restart();
    if (!this.app.loggedIn) await this.changeGuard(this.pick(GUARDS));
  }

  private async act(words: string): Promise<void> {
    const { app } = this;
    const zone = await this.site();
    const user = app.get(UserDAO).getCurrent()?.username;
    if (!zone || !user) return;
    const acts = [
      () => refuseJob(app, zone, words),
      () => fillForm(app, zone, words),
      () => giveKeyAway(app, words),
      () => writeComment(app, words),
      () => abortTour(app, zone, words),
      () => reportIncident(app, zone, words),
    ];
    const act = this.pick(acts);
    this.acts.set(words, { user, at: server.now() });
    void act().then(
      (ticket) => {
        if (ticket !== false && !app.gone.aborted) this.promised.add(words);
      },
      () => undefined, // refused at once: nobody was told that it is saved
    );
  }

  /** Comes or goes. */
  private clock(): void {
    const { app } = this;
    const user = app.get(UserDAO).getCurrent();
    if (!user?.username) return;
    const times = app.get(WorkTimeTrackDAO);
    const step = user.timeTrack ? 'stop' : 'start';
    const clocked = { user: user.username, step, isTold: false };
    this.clocked.push(clocked);
    void times[step]().then(
      (sent) => (clocked.isTold = isSafe(sent) && !app.gone.aborted),
      () => undefined,
    );
  }

  /** Opened, or still on the phone. */
  private async site(): Promise<Zone | undefined> {
    const zones = this.app.get(ZoneDAO);
    const opened = zones.get({ id: SITE }, sleep(2000)).catch(() => undefined);
    return Promise.race([opened, this.app.death]);
  }

  private async restart(): Promise<void> {
    this.kills.push(clock.now());
    this.phone.restart();
    await this.app.open();
  }

  private async changePhone(): Promise<void> {
    this.kills.push(clock.now());
    this.phone.putDown();
    this.phone = this.phones.find((phone) => phone !== this.phone)!;
    this.phone.pickUp();
    await this.app.open();
  }

  private async changeGuard(username: string): Promise<void> {
    const { phone } = this;
    const { isOnline } = phone;
    phone.app.killAt = undefined; // a login that dies has nothing to lose
    if (phone.app.gone.aborted) await this.restart();
    if (this.app.loggedIn) await this.app.leave();
    phone.isOnline = true;
    server.recover();
    await this.app.logIn(username);
    phone.isOnline = isOnline;
  }

  /** Everything works again, and all come back to both phones. */
  private async morning(): Promise<void> {
    server.recover();
    for (const phone of this.phones) phone.isOnline = true;
    for (let phone = 0; phone < this.phones.length; phone++) {
      for (const guard of GUARDS) {
        await this.changeGuard(guard);
        await vi.waitFor(
          async () => {
            const rows = await this.app.queue.getQueuedRequests();
            for (const row of rows) void this.app.queue.forceRequestSync(row).catch(() => undefined);
            expect(rows.map(({ url }) => url)).toEqual([]);
          },
          { timeout: 60_000, interval: 50 },
        );
      }
      await this.changePhone();
    }
  }

  private check(): void {
    const done = server.requests.filter(({ status, method }) => status === 100 && method !== 'GET');
    const about = (words: string) => done.filter(({ body }) => JSON.stringify(body).includes(words));
    for (const words of this.promised) {
      expect(about(words).length, `shift ${this.seed}: ${words} is lost`).toBeGreaterThan(0);
    }
    for (const guard of GUARDS) {
      const own = this.clocked.filter(({ user }) => user === guard);
      const last = own.map(({ isTold }) => isTold).lastIndexOf(true);
      if (last < 0) continue;
      const steps = done.filter((one) => one.user === guard && /^worktimetrack.(start|stop)$/.test(one.route));
      steps.sort((one, other) => one.eventTime.localeCompare(other.eventTime)); // those of the other phone come late
      const possible = own.slice(last).map(({ step }) => `worktimetrack/${step}`); // some nobody was told of
      expect(possible, `shift ${this.seed}: work time of ${guard}`).toContain(steps.at(-1)?.route);
    }
    for (const [words, { user, at }] of this.acts) {
      for (const { user: author, eventTime } of about(words)) {
        expect(author, `shift ${this.seed}: author of ${words}`).toBe(user);
        const late = Math.abs(Date.parse(eventTime) - at);
        expect(late, `shift ${this.seed}: time of ${words}`).toBeLessThan(60_000);
      }
      expect(this.isRepeated(words), `shift ${this.seed}: ${words} was sent again`).toBe(false);
    }
  }

  /** Once the app has the reply, only its end can make it forget that. */
  private isRepeated(words: string): boolean {
    return this.phones.some(({ traffic }) => {
      const sent = traffic.filter(({ body }) => typeof body === 'string' && body.includes(words));
      const answered = sent.findIndex(({ reply }) => reply?.includes('"status":100'));
      const again = answered < 0 ? undefined : sent.slice(answered).find(({ reply }) => reply === undefined);
      return !!again && !this.kills.some((time) => time >= sent[answered].at && time <= again.at);
    });
  }
}

const sleep = (ms: number) => new Promise<undefined>((resolve) => setTimeout(() => resolve(undefined), ms));
