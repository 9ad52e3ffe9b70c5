import { Injectable, inject } from '@angular/core';
import type { Alarm } from 'core/module/alarm/Alarm';
import type { AlarmProfile } from 'core/module/alarm/AlarmProfile';
import { AlarmTimer } from 'core/module/alarm/AlarmTimer';
import { Countdown } from 'core/module/alarm/Countdown';
import { ConnectionWarning } from 'core/module/alarm/technicalAlarm/ConnectionWarning';
import { NotificationDAO } from 'core/module/notifications/NotificationDAO';
import { HookService } from 'core/utils/HookService';
import type { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { Log } from 'core/utils/log/Log';
import { Time } from 'core/utils/time/Time';
import type { NativeTimer } from 'core/utils/timer/NativeTimer';
import { ToastService } from 'core/utils/toast/ToastService';

const FAST_PING_INTERVAL_IN_MS = 2000;
const SLOW_PING_INTERVAL_IN_MS = 50_000;
/** So fresh an answer needs no new question. */
const FRESH_ANSWER_MS = 30_000;

const ALARM: Alarm = {
  subTitleI18n: 'TECHNICAL_ALARM_EXECUTED',
  templateI18n: 'TECHNICAL_ALARM_EXECUTED_HINT',
};

/** Goes off when the server has not been reached for too long: then nobody would hear of any other alarm. */
@Injectable({ providedIn: 'root' })
export class TechnicalAlarm {
  /** From a loss of the connection until the server has answered again. */
  isOffline?: boolean;
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly notifications = inject(NotificationDAO);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);
  private readonly warning = inject(ConnectionWarning);
  private readonly alarm = new AlarmTimer({
    timer: 'ca',
    name: 'TechnicalAlarm',
    alarm: ALARM,
    warnedAt: () => (this.isOffline ? this.lostAt : Infinity),
    onLastMoments: () => this.suspend(),
    onDelay: () => this.askServer(),
    onEnd: () => this.warning.closePopup(),
  });
  private readonly nextPing = new Countdown('cp');
  private profile?: AlarmProfile;
  /** Both by the clock of `performance`. */
  private answeredAt = 0;
  private lostAt = 0;
  private deregister: (() => void)[] = [];

  /** Until the alarm; nothing while it does not run. */
  get oTimer(): NativeTimer | undefined {
    return this.alarm.handle;
  }

  activate(profile: AlarmProfile): void {
    this.profile = profile;
    this.isOffline = false;
    this.startTimer();
    this.startPinging(SLOW_PING_INTERVAL_IN_MS);
    this.listen();
    this.log.file.info('TechnicalAlarm - activated');
  }

  deactivate(): void {
    if (!this.profile) return;
    this.profile = undefined;
    this.suspend();
    this.alarm.stop();
    this.nextPing.stop();
    this.warning.stop();
    for (const end of this.deregister) end();
    this.deregister = [];
    this.log.file.info('TechnicalAlarm - deactivated');
  }

  /** After an alarm: the answer to a ping starts the timer again. */
  resume(ended: Alarm): void {
    if (!this.profile) return;
    // Nobody has heard of a loss while another alarm was up. He is warned anew.
    if (ended !== ALARM) {
      this.warning.stop();
      this.isOffline = false;
      if (!this.alarm.isRunning) this.startTimer();
      this.startPinging(SLOW_PING_INTERVAL_IN_MS);
    }
    this.askServer();
  }

  /** A late answer counts, and when there is none soon the warning begins. */
  private askServer(): void {
    this.hooks.execute(this.hooks.HOOK.RESUME_PING_NOTIFICATIONS);
    this.ping();
    this.ping(FAST_PING_INTERVAL_IN_MS);
  }

  private listen(): void {
    const { RESPONSE, REQUEST_REJECTED, CONNECTION_LOST, POLL_DISCONNECTED } = this.hooks.HOOK;
    const lose = () => this.onDisconnect();
    this.deregister = [
      this.hooks.register(RESPONSE, (reply: Sent) => isNotification(reply) && this.onConnect()),
      this.hooks.register(REQUEST_REJECTED, (reject: Sent) => isNotification(reject) && lose()),
      this.hooks.register(CONNECTION_LOST, lose),
      this.hooks.register(POLL_DISCONNECTED, lose),
    ];
  }

  private onConnect(): void {
    const wasOffline = this.isOffline;
    this.isOffline = false;
    this.warning.stop();
    this.startTimer();
    if (wasOffline) this.toasts.showShortToast('CONNECTION_ESTABLISHED');
    if (wasOffline || !this.nextPing.isRunning) this.startPinging(SLOW_PING_INTERVAL_IN_MS);
  }

  private onDisconnect(): void {
    if (this.isOffline) return;
    this.isOffline = true;
    this.lostAt = performance.now();
    this.warning.start(() => this.oTimer);
    this.startPinging(FAST_PING_INTERVAL_IN_MS);
  }

  private startTimer(): void {
    const { tilAlarmInMs = 0 } = this.profile!.technicalAlarm;
    this.answeredAt = performance.now();
    this.hooks.execute(this.hooks.HOOK.RESUME_PING_NOTIFICATIONS);
    this.alarm.start(tilAlarmInMs, { log: { bulk: true } });
  }

  private startPinging(intervalMs: number): void {
    this.nextPing.start(intervalMs, () => {
      if (!this.alarm.isRunning) return;
      if (this.isOffline || performance.now() - this.answeredAt > FRESH_ANSWER_MS) this.ping(intervalMs);
      this.startPinging(intervalMs);
    });
  }

  /** A ping without an answer by the next one counts as lost. */
  private ping(patienceMs?: number): void {
    const canceller = patienceMs === undefined ? undefined : this.time.delay(patienceMs);
    this.notifications.ping(canceller).catch(() => undefined); // the hook tells
  }

  private suspend(): void {
    this.hooks.execute(this.hooks.HOOK.SUSPEND_PING_NOTIFICATIONS);
  }
}

interface Sent {
  options?: HTTPReqOptions;
}

function isNotification({ options }: Sent): boolean {
  return !!(options?.isNotification || options?.isNotificationPing);
}
