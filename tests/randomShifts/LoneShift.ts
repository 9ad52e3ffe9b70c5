import { expect } from 'vitest';
import { clock } from 'phone/testing/clock';
import type { DevServer } from 'server/DevServer';
import type { Fault } from 'server/http/Failures';
import { PopupService } from 'core/utils/popup/PopupService';
import { generator } from 'tests/queue/generator';
import { LonePhone } from 'tests/randomShifts/LonePhone';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const MOMENT_MS = 10 * SECOND;
const SHIFT_MS = 180 * MINUTE;

const LONE_GUARD = { id: 103, username: 'nowak' };

/** A call begins before the siren does, and the siren with a pause. */
const SIREN_AFTER_MS = 25 * SECOND;
const CONNECTION_MS = 5 * MINUTE;
/** So long may the phone need until it has found out that the server answers again. */
const FINDS_SERVER_MS = 100 * SECOND;
/** A sign of life may hang in a request that gets no answer. */
const SIGN_ARRIVES_MS = 2 * MINUTE;
const ANSWER_ARRIVES_MS = 25 * SECOND;

const OUTAGES: Fault[] = [
  { kind: 'silence' },
  { kind: 'disconnect' },
  { kind: 'status', status: 500 },
  { kind: 'status', status: 503 },
  { kind: 'html' },
  { kind: 'empty' },
  { kind: 'internalError' },
];

type Mood = 'busy' | 'calm' | 'unconscious';

interface Span {
  from: number;
  to: number;
}

/**
 * A guard works alone at night, with all that may happen to him, his phone and its network, ten seconds at a time. After
 * each moment it is compared what the guard can hear with what he has done; nothing is asked from the app for that.
 */
export class LoneShift {
  private readonly random: (below: number) => number;
  private readonly phones: LonePhone[];
  private phone: LonePhone;
  private readonly story: string[] = [];
  private readonly begin = clock.now();
  private readonly alarmAfterMs: number;

  private mood: Mood = 'busy';
  private endOutage?: () => void;
  /** When the server could answer the phone, the last one open. */
  private readonly reachable: Span[] = [];
  private isReachable = false;
  /** When it could not, for sure. */
  private lostAt?: number;
  /** When the phone began to show the guard as its user, without a break. */
  private onDutySince?: number;
  private signAt = 0;
  private readonly signs: { at: number; isAnswer: boolean }[] = [];
  /** By the server, from his login until he wants to leave. */
  private isWatched = false;
  private alarmsAtServer = 0;
  /** He can do nothing but wait until the server knows. */
  private isLeaving = false;
  private isSirenOn = false;
  private sirenEndedAt = 0;
  /** The technical alarm has told him, and comes again only after a connection. */
  private isLossKnown = false;
  private keyAt?: number;
  private readonly keys: number[] = [];
  /** Alarms raised with the key that the server has to learn of. */
  private readonly reports: number[] = [];

  constructor(
    private readonly seed: number,
    private readonly server: DevServer,
    api: string,
  ) {
    this.random = generator(seed);
    const profile = server.company.settingsOf(LONE_GUARD.id).alarmprofile!;
    Object.assign(profile, {
      timeAlarmDuration: 15 + this.random(2) * 15,
      requiresConfirmation: this.random(2) === 0,
      alarmPhone: this.random(2) ? '+49 69 90009100' : '',
    });
    this.alarmAfterMs = profile.timeAlarmDuration! * MINUTE;
    this.phones = [new LonePhone(api, {}), new LonePhone(api, {})];
    this.phone = this.phones[1];
  }

  async run(): Promise<void> {
    this.phones[0].putDown();
    await this.during(this.phone.app.open());
    await this.goOnDuty();
    while (clock.now() < this.begin + SHIFT_MS) {
      this.noteReach();
      await this.happen();
      this.noteReach();
      await clock.pass(MOMENT_MS);
      this.compare();
    }
    for (const phone of this.phones) phone.close();
  }

  private chance(oneIn: number): boolean {
    return this.random(oneIn) === 0;
  }

