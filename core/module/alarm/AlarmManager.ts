import { Injectable, inject } from '@angular/core';
import type { Alarm } from 'core/module/alarm/Alarm';
import { AlarmButtonSettingsReminder } from 'core/module/alarm/AlarmButtonSettingsReminder';
import { AlarmEscalation } from 'core/module/alarm/AlarmEscalation';
import type { AlarmProfile } from 'core/module/alarm/AlarmProfile';
import { AlarmModal } from 'core/module/alarm/dialog/AlarmModal';
import { ManualAlarm } from 'core/module/alarm/manualAlarm/ManualAlarm';
import { SessionEndWarning } from 'core/module/alarm/SessionEndWarning';
import { TechnicalAlarm } from 'core/module/alarm/technicalAlarm/TechnicalAlarm';
import { TimeAlarm } from 'core/module/alarm/timeAlarm/TimeAlarm';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { service } from 'core/utils/service';
import { UsageRecorder } from 'core/utils/usage/UsageRecorder';

/** Watches over a guard who works alone, from his login to his logout, with the alarms that his phone is set up for. */
@Injectable({ providedIn: 'root' })
export class AlarmManager {
  private readonly devices = inject(DeviceDAO);
  private readonly escalation = inject(AlarmEscalation);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly usage = inject(UsageRecorder);
  private readonly manual = inject(ManualAlarm);
  private readonly time = inject(TimeAlarm);
  private readonly technical = inject(TechnicalAlarm);
  private readonly sessionEnd = inject(SessionEndWarning);
  /** One of his alarms runs. */
  private isActive = false;
  /** The guard has begun to log out. */
  private isLeaving = false;

  constructor() {
    const { LOGIN_COMPLETE, BEFORE_LOGOUT, RESET_APP, ALARM } = this.hooks.HOOK;
    this.hooks.register(LOGIN_COMPLETE, (login?: { sessionRestored?: boolean }) => this.start(login?.sessionRestored));
    // A logout may wait for the network for long. Until it is through, the red key goes on.
    this.hooks.register(BEFORE_LOGOUT, (end?: { sessionExpired?: true }) => this.leave(!!end?.sessionExpired));
    this.hooks.register(RESET_APP, () => this.stop());
    this.hooks.register(ALARM, (alarm: Alarm) => this.escalation.raise(alarm, this.oAlarmProfile));
    this.escalation.onEnd = (alarm) => this.resume(alarm);
  }

  /** Of the logged-in user. */
  get oAlarmProfile(): AlarmProfile | undefined {
    return this.devices.getSettings()?.alarmprofile;
  }

  init(profile: AlarmProfile, isRestored = false): void {
    const { alertButton, timeAlarm, technicalAlarm, alarmPhone } = profile;
    this.isActive = !!(alertButton || timeAlarm.tilAlarmInMs || technicalAlarm.tilAlarmInMs);
    this.isLeaving = false;
    this.usage.add('ALARM');
    this.run(
      () => {
        if (!alertButton) return;
        this.manual.activate();
        this.usage.add('ALARM_BUTTON');
      },
      () => timeAlarm.tilAlarmInMs && this.time.activate(profile, isRestored),
      () => technicalAlarm.tilAlarmInMs && this.technical.activate(profile),
    );
    if (alarmPhone) this.usage.add('ALARM_PHONE');
  }

  private start(isRestored?: boolean): void {
    this.stop();
    const profile = this.oAlarmProfile;
    if (profile) this.init(profile, isRestored);
    // The end of the last user's time alarm has suspended them.
    if (!profile?.timeAlarm.tilAlarmInMs) this.hooks.execute(this.hooks.HOOK.RESUME_NOTIFICATIONS);
  }

  private leave(hasExpired: boolean): void {
    if (!hasExpired) this.isLeaving = true;
    else if (this.isActive && !this.isLeaving) this.sessionEnd.isDue = true;
    this.stopCounting();
  }

  private stop(): void {
    if (!this.isActive) return;
    this.isActive = false;
    this.run(() => this.manual.deactivate());
    this.stopCounting();
  }

  private stopCounting(): void {
    this.run(
      () => this.time.deactivate(),
      () => this.technical.deactivate(),
    );
  }

  /** An alarm is over, and the guard goes on working. */
  private resume(ended: Alarm): void {
    if (!this.isActive) return;
    this.run(
      () => this.time.resume(),
      () => this.technical.resume(ended),
    );
  }

  /** A fault in one alarm leaves the others alone. */
  private run(...steps: (() => unknown)[]): void {
    for (const step of steps) {
      try {
        step();
      } catch (error) {
        this.log.error('An alarm failed to start or to end', error);
      }
    }
  }
}

/** Start-up step: before the poll for events, which asks for those of alarms when somebody has a profile. */
export function startAlarms(): void {
  service(AlarmManager);
  service(AlarmModal).init();
  service(AlarmButtonSettingsReminder).init();
}
