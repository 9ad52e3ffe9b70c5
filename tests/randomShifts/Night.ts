import { expect } from 'vitest';
import { clock } from 'phone/testing/clock';
import type { DevServer } from 'server/DevServer';
import { generator } from 'tests/queue/generator';
import { LonePhone } from 'tests/randomShifts/LonePhone';
import { Reach } from 'tests/randomShifts/Reach';

export const SECOND = 1000;
export const MINUTE = 60 * SECOND;
export const HOUR = 60 * MINUTE;
/** The night goes on from one moment to the next. */
export const MOMENT_MS = 10 * SECOND;
/** A sign of life may hang in a request that gets no answer. */
const SIGN_ARRIVES_MS = 2 * MINUTE;

const GUARD = { id: 103, username: 'nowak' };

interface Sign {
  at: number;
  /** To a warning: it goes out again and again, unless the server keeps it waiting. */
  isAnswer: boolean;
}

/** What has happened so far to a guard who works alone. Who plays it writes it down, and the judge goes by it. */
export class Night {
  readonly guard = GUARD;
  readonly alarmAfterMs: number;
  readonly isCallWanted: boolean;
  readonly reach = new Reach();
  readonly begin = clock.now();
  phone: LonePhone;
  isServerDown = false;
  /** It takes requests and never answers them. */
  isServerSilent = false;
  mood: 'busy' | 'calm' | 'unconscious' = 'busy';

  /** When he gave his last sign of life, whoever has heard of it. */
  signAt = 0;
  /** Somebody was logged in then. */
  isSignSent = false;
  /** When he had the phone in his hands, the last time: also to start it, or to log in. */
  handledAt = 0;
  readonly signs: Sign[] = [];
  /** When he tapped on a warning, the last time. */
  answeredAt = 0;
  /** When the phone began to show him as its user, without a break. */
  onDutySince?: number;
  /** By the server, from his login until he wants to leave. */
  isWatched = false;
  /** He can do nothing but wait until the server knows. */
  isLeaving = false;
  isSirenOn = false;
  /** The red key was held and nobody has heard the siren yet. */
  keyAt?: number;
  readonly keys: number[] = [];
  /** Alarms raised with the key that the server has to learn of. */
  readonly reports: number[] = [];
  /** When the phone fell asleep, the last time, and when it was given time again. */
  sleptAt = -Infinity;
  wokeAt = -Infinity;
  /** When somebody has set the phone's clock and the app could not tell by how much, the last time. */
  clockTurnedAt = 0;
  /** When the phone was allowed to call somebody, the last time. It asks for that now and then. */
  callsAllowedAt = -Infinity;
  /** When the storage began to work again: what it had refused is still to come. */
  storageMendedAt = -Infinity;
  /** Since when the siren of a time alarm is on that the control centre has to hear of. */
  helpWantedAt?: number;
  private readonly phones: LonePhone[];
  private readonly random: (below: number) => number;
  private readonly story: string[] = [];

  constructor(
    readonly seed: number,
    readonly server: DevServer,
    api: string,
  ) {
    this.random = generator(seed);
    const settings = server.company.settingsOf(GUARD.id);
    const profile = settings.alarmprofile!;
    Object.assign(profile, {
      timeAlarmDuration: 15 + this.random(2) * 15,
      requiresConfirmation: this.random(2) === 0,
      functionTest: this.random(2) === 0,
      alarmPhone: this.random(2) ? '+49 69 90009100' : '',
    });
    settings.gps = { active: false };
    this.alarmAfterMs = profile.timeAlarmDuration! * MINUTE;
    this.isCallWanted = !!profile.alarmPhone;
    const spare = new LonePhone(api, {});
    spare.putDown();
    this.phone = new LonePhone(api, {});
    this.phones = [spare, this.phone];
  }

  get otherPhone(): LonePhone {
    return this.phones.find((phone) => phone !== this.phone)!;
  }

  end(): void {
    for (const phone of this.phones) phone.close();
  }

  chance(oneIn: number): boolean {
    return this.random(oneIn) === 0;
  }

  /** A whole number. */
  between(least: number, most: number): number {
    return least + this.random(most - least + 1);
  }

  tell(text: string): void {
    const seconds = Math.round((clock.now() - this.begin) / SECOND);
    const two = (part: number) => String(part).padStart(2, '0');
    const time = [seconds / 3600, (seconds / 60) % 60, seconds % 60].map((part) => two(Math.floor(part))).join(':');
    this.story.push(`${time} ${text}`);
  }

  check(isTrue: boolean, fault: string): void {
    expect(isTrue, `shift ${this.seed}: ${fault}\n${this.story.slice(-40).join('\n')}\n`).toBe(true);
  }

  noteReach(): void {
    const { phone } = this;
    this.reach.note(phone.isOnline && !this.isServerDown && !phone.isOff && !phone.isAsleep);
  }

  noteSign(isAnswer = false): void {
    this.signAt = this.handledAt = clock.now();
    if (isAnswer) this.answeredAt = this.signAt;
    // What he does while an alarm is up is held back, or goes out at its end.
    this.isSignSent = !!this.phone.app.guard && !this.isSirenOn;
    if (this.isSignSent) this.signs.push({ at: this.signAt, isAnswer: isAnswer && !this.isServerSilent });
  }

  /** After an alarm the phone counts from what he did last, and tells the server. */
  goOnFrom(signAt: number): void {
    this.signAt = signAt;
    this.isSignSent = clock.now() - signAt < this.alarmAfterMs; // an older one only makes the phone ask him
    this.signs.push({ at: signAt, isAnswer: false });
  }

  /** Somebody has set the phone's clock ahead: what waits on it seems to be older than it is. */
  forgetWhatWaits(): void {
    this.forgetUnheardSigns();
    this.reports.length = 0;
    this.helpWantedAt = undefined;
  }

  /** They belong to a session that has ended. */
  forgetUnheardSigns(): void {
    const heard = this.signs.filter(({ at }) => this.isHeard(at));
    this.signs.splice(0, Infinity, ...heard);
  }

  /** The server must have learned of a sign of life by then. */
  isHeard(signAt: number, by = clock.now()): boolean {
    return this.reach.lasted(SIGN_ARRIVES_MS, signAt, by);
  }

  async wakePhone(): Promise<void> {
    await this.phone.wakeUp();
    this.wokeAt = clock.now();
    this.noteReach();
  }
}