  private tell(text: string): void {
    const seconds = Math.round((clock.now() - this.begin) / SECOND);
    const two = (part: number) => String(part).padStart(2, '0');
    const time = [seconds / 3600, (seconds / 60) % 60, seconds % 60].map((part) => two(Math.floor(part))).join(':');
    this.story.push(`${time} ${text}`);
  }

  private check(isTrue: boolean, fault: string): void {
    expect(isTrue, `shift ${this.seed}: ${fault}\n${this.story.slice(-40).join('\n')}\n`).toBe(true);
  }

  /** Lets time pass until it is done. */
  private async during(work: Promise<unknown>, longestMs = MINUTE): Promise<boolean> {
    let isDone = false;
    const done = () => (isDone = true);
    void work.then(done, done);
    const end = clock.now() + longestMs;
    while (!isDone && clock.now() < end) await clock.pass(SECOND);
    return isDone;
  }

  // What happens

  private async happen(): Promise<void> {
    this.weather();
    this.change();
    if (this.mood !== 'unconscious') await this.act();
    this.controlCentre();
  }

  private weather(): void {
    const { phone } = this;
    if (this.chance(phone.isOnline ? 60 : 25)) {
      const isNoticed = !this.chance(3);
      phone.setNetwork(!phone.isOnline, isNoticed);
      this.tell(`network ${phone.isOnline ? 'on' : 'off'}${isNoticed ? '' : ', unnoticed'}`);
    }
    if (!this.endOutage && this.chance(120)) {
      const fault = OUTAGES[this.random(OUTAGES.length)];
      this.endOutage = this.server.fail(fault);
      this.tell(`server fails: ${JSON.stringify(fault)}`);
    } else if (this.endOutage && this.chance(15)) {
      this.endOutage();
      this.endOutage = undefined;
      this.tell('server works');
    }
    const { databases } = phone;
    if (this.chance(databases.refused ? 20 : 400)) {
      databases.refused = databases.refused ? undefined : /INTO requests/;
      this.tell(`storage ${databases.refused ? 'takes nothing' : 'works'}`);
    }
    if (this.chance(400)) {
      const hours = this.random(2) || -1;
      phone.moveClock(hours * 60 * MINUTE);
      // A phone that was asleep for an hour looks the same: what waits seems to be older.
      if (hours > 0) this.forgetUnheardSigns();
      if (hours > 0) this.reports.length = 0;
      this.tell(`clock turned by ${hours} h`);
    }
    if (!phone.app.gone.aborted && this.chance(500)) {
      if (databases.refused) this.reports.length = 0;
      phone.kill();
      this.tell('app killed');
    }
  }

  private change(): void {
    if (this.mood === 'unconscious') {
      if (!this.chance(200)) return;
      this.mood = 'busy';
      this.tell('he is found');
    } else if (this.chance(300)) {
      this.mood = 'unconscious';
      this.tell('he falls');
    } else if (this.chance(60)) {
      this.mood = this.mood === 'busy' ? 'calm' : 'busy';
    }
  }

  private async act(): Promise<void> {
    const { phone } = this;
    if (phone.app.gone.aborted) this.onDutySince = undefined;
    if (phone.app.gone.aborted) return this.chance(5) ? this.restart() : undefined;
    if (phone.app.onDuty && this.isLeaving) return;
    if (!phone.app.onDuty) return this.chance(4) ? this.goOnDuty() : undefined;
    if (this.chance(400)) return this.changePhone();
    if (this.chance(300)) return this.logOut();
    if (this.chance(500)) this.pressKey();
    this.answerPopups();
    if (this.chance(this.mood === 'busy' ? 8 : 200)) this.touch();
  }

  private touch(isAnswer = false): void {
    document.body.dispatchEvent(new Event('touchstart'));
    this.noteSign(isAnswer);
    this.tell(isAnswer ? 'he answers the warning' : 'he touches the screen');
  }

  private noteSign(isAnswer = false): void {
    this.signAt = clock.now();
    if (this.phone.app.onDuty) this.signs.push({ at: this.signAt, isAnswer });
  }

  private answerPopups(): void {
    const popup = this.phone.app.get(PopupService).open.at(-1);
    if (!popup?.buttons.length || popup.lockedText || !this.chance(3)) return;
    if (popup.settings.title === 'Attention' && !this.isSirenOn) return; // he has not heard it yet
    const isWarning = popup.settings.title === 'Warning';
    this.touch(isWarning);
    if (!isWarning) this.tell(`he taps "${popup.settings.subTitle ?? popup.settings.title}"`);
    popup.tap(popup.buttons[0], new Event('click'));
  }

