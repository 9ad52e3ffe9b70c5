import { clock } from 'phone/testing/clock';
import { PopupService } from 'core/utils/popup/PopupService';
import type { LoneApp } from 'tests/randomShifts/LoneApp';
import { HOUR, MINUTE, MOMENT_MS, type Night, SECOND } from 'tests/randomShifts/Night';

/** A call begins before the siren does, and the siren with a pause. */
const SIREN_AFTER_MS = 25 * SECOND;
const CONNECTION_MS = 5 * MINUTE;
/** After a sleep the phone warns before it calls for help, also when it woke up shortly before. */
const LAST_CHANCE_MS = MINUTE;
/** So long may the phone need until it has found out that the server answers again. */
const FINDS_SERVER_MS = 100 * SECOND;
const ANSWER_ARRIVES_MS = 25 * SECOND;
/** Whoever tries out his alarm is taken to be well for so long after a touch. */
const TEST_SPEAKS_FOR_MS = 10 * MINUTE;

/**
 * After each moment it is compared what can be heard, in the guard's pocket and at the control centre, with what he has
 * done. Nothing is asked from the app for that.
 */
export class Judge {
  private alarmsAtServer = 0;
  private sirenEndedAt = 0;
  /** Whose siren was heard last. */
  private sounding?: LoneApp;
  /** The technical alarm has told him, and comes again only after a connection. */
  private isLossKnown = false;
  private test?: { from: number; to: number };

  constructor(private readonly night: Night) {}

  compare(): void {
    const { night } = this;
    const { phone } = night;
    const now = clock.now();
    const isOnDuty = phone.app.onDuty === night.guard.username && !night.isLeaving;
    if (!isOnDuty && night.onDutySince !== undefined) night.forgetUnheardSigns(); // they belong to his session
    if (isOnDuty && night.onDutySince === undefined) this.beginDuty(now);
    if (!isOnDuty) night.onDutySince = undefined;
    if (phone.app.alarmTest) {
      const isSame = !!this.test && now - this.test.to < 2 * MOMENT_MS;
      this.test = { from: isSame ? this.test!.from : now, to: now };
    }
    if (!phone.isAsleep) this.judgePhone(now);
    this.judgeServer(now);
  }

  /** After a test that he has passed the phone begins to count, whenever he touched it last. */
  private beginDuty(now: number): void {
    const { night } = this;
    night.onDutySince = now - MOMENT_MS;
    if (this.test && now - this.test.to < 2 * MOMENT_MS) night.signAt = now;
  }

  private judgePhone(now: number): void {
    const { night } = this;
    const { reach } = night;
    const wasOn = night.isSirenOn;
    const { phone } = night;
    const { handset } = phone;
    const isHeard = handset.hasPlayed('alarm') || (wasOn && handset.isCalling);
    night.isSirenOn = !phone.isOff && !phone.app.alarmTest && isHeard;
    if (wasOn && !night.isSirenOn) this.endSiren(now);
    if (night.isSirenOn) this.sounding = phone.app;
    if (night.isSirenOn && !wasOn) this.judgeSiren(now);
    const connectedSince = Math.max(reach.since, this.sirenEndedAt);
    const isConnected = reach.isOpen && !night.isSirenOn && now - connectedSince > FINDS_SERVER_MS;
    if (isConnected || night.onDutySince === undefined) this.isLossKnown = false;
    if (night.onDutySince === undefined) return;

    this.expectTimeAlarm(now);
    this.expectTechnicalAlarm(now, night.onDutySince);
    this.expectManualAlarm(now, night.onDutySince);
  }

  /** He has done that, maybe long ago: the control centre confirms late. Or the app has just died. */
  private endSiren(now: number): void {
    const { night } = this;
    this.sirenEndedAt = now;
    night.helpWantedAt = undefined;
    const isSameApp = !night.phone.isOff && night.phone.app === this.sounding;
    if (isSameApp && night.onDutySince !== undefined) night.goOnFrom(night.handledAt);
  }

  private expectTimeAlarm(now: number): void {
    const { night } = this;
    const dueAt = Math.max(night.signAt + night.alarmAfterMs, this.sirenEndedAt + LAST_CHANCE_MS);
    if (this.settledFor(now) <= SIREN_AFTER_MS || now <= dueAt + SIREN_AFTER_MS) return;
    night.check(night.isSirenOn, 'nobody hears that he does not move');
  }

  private expectTechnicalAlarm(now: number, onDutySince: number): void {
    const { night } = this;
    const deafSince = Math.max(night.reach.lostAt ?? Infinity, onDutySince, this.sirenEndedAt);
    const dueAt = Math.max(deafSince + CONNECTION_MS, night.wokeAt) + LAST_CHANCE_MS + SIREN_AFTER_MS;
    if (now <= dueAt || now > dueAt + MOMENT_MS) return;
    const isHeard = this.isLossKnown || night.phone.handset.hasPlayed('alarm', 2 * MINUTE);
    night.check(isHeard, 'nobody hears that he cannot be reached');
  }

  private expectManualAlarm(now: number, onDutySince: number): void {
    const { night } = this;
    const { reports } = night;
    for (const report of reports.filter((at) => night.reach.lasted(MINUTE, Math.max(at, onDutySince)))) {
      const isThere = night.server.company.alarms.some(
        ({ kind, time }) => kind === 'manual' && Math.abs(Date.parse(time) - report) < MOMENT_MS,
      );
      night.check(isThere, 'the server has not heard of the red key');
      reports.splice(reports.indexOf(report), 1);
    }
    if (!night.keyAt || now - night.keyAt <= SIREN_AFTER_MS) return;
    night.check(night.phone.handset.hasPlayed('alarm', now - night.keyAt), 'nobody hears his red key');
    night.keyAt = undefined;
  }

