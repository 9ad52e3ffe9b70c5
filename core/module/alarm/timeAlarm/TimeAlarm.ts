import { Injectable, inject } from '@angular/core';
import type { Alarm } from 'core/module/alarm/Alarm';
import type { AlarmProfile } from 'core/module/alarm/AlarmProfile';
import { Countdown } from 'core/module/alarm/Countdown';
import { PreAlarm } from 'core/module/alarm/timeAlarm/PreAlarm';
import { TimeAlarmActivityNotifier } from 'core/module/alarm/timeAlarm/TimeAlarmActivityNotifier';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { StateService } from 'core/utils/navigation/StateService';
import { Time } from 'core/utils/time/Time';
import type { NativeTimer } from 'core/utils/timer/NativeTimer';

const ALARM: Alarm = { subTitleI18n: 'TIME_ALARM_EXECUTED', templateI18n: 'TIME_ALARM_EXECUTED_HINT' };
const LOCK = 'time_alarm';
/** A sign of life often goes out twice, and only its first answer counts. */
const SAME_ANSWER_MS = 500;
const LAST_MOMENTS_MS = 3000;
const ALARM_AFTER_MS = 500;

/** Goes off when a guard has not moved for too long. The server counts the same time, from the same sign of life. */
@Injectable({ providedIn: 'root' })
export class TimeAlarm {
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly notifier = inject(TimeAlarmActivityNotifier);
  private readonly preAlarm = inject(PreAlarm);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly alarm = new Countdown('ta');
  private readonly warning = new Countdown('taw');
  private readonly lastMoments = new Countdown('tas');
  private profile?: AlarmProfile;
  /** By the clock of `performance`: when the guard gave the sign that the timers count from. */
  private countsFrom = 0;
  private isRaised = false;

  /** Until the alarm; nothing while it does not run. */
  get oTimer(): NativeTimer | undefined {
    return this.alarm.timer;
  }

  /** Until the warning. */
  get oWarnTimer(): NativeTimer | undefined {
    return this.warning.timer;
  }

  activate(profile: AlarmProfile): void {
    this.profile = profile;
    this.isRaised = false;
    this.time.resetLock(LOCK);
    this.startTimers();
    this.notifier.activate((timeOffset) => this.restart(timeOffset));
    this.log.file.info('TimeAlarm - activated');
  }

  deactivate(): void {
    if (!this.profile) return;
    this.profile = undefined;
    this.notifier.deactivate();
    for (const countdown of [this.alarm, this.warning, this.lastMoments]) countdown.stop();
    this.preAlarm.close();
    this.log.file.info('TimeAlarm - deactivated');
  }

  /** After an alarm. The tap that ended it was reported a moment ago, but then nothing got out. */
  resume(): void {
    if (!this.profile) return;
    this.isRaised = false;
    this.time.resetLock(LOCK);
    this.notifier.resume();
    this.notifier.report();
  }

  private restart(timeOffset: number): void {
    // What was still on its way when the alarm went off does not take it back.
    if (!this.profile || this.isRaised) return;
    const isOlder = performance.now() - timeOffset < this.countsFrom;
    if (this.alarm.isRunning && isOlder) return;
    if (!this.alarm.isRunning || !this.warning.isRunning) this.preAlarm.answer();
    this.startTimers(timeOffset);
  }

  private startTimers(timeOffset = 0): void {
    if (this.time.tempLock(LOCK, SAME_ANSWER_MS)) return;
    const { tilAlarmInMs = 0, tilWarningInMs = 0 } = this.profile!.timeAlarm;
    const alarmInMs = tilAlarmInMs - timeOffset;
    this.countsFrom = performance.now() - timeOffset;
    // An answer may have come in the last moments.
    if (!this.lastMoments.isRunning) this.notifier.resume();
    this.alarm.start(alarmInMs, () => void this.raise(), { log: {} });
    this.warning.start(tilWarningInMs - timeOffset, () => this.warn(), { log: { bulk: true } });
    this.lastMoments.start(alarmInMs - LAST_MOMENTS_MS, () => this.notifier.suspend());
  }

  private warn(): void {
    const { profile, alarm } = this;
    if (profile && alarm.isRunning && this.states.isLoggedIn()) void this.preAlarm.open(profile, () => alarm.timer);
  }

  private async raise(): Promise<void> {
    this.isRaised = true;
    this.notifier.suspend();
    this.preAlarm.close();
    await this.time.delay(ALARM_AFTER_MS);
    if (!this.profile) return; // he has just logged out
    this.hooks.execute(this.hooks.HOOK.ALARM, ALARM);
    this.log.file.info('TimeAlarm - executed');
  }
}