  private pressKey(): void {
    const { sosKey } = this.phone.handset;
    this.tell('he holds the red key');
    const isUp = this.isSirenOn || clock.now() - (this.keys.at(-1) ?? 0) < MINUTE; // one more changes nothing
    if (!isUp) this.reports.push(clock.now());
    sosKey?.(4000);
    sosKey?.();
    this.keyAt = clock.now();
    this.keys.push(this.keyAt);
  }

  private controlCentre(): void {
    if (!this.isSirenOn || !this.chance(12)) return;
    this.server.raiseEvent('alarm:confirmed', undefined, LONE_GUARD.username);
    this.tell('the control centre confirms');
  }

  private async restart(): Promise<void> {
    this.phone.restart();
    this.tell('he starts the app');
    await this.open();
  }

  private async open(): Promise<void> {
    await this.during(this.phone.app.open());
    this.isLeaving = false;
    this.keyAt = undefined;
    // The app counts on from his last sign of life, unless that is long ago.
    if (clock.now() - this.signAt > this.alarmAfterMs) this.noteSign();
  }

  private async changePhone(): Promise<void> {
    this.onDutySince = undefined;
    this.phone.putDown();
    this.phone = this.phones.find((phone) => phone !== this.phone)!;
    this.phone.pickUp();
    this.tell('he takes the other phone');
    this.signs.length = this.reports.length = 0; // this phone knows nothing of them
    await this.open();
    this.signAt = clock.now(); // it may begin to count only now
  }

  private async goOnDuty(): Promise<void> {
    this.tell('he logs in');
    const isDone = await this.during(this.phone.app.logIn(LONE_GUARD.username));
    this.noteSign();
    this.isLeaving = false;
    if (this.phone.app.onDuty) this.isWatched = true;
    else this.tell(`no login${isDone ? '' : ' yet'}`);
  }

  private async logOut(): Promise<void> {
    this.tell('he logs out');
    this.noteSign();
    this.isLeaving = true;
    this.isWatched = false;
    await this.during(this.phone.app.logOutProperly(), MOMENT_MS);
  }

  // What must be

  private noteReach(): void {
    const isReachable = this.phone.isOnline && !this.endOutage && !this.phone.app.gone.aborted;
    const now = clock.now();
    if (isReachable === this.isReachable) return;
    this.isReachable = isReachable;
    if (isReachable) this.reachable.push({ from: now, to: Infinity });
    else this.reachable.at(-1)!.to = now;
    this.lostAt = isReachable ? undefined : now;
  }

  /** For so long without a break. */
  private wasReachable(from: number, ms: number, to = clock.now()): boolean {
    return this.reachable.some((span) => Math.min(span.to, to) - Math.max(span.from, from) >= ms);
  }