  private judgeSiren(now: number): void {
    const { night } = this;
    const { phone, reach } = night;
    const title = phone.app.get(PopupService).open.at(-1)?.settings.subTitle;
    night.tell(`siren: ${title}`);
    const calls = phone.handset.called.splice(0);
    const isAllowed = phone.permissions.calls && now - night.callsAllowedAt > MINUTE;
    const canCall = night.isCallWanted && isAllowed && this.settledFor(now) > 2 * MINUTE;
    if (canCall) night.check(calls.length > 0, 'nobody is called');

    if (title === 'Alarm executed') {
      night.check(now - (night.keys.at(-1) ?? 0) < MINUTE, 'nobody has touched the red key');
    } else if (title === 'Technical alarm triggered') {
      this.isLossKnown = true;
      night.check(!reach.lasted(FINDS_SERVER_MS, now - CONNECTION_MS), 'the server could be reached');
      const isBack = reach.isOpen && reach.since - night.wokeAt < SECOND && now - night.wokeAt < MINUTE;
      const wasThere = reach.lasted(SECOND, night.sleptAt - CONNECTION_MS / 2, night.sleptAt);
      night.check(!(isBack && wasThere), 'the phone has only slept');
    } else {
      if (this.settledFor(now) > 2 * MINUTE) night.helpWantedAt = now;
      night.check(!this.hasMoved(now), 'he has given a sign of life in time');
      const wasWarned = phone.handset.hasPlayed('notification2', 2 * MINUTE);
      // The warning that he has answered stays open while the phone sleeps.
      const sleptMs = night.sleptAt > night.answeredAt ? night.wokeAt - night.sleptAt : 0;
      const hasAnswered = now - night.answeredAt - sleptMs < 2 * MINUTE;
      const wasWatched = now - (night.onDutySince ?? now) > 2 * MINUTE;
      if (wasWatched) night.check(wasWarned || hasAnswered, 'nobody has warned him');
      night.forgetUnheardSigns(); // from now on they are held back
    }
  }

  private judgeServer(now: number): void {
    const { night } = this;
    const { company, timeAlarms } = night.server;
    timeAlarms.checkAll();
    const alarms = company.alarms.filter(({ userId, kind }) => userId === night.guard.id && kind !== 'test');
    for (const { kind, time } of alarms.slice(this.alarmsAtServer)) {
      const at = Date.parse(time);
      if (kind === 'manual' && this.hasHeldKey(at)) continue;
      night.tell(
        `the control centre hears of an alarm at ${time.slice(11, 19)}, raised by the ${kind === 'time' ? 'server' : 'phone'}`,
      );
      const isTimeKnown = kind === 'time' || at > night.clockTurnedAt;
      if (isTimeKnown) night.check(!this.hasMoved(at), 'the server has heard from him in time');
      const isTest = kind === 'manual' && !!this.test && at >= this.test.from && at <= this.test.to;
      night.check(!isTest, 'it was only a test');
    }
    this.alarmsAtServer = alarms.length;
    // The phone's own may come long after it was raised.
    const alarmAt = Math.max(0, ...alarms.map(({ time }) => Date.parse(time)));
    if (night.helpWantedAt && night.reach.lasted(MINUTE, night.helpWantedAt)) {
      const isKnown = alarmAt > night.helpWantedAt - night.alarmAfterMs;
      const isCounting = company.lastActivity[night.guard.id] !== undefined;
      night.check(isKnown || isCounting, 'the control centre never hears of the siren');
      night.helpWantedAt = undefined;
    }
    if (night.isWatched && !night.isSirenOn) this.expectServer(now, alarmAt);
  }

  private expectServer(now: number, alarmAt: number): void {
    const { night } = this;
    const { signAt, handledAt, alarmAfterMs } = night;
    const testSpeaksFor = (touchedAt: number) => (this.test && this.test.to > touchedAt ? TEST_SPEAKS_FOR_MS : 0);
    const heardAt = night.server.company.lastActivity[night.guard.id] ?? 0;
    const isHis = heardAt <= handledAt + testSpeaksFor(handledAt) + MINUTE;
    night.check(isHis, 'something else has given a sign of life for him');
    if (now < Math.max(signAt, handledAt) + alarmAfterMs + testSpeaksFor(signAt) + SIREN_AFTER_MS) return;
    const isCounting = night.isSignSent && night.isHeard(signAt, signAt + alarmAfterMs);
    // It may have called for help while he still tried out his alarm.
    const movedAt = Math.min(signAt, handledAt);
    if (isCounting) night.check(alarmAt > movedAt, 'the server does not know that he does not move');
  }

  /** Shortly before, and the server could hear of it. */
  private hasMoved(alarmAt: number): boolean {
    const { night } = this;
    return night.signs.some(({ at, isAnswer }) => {
      const isInTime = at < alarmAt && alarmAt - at < night.alarmAfterMs - MINUTE / 2;
      if (!isInTime) return false;
      return isAnswer ? night.reach.lasted(ANSWER_ARRIVES_MS, at, alarmAt) : night.isHeard(at, alarmAt);
    });
  }

  /** The phone's clock may have been turned by hours since. */
  private hasHeldKey(alarmAt: number): boolean {
    return this.night.keys.some((at) => {
      const apartMs = Math.abs(at - alarmAt) % HOUR;
      return Math.min(apartMs, HOUR - apartMs) < MOMENT_MS;
    });
  }

  /** How long the phone has been watching over him. It takes a clock that was set ahead for a sleep. */
  private settledFor(now: number): number {
    const { onDutySince = now, wokeAt, clockTurnedAt } = this.night;
    return now - Math.max(onDutySince, Math.max(wokeAt, clockTurnedAt) + LAST_CHANCE_MS);
  }
}
