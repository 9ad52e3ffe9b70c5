import { expect } from 'vitest';
import { clock } from 'phone/testing/clock';
import type { DevServer } from 'server/DevServer';
import type { Fault } from 'server/http/Failures';
import { MemoDAO } from 'core/module/memos/MemoDAO';
import { OfflineScans } from 'core/module/offlineMode/OfflineScans';
import { WorkTimeTrackDAO } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackDAO';
import { UserDAO } from 'core/module/user/UserDAO';
import type { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { Hook } from 'core/utils/Hook';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { isSafe } from 'core/utils/sync/isSafe';
import { generator } from 'tests/queue/generator';
import { refuseJob, reportIncident, SITE, writeComment, writeUnderMemo } from 'tests/randomShifts/acts';
import { answer, chooseKey } from 'tests/randomShifts/answers';
import { during } from 'tests/randomShifts/during';
import { FormBook } from 'tests/randomShifts/FormBook';
import { LogBook } from 'tests/randomShifts/LogBook';
import { goBack, passSignal, startTour } from 'tests/randomShifts/onTour';
import type { ShiftApp } from 'tests/randomShifts/ShiftApp';
import { ShiftPhone } from 'tests/randomShifts/ShiftPhone';

const STEPS = 100;
const GUARDS = ['guard', 'nowak', 'supervisor'];

const POINTS = ['04D10A01', '04D10A02', '04D10A03'];
const KEYS = ['04E80101', '04E80104'];

const FAULTS: Fault[] = [
  { kind: 'silence' },
  { kind: 'disconnect' },
  { kind: 'lostAnswer' },
  { kind: 'delay', ms: 3000 },
  { kind: 'status', status: 500 },
  { kind: 'status', status: 503 },
  { kind: 'html' },
  { kind: 'empty' },
  { kind: 'internalError' },
  { kind: 'expiredSession' },
];

/** At which the app may die. */
const STATEMENTS = [/INSERT INTO requests/, /UPDATE requests/, /DELETE FROM requests/, /responses/, /session/];

/** What guards do in one night, in a random order, while everything fails at random. */
export class Shift {
  private readonly phones: ShiftPhone[];
  private phone: ShiftPhone;
  private readonly book: LogBook;
  private readonly forms: FormBook;
  private readonly random: (below: number) => number;
  private readonly pick = <T>(list: readonly T[]): T => list[this.random(list.length)];

  constructor(
    private readonly seed: number,
    private readonly server: DevServer,
    api: string,
  ) {
    this.random = generator(seed);
    this.phones = [new ShiftPhone(api, {}), new ShiftPhone(api, {})];
    this.phone = this.phones[1];
    this.book = new LogBook(`shift ${seed}`, server, this.phones);
    this.forms = new FormBook(`shift ${seed}`, server, this.book);
    const { checkpoints, tours } = server.company;
    Object.assign(checkpoints[0], { actions: { ozStart: true, ozEnd: true } });
    for (const point of tours[0].points.slice(1, 3)) point.flexibleOrder = false; // one after the other
  }

  private get app(): ShiftApp {
    return this.phone.app;
  }

  async run(): Promise<void> {
    try {
      this.phones[0].putDown();
      await this.open();
      await this.changeGuard('guard');
      for (let step = 0; step < STEPS; step++) await this.step(`act ${this.seed}.${step}.`);
      await this.morning();
      this.book.check();
      this.forms.check();
    } finally {
      for (const phone of this.phones) phone.close();
    }
  }

  private async step(words: string): Promise<void> {
    const { phone, server } = this;
    switch (this.random(24)) {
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
        phone.app.killAt = { moment: this.pick(['before', 'after']), statement: this.pick(STATEMENTS) };
        break;
      case 6:
        await this.changePhone();
        break;
      case 7:
        await this.changeGuard(this.pick(GUARDS), this.pick([undefined, undefined, this.pick(FAULTS)]));
        break;
      case 8:
        phone.databases.isFull = !phone.databases.isFull;
        break;
      case 9:
        await clock.pass(this.pick(['5 min', '40 min']));
        break;
      default:
        await this.act(words);
    }
    await sleep(this.random(30)); // what comes next may come in the middle of this
    if (phone.app.gone.aborted) await this.restart();
    if (!this.app.loggedIn) await this.changeGuard(this.pick(GUARDS));
  }

  /** One thing a minute. */
  private async act(words: string): Promise<void> {
    await clock.pass('1 min');
    const { app, book, pick } = this;
    if (app.gone.aborted || !app.loggedIn) return;
    if (answer(app, book, words, pick)) return;
    const zone = await this.site();
    if (!zone || app.gone.aborted || !app.loggedIn) return;
    book.checkWalks(app, this.phone, zone);
    this.forms.checkPhone(this.phone, zone);

    const write = (work: Promise<unknown>) => book.note(app, words, ({ body }) => body.includes(words), work);
    const holdTo = (tagId: string) => app.execute(Hook.NFC_SCAN, tagId);
    const fillForm = () => this.forms.work(this.phone, zone, words, pick);
    const always = [
      () => write(refuseJob(app, zone, words)),
      fillForm,
      () => write(writeComment(app, words)),
      () => write(writeUnderMemo(app, words)),
      () => this.reportIncident(zone, words),
      () => this.clockWorkTime(),
      () => this.confirmMemo(),
      () => chooseKey(app, pick),
      () => holdTo(pick(KEYS)),
    ];
    const scans = POINTS.map((tagId) => () => holdTo(tagId));
    const leave = () => app.get(StateService).go(State.START, null, { fast: true });
    /** While the scan still waits for its position. */
    const comeBackSoon = async () => {
      holdTo(pick(POINTS));
      await sleep(20);
      await leave();
      await this.site();
    };
    const onTour = [...scans, ...scans, () => passSignal(app), () => goBack(app), comeBackSoon, fillForm];
    const offTour = [pick(scans), () => startTour(app, pick), () => startTour(app, pick), leave, fillForm, fillForm];
    const chosen: () => unknown = pick(this.random(3) ? (app.walk ? onTour : offTour) : always);
    Promise.resolve(chosen()).catch(() => undefined); // refused, as when the site does not open
  }

  private reportIncident(zone: Zone, words: string): void {
    const { app, book } = this;
    const photos = ['left', 'right'].slice(this.random(2)).map((side) => `file:///${words}${side}.jpg`);
    const work = reportIncident(app, zone, words, photos);
    for (const sent of [`"${words}"`, ...photos]) book.note(app, sent, ({ body }) => body.includes(sent), work);
  }

  /** Nobody can log in, and yet he proves his round. */
  private async scanWithoutLogin(): Promise<void> {
    const scans = this.app.get(OfflineScans);
    scans.open();
    for (const tagId of POINTS.slice(this.random(3))) {
      await clock.pass('1 min');
      scans.record(tagId);
      this.book.noteScan(tagId);
    }
    if (!this.random(3)) await this.restart();
  }

  /** Comes or goes. */
  private clockWorkTime(): void {
    const { app } = this;
    const step = app.get(UserDAO).getCurrent()!.timeTrack ? 'stop' : 'start';
    const clocked = app.get(WorkTimeTrackDAO)[step]();
    this.book.noteCall(app, `POST worktimetrack/${step}`, clocked.then(isSafe));
  }

  private confirmMemo(): void {
    const { app } = this;
    const memos = app.get(MemoDAO);
    const memo = memos.getMemos()?.memos.find(({ needsConfirmation }) => needsConfirmation);
    if (!memo) return;
    const call = `POST memo/${memo.id}/version/${memo.versionId}/confirm`;
    this.book.noteCall(app, call, memos.markAsConfirmed(memo));
  }

  /** Still open, or opened now. */
  private async site(): Promise<Zone | undefined> {
    const { app } = this;
    const zones = app.get(ZoneDAO);
    if (!zones.getCurrent()) {
      const opening = app.get(StateService).go(State.ZONE, { zoneId: SITE }, { fast: true });
      await during(Promise.race([opening, app.death]));
    }
    return zones.getCurrent();
  }

  private async restart(): Promise<void> {
    this.phone.restart();
    await this.open();
  }

  private async changePhone(): Promise<void> {
    this.phone.putDown();
    this.phone = this.phones.find((phone) => phone !== this.phone)!;
    this.phone.pickUp();
    await this.open();
  }

  private async open(): Promise<void> {
    await during(Promise.race([this.app.open(), this.app.death]));
  }

  /** With a fault he has to wait for his login, and his scans of that time meet it afterwards. */
  private async changeGuard(username: string, fault?: Fault): Promise<void> {
    const { phone } = this;
    const { isOnline } = phone;
    phone.app.killAt = undefined; // a login that dies has nothing to lose
    phone.databases.isFull = false;
    if (phone.app.gone.aborted) await this.restart();
    if (this.app.loggedIn) await this.app.leave();
    if (fault) await this.scanWithoutLogin();
    phone.isOnline = true;
    this.server.recover();
    if (fault) this.server.fail({ ...fault, route: 'checkpointcases', times: 1 });
    await during(this.app.logIn(username), '10 min');
    await this.site();
    phone.isOnline = isOnline;
  }

  /** Everything works again, and all come back to both phones. */
  private async morning(): Promise<void> {
    this.server.recover();
    for (const phone of this.phones) phone.isOnline = true;
    for (let phone = 0; phone < this.phones.length; phone++) {
      for (const guard of GUARDS) {
        await this.changeGuard(guard);
        await this.sendAll();
      }
      await this.changePhone();
    }
  }

  private async sendAll(): Promise<void> {
    const { queue } = this.app;
    let waiting = await queue.getQueuedRequests();
    for (let minute = 0; waiting.length && minute < 30; minute++) {
      for (const request of waiting) void queue.forceRequestSync(request).catch(() => undefined);
      await clock.pass('1 min');
      waiting = await queue.getQueuedRequests();
    }
    expect(
      waiting.map(({ url }) => url),
      `shift ${this.seed}: still waiting`,
    ).toEqual([]);
  }
}

const sleep = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));
