import { Injectable, inject } from '@angular/core';
import { AlarmDAO } from 'core/module/alarm/AlarmDAO';
import type { AlarmProfile } from 'core/module/alarm/AlarmProfile';
import { AlarmTimer, WARNING_MS } from 'core/module/alarm/AlarmTimer';
import { Countdown } from 'core/module/alarm/Countdown';
import { LastSignSessionStorage } from 'core/module/alarm/timeAlarm/LastSignSessionStorage';
import { PreAlarm } from 'core/module/alarm/timeAlarm/PreAlarm';
import { TimeAlarmActivityNotifier } from 'core/module/alarm/timeAlarm/TimeAlarmActivityNotifier';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { StateService } from 'core/utils/navigation/StateService';
import type { NativeTimer } from 'core/utils/timer/NativeTimer';

/** Answers to signs of life so close together belong to one tap, which often goes out twice. */
const SAME_SIGN_MS = 500;
/** The app may have died in the last moments before the alarm. Whoever opens it later than that is at work again. */
const LONGEST_START_MS = 60_000;
const CLOCK_TURNED_MS = 1000;

/** Goes off when a guard has not moved for too long. The server counts the same time, from the same sign of life. */
@Injectable({ providedIn: 'root' })
export class TimeAlarm {
  private readonly alarms = inject(AlarmDAO);
  private readonly hooks = inject(HookService);
  private readonly lastSign = inject(LastSignSessionStorage);
  private readonly log = inject(Log);
  private readonly notifier = inject(TimeAlarmActivityNotifier);
  private readonly preAlarm = inject(PreAlarm);
  private readonly states = inject(StateService);
  private readonly alarm = new AlarmTimer({
    timer: 'ta',
    name: 'TimeAlarm',
    alarm: { subTitleI18n: 'TIME_ALARM_EXECUTED', templateI18n: 'TIME_ALARM_EXECUTED_HINT' },
    warnedAt: () => this.warnedAt,
    onLastMoments: () => this.notifier.suspend(),
    onDelay: () => this.notifier.resume(),
    onEnd: () => {
      this.isRaised = true;
      this.preAlarm.close();
    },
    onAlarm: () => this.isUnheard && this.report(),
  });
  private readonly warning = new Countdown('taw');
  private profile?: AlarmProfile;
  private deregister?: () => void;
  /** By the clock of `performance`: when the guard gave the sign that the timers count from. */
  private countsFrom = 0;
  /** The same moment by the phone's clock, as that went then. */
  private countsFromDate = 0;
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
    const { tilAlarmInMs = 0, tilWarningInMs = 0 } = profile.timeAlarm;
    const sign = isRestored ? this.lastSign.get() : undefined;
    const stillMs = sign ? Date.now() - sign.at : 0;
    const isOver = stillMs > tilAlarmInMs + LONGEST_START_MS;
    // Somebody has set the clock back, or the sign is lost. Whoever is well answers, and the server hears of it.
    const isUnknown = isRestored && (!sign || stillMs < 0);
    this.profile = profile;
    this.isRaised = false;
    this.notifier.activate((timeOffset) => this.restart(timeOffset));
    // The server may have ended its count while the app was dead: then only the phone tells it of this alarm.
    this.startTimers(isUnknown ? tilWarningInMs : isOver ? 0 : stillMs, isRestored);
    if (isOver) this.notifier.report();
    this.deregister = this.hooks.register(this.hooks.HOOK.TICK, () => this.followClock());
    this.log.file.info('TimeAlarm - activated');
  }

  deactivate(): void {
    if (!this.profile) return;
    this.profile = undefined;
    this.deregister?.();
    this.notifier.deactivate();
    this.alarm.stop();
    this.warning.stop();
    this.preAlarm.close();
    this.log.file.info('TimeAlarm - deactivated');
  }

  /**
   * After an alarm. The guard's last sign of life counts, which is at least his tap on it: the control centre may have
   * ended it long afterwards. Without a connection only the phone can look after him.
   */
  resume(): void {
    if (!this.profile) return;
    this.isRaised = false;
    this.notifier.resume();
    const stillMs = performance.now() - Math.max(this.notifier.signAt, this.countsFrom);
    this.startTimers(stillMs, true);
    // Otherwise the server would call for help before he can answer the warning that comes now.
    const msLeft = this.profile.timeAlarm.tilAlarmInMs! - stillMs;
    if (msLeft >= WARNING_MS) this.notifier.report(false, stillMs);
  }

  /** The server does not raise this alarm by itself, and nobody could confirm what he has not heard of. */
  private report(): void {
    this.alarms.reportAlarm(true).catch((error: unknown) => void this.log.error('Alarm not reported', error));
  }

  private restart(timeOffset: number): void {
    // What was still on its way when the alarm went off does not take it back.
    if (!this.profile || this.isRaised) return;
    const newerByMs = performance.now() - timeOffset - this.countsFrom;
    if (newerByMs >= SAME_SIGN_MS) {
      if (!this.warning.isRunning) this.preAlarm.answer();
      this.startTimers(timeOffset);
    } else if (newerByMs > -SAME_SIGN_MS) {
      this.isUnheard = false;
    }
  }

  private startTimers(timeOffset = 0, isUnheard = false): void {
    const { tilAlarmInMs = 0, tilWarningInMs = 0 } = this.profile!.timeAlarm;
    this.countsFrom = performance.now() - timeOffset;
    this.countsFromDate = Date.now() - timeOffset;
    this.isUnheard = isUnheard;
    this.keepSign();
    // An answer may have come in the last moments.
    if (this.alarm.isInLastMoments) this.notifier.resume();
    this.warnedAt = Infinity;
    this.alarm.start(tilAlarmInMs - timeOffset, { log: {} });
    this.warning.start(tilWarningInMs - timeOffset, () => this.warn(), { log: { bulk: true } });
  }

  /** Only a new start of the app needs it. */
  private keepSign(): void {
    this.lastSign.set({ at: this.signDate }).catch(() => undefined);
  }

  /** After a new start only the phone's clock tells how old the sign is, so it follows when somebody turns that. */
  private followClock(): void {
    const { at = 0 } = this.lastSign.get() ?? {};
    if (Math.abs(at - this.signDate) > CLOCK_TURNED_MS) this.keepSign();
  }

  /** Earlier than noted when the clock was set back since. It seems later after a sleep, which `performance` leaves out. */
  private get signDate(): number {
    return Math.min(this.countsFromDate, Date.now() - (performance.now() - this.countsFrom));
  }

  private warn(): void {
    this.warnedAt = performance.now();
    const { profile, alarm } = this;
    if (profile && alarm.isRunning && this.states.isLoggedIn()) void this.preAlarm.open(profile, () => alarm.handle);
  }
}