  private compare(): void {
    const { phone, alarmAfterMs } = this;
    const now = clock.now();
    const isOnDuty = phone.app.onDuty === LONE_GUARD.username && !this.isLeaving;
    if (!isOnDuty && this.onDutySince !== undefined) this.forgetUnheardSigns(); // they belong to his session
    if (!isOnDuty) this.onDutySince = undefined;
    else this.onDutySince ??= now - MOMENT_MS;

    this.judgeServer(now);
    const wasOn = this.isSirenOn;
    this.isSirenOn = phone.handset.hasPlayed('alarm');
    if (this.isSirenOn && !wasOn) this.judgeSiren(now);
    if (wasOn && !this.isSirenOn) this.signAt = this.sirenEndedAt = now; // he has ended it, or the control centre has seen to him
    const isConnected = this.isReachable && !this.isSirenOn;
    const connectedSince = Math.max(this.reachable.at(-1)?.from ?? now, this.sirenEndedAt);
    if (isConnected && now - connectedSince > FINDS_SERVER_MS) this.isLossKnown = false;
    if (this.onDutySince === undefined) {
      this.isLossKnown = false;
      return;
    }

    const stillMs = now - this.signAt;
    const hasSettled = now - this.onDutySince > SIREN_AFTER_MS;
    if (hasSettled && stillMs > alarmAfterMs + SIREN_AFTER_MS)
      this.check(this.isSirenOn, 'nobody hears that he does not move');

    const deafMs = now - Math.max(this.lostAt ?? Infinity, this.onDutySince);
    if (deafMs > CONNECTION_MS + SIREN_AFTER_MS && deafMs <= CONNECTION_MS + SIREN_AFTER_MS + MOMENT_MS) {
      const isHeard = this.isLossKnown || phone.handset.hasPlayed('alarm', 2 * MINUTE);
      this.check(isHeard, 'nobody hears that he cannot be reached');
    }
    for (const report of this.reports.filter((at) => this.wasReachable(Math.max(at, this.onDutySince!), MINUTE))) {
      const isThere = this.server.company.alarms.some(
        ({ kind, time }) => kind === 'manual' && Math.abs(Date.parse(time) - report) < MOMENT_MS,
      );
      this.check(isThere, 'the server has not heard of the red key');
      this.reports.splice(this.reports.indexOf(report), 1);
    }
    if (this.keyAt && now - this.keyAt > SIREN_AFTER_MS) {
      this.check(phone.handset.hasPlayed('alarm', now - this.keyAt), 'nobody hears his red key');
      this.keyAt = undefined;
    }
  }

  private judgeSiren(now: number): void {
    const title = this.phone.app.get(PopupService).open.at(-1)?.settings.subTitle;
    this.tell(`siren: ${title}`);
    if (title === 'Alarm executed') {
      this.check(now - (this.keys.at(-1) ?? 0) < MINUTE, 'nobody has touched the red key');
    } else if (title === 'Technical alarm triggered') {
      this.isLossKnown = true;
      this.check(!this.wasReachable(now - CONNECTION_MS, FINDS_SERVER_MS), 'the server could be reached');
    } else {
      this.check(!this.hasMoved(now), 'he has given a sign of life in time');
      const hasSettled = now - (this.onDutySince ?? now) > 2 * MINUTE;
      const wasWarned = this.phone.handset.hasPlayed('notification2', 2 * MINUTE) || now - this.sirenEndedAt < MINUTE;
      const hasAnswered = this.signs.some(({ at, isAnswer }) => isAnswer && now - at < 2 * MINUTE);
      if (hasSettled) this.check(wasWarned || hasAnswered, 'nobody has warned him');
    }
  }

  private forgetUnheardSigns(): void {
    const heard = this.signs.filter(({ at }) => this.wasReachable(at, SIGN_ARRIVES_MS));
    this.signs.splice(0, Infinity, ...heard);
  }

  /** Shortly before, and the server could hear of it. */
  private hasMoved(alarmAt: number): boolean {
    return this.signs.some(({ at, isAnswer }) => {
      const isInTime = at < alarmAt && alarmAt - at < this.alarmAfterMs - MINUTE / 2;
      return isInTime && this.wasReachable(at, isAnswer ? ANSWER_ARRIVES_MS : SIGN_ARRIVES_MS, alarmAt);
    });
  }

  private judgeServer(now: number): void {
    const { server, signAt, alarmAfterMs } = this;
    server.timeAlarms.checkAll();
    const alarms = server.company.alarms.filter(({ userId, kind }) => userId === LONE_GUARD.id && kind === 'time');
    for (const alarm of alarms.slice(this.alarmsAtServer)) {
      this.tell(`the server raises an alarm for ${alarm.time.slice(11, 19)}`);
      this.check(!this.hasMoved(Date.parse(alarm.time)), 'the server has heard from him in time');
    }
    this.alarmsAtServer = alarms.length;
    if (!this.isWatched || now - signAt < alarmAfterMs + SIREN_AFTER_MS) return;
    // While an alarm is up, older signs of life are held back.
    const isHeard = this.wasReachable(signAt, SIGN_ARRIVES_MS, signAt + alarmAfterMs);
    const last = Date.parse(alarms.at(-1)?.time ?? '') || 0;
    this.check(last > (isHeard ? signAt : signAt - alarmAfterMs), 'the server does not know that he does not move');
  }
}
