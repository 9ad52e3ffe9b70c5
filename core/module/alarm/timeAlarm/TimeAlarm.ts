import { Injectable, inject } from '@angular/core';
import { AlarmDAO } from 'core/module/alarm/AlarmDAO';
import type { AlarmProfile } from 'core/module/alarm/AlarmProfile';
import { AlarmTimer } from 'core/module/alarm/AlarmTimer';
import { Countdown } from 'core/module/alarm/Countdown';
import { LastSignSessionStorage } from 'core/module/alarm/timeAlarm/LastSignSessionStorage';
import { PreAlarm } from 'core/module/alarm/timeAlarm/PreAlarm';
import { TimeAlarmActivityNotifier } from 'core/module/alarm/timeAlarm/TimeAlarmActivityNotifier';
import { Log } from 'core/utils/log/Log';
import { StateService } from 'core/utils/navigation/StateService';
import { Time } from 'core/utils/time/Time';
import type { NativeTimer } from 'core/utils/timer/NativeTimer';

const LOCK = 'time_alarm';
/** A sign of life often goes out twice, and only its first answer counts. A newer sign always does. */
const SAME_ANSWER_MS = 500;
/** The app may have died in the last moments before the alarm. Whoever opens it later than that is at work again. */
const LONGEST_START_MS = 60_000;
/** Nobody can answer a warning in less, and it may come late when the phone has slept. */
const SHORTEST_WARNING_MS = 28_000;

/** Goes off when a guard has not moved for too long. The server counts the same time, from the same sign of life. */
@Injectable({ providedIn: 'root' })
export class TimeAlarm {
  private readonly alarms = inject(AlarmDAO);
  private readonly lastSign = inject(LastSignSessionStorage);
  private readonly log = inject(Log);
  private readonly notifier = inject(TimeAlarmActivityNotifier);
  private readonly preAlarm = inject(PreAlarm);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly alarm = new AlarmTimer({
    timer: 'ta',
    name: 'TimeAlarm',
    alarm: { subTitleI18n: 'TIME_ALARM_EXECUTED', templateI18n: 'TIME_ALARM_EXECUTED_HINT' },
    onLastMoments: () => this.notifier.suspend(),
    onLastChance: () => this.notifier.resume(),
    isExpected: () => performance.now() - this.warnedAt >= SHORTEST_WARNING_MS,
    onEnd: () => {
      this.isRaised = true;
      this.preAlarm.close();
      if (this.isUnheard) this.report();
    },
  });
  private readonly warning = new Countdown('taw');
  private profile?: AlarmProfile;
  /** By the clock of `performance`: when the guard gave the sign that the timers count from. */
  private countsFrom = 0;
  /** The server knows nothing of that sign. It counts from another one or, after an alarm, not at all. */
  private isUnheard = false;
  private isRaised = false;
  /** By the same clock; not yet since the timers run. */
  private warnedAt = Infinity;

  /** Until the alarm; nothing while it does not run. */
  get oTimer(): NativeTimer | undefined {
    return this.alarm.handle;
  }

  /** Until the warning. */
  get oWarnTimer(): NativeTimer | undefined {
    return this.warning.timer;
  }

  /** An app that has started anew goes on counting, like the server: it may have done so by itself. */
  activate(profile: AlarmProfile, isRestored = false): void {
    const sign = isRestored ? this.lastSign.get() : undefined;
    const stillMs = sign ? Math.max(0, Date.now() - sign.at) : 0;
    const isOver = stillMs > profile.timeAlarm.tilAlarmInMs! + LONGEST_START_MS;
    this.profile = profile;
    this.isRaised = false;
    this.countsFrom = 0;
    this.time.resetLock(LOCK);
    this.notifier.activate((timeOffset) => this.restart(timeOffset));
    this.startTimers(isOver ? 0 : stillMs, isOver || !!sign?.isUnheard);
    if (isOver) this.notifier.report();
    this.log.file.info('TimeAlarm - activated');
  }

  deactivate(): void {
    if (!this.profile) return;
    this.profile = undefined;
    this.notifier.deactivate();
    this.alarm.stop();
    this.warning.stop();
    this.preAlarm.close();
    this.log.file.info('TimeAlarm - deactivated');
  }

  /** After an alarm. The tap that ended it was reported a moment ago, but then nothing got out. */
  resume(): void {
    if (!this.profile) return;
    this.isRaised = false;
    this.time.resetLock(LOCK);
    this.notifier.resume();
    // Without a connection only the phone can look after him.
    if (!this.alarm.isRunning) this.startTimers(0, true);
    this.notifier.report();
  }

  /** The server does not raise this alarm by itself, and nobody could confirm what he has not heard of. */
  private report(): void {
    this.alarms.reportAlarm().catch((error: unknown) => void this.log.error('Alarm not reported', error));
  }

  private restart(timeOffset: number): void {
    // What was still on its way when the alarm went off does not take it back.
    if (!this.profile || this.isRaised) return;
    const isOlder = performance.now() - timeOffset < this.countsFrom;
    if (this.alarm.isRunning && isOlder) return;
    if (!this.alarm.isRunning || !this.warning.isRunning) this.preAlarm.answer();
    this.startTimers(timeOffset);
  }

  private startTimers(timeOffset = 0, isUnheard = false): void {
    const givenAt = performance.now() - timeOffset;
    const isSameAnswer = this.time.tempLock(LOCK, SAME_ANSWER_MS) && givenAt - this.countsFrom < SAME_ANSWER_MS;
    if (isSameAnswer && !this.isUnheard) return;
    const { tilAlarmInMs = 0, tilWarningInMs = 0 } = this.profile!.timeAlarm;
    this.countsFrom = givenAt;
    this.isUnheard = isUnheard;
    this.lastSign.set({ at: Date.now() - timeOffset, isUnheard }).catch(() => undefined); // only a new start of the app needs it
    // An answer may have come in the last moments.
    if (this.alarm.isInLastMoments) this.notifier.resume();
    this.warnedAt = Infinity;
    this.alarm.start(tilAlarmInMs - timeOffset, { log: {} });
    this.warning.start(tilWarningInMs - timeOffset, () => this.warn(), { log: { bulk: true } });
  }

  private warn(): void {
    this.warnedAt = performance.now();
    const { profile, alarm } = this;
    if (profile && alarm.isRunning && this.states.isLoggedIn()) void this.preAlarm.open(profile, () => alarm.handle);
  }
}
