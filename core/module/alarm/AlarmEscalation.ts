import { Injectable, inject } from '@angular/core';
import type { Alarm } from 'core/module/alarm/Alarm';
import { AlarmCall } from 'core/module/alarm/AlarmCall';
import { AlarmDAO } from 'core/module/alarm/AlarmDAO';
import type { AlarmProfile } from 'core/module/alarm/AlarmProfile';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { StateService } from 'core/utils/navigation/StateService';
import { BackgroundModePlugin } from 'core/utils/phone/BackgroundModePlugin';
import { PopupService } from 'core/utils/popup/PopupService';
import type { PopupControls } from 'core/utils/popup/PopupSettings';
import { FullAttention } from 'core/utils/screen/FullAttention';
import { Time } from 'core/utils/time/Time';
import type { ServerEvent } from 'core/utils/tokens/SERVER_EVENTS';

interface Running {
  alarm: Alarm;
  profile?: AlarmProfile;
  isShown?: boolean;
  popup?: PopupControls;
  /** Ends siren, vibration and locks. */
  release?: () => void;
  /** The control centre has seen the alarm. */
  isConfirmed?: boolean;
  /** The guard has tapped, and waits for the control centre. */
  isAwaited?: boolean;
  /** Its session has ended: no confirmation can arrive any more. */
  isLeftOver?: boolean;
}

const NEXT_POPUP_MS = 500;

/**
 * What becomes of an alarm: the server learns of it, somebody is called, the siren sounds until the guard has ended it.
 * There is one at a time. The guard's own alarm takes the place of an automatic one, nothing else does.
 */
@Injectable({ providedIn: 'root' })
export class AlarmEscalation {
  /** Called once for each escalation. */
  onEnd?: (alarm: Alarm) => void;
  private readonly attention = inject(FullAttention);
  private readonly background = inject(BackgroundModePlugin);
  private readonly alarms = inject(AlarmDAO);
  private readonly call = inject(AlarmCall);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly popups = inject(PopupService);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private running?: Running;

  constructor() {
    const { API_EVENT, RESET_APP } = this.hooks.HOOK;
    this.hooks.register(API_EVENT, (events: ServerEvent[]) => {
      if (events.some(({ event }) => event === 'alarm:confirmed')) this.confirm();
    });
    this.hooks.register(RESET_APP, () => this.outliveSession());
  }

  get isRunning(): boolean {
    return !!this.running;
  }

  raise(alarm: Alarm, profile?: AlarmProfile): void {
    const before = this.running;
    if (!this.states.isLoggedIn()) return;
    if (before && !before.isLeftOver && (before.alarm.isManual || !alarm.isManual)) return;
    if (alarm.isManual) this.report();
    if (before && !before.isShown) {
      // Somebody is being called already. That call serves both.
      Object.assign(before, { alarm, profile, isConfirmed: false, isLeftOver: false });
      return;
    }
    this.running = { alarm, profile };
    void this.escalate(this.running, before);
  }

  private async escalate(running: Running, before?: Running): Promise<void> {
    if (before) {
      before.popup?.popup.close();
      await this.time.delay(NEXT_POPUP_MS);
    }
    await this.call.make(running.profile);
    running.isShown = true;
    const popup = this.popups.create(this.popupOf(running));
    running.release = this.hold(running.alarm);
    running.popup = await popup;
    if (this.running !== running) running.popup?.popup.close();
    await running.popup?.result;
    this.end(running);
  }

  private end(running: Running): void {
    running.release?.();
    if (this.running !== running) return; // the guard's own alarm has taken its place
    this.running = undefined;
    if (!this.states.isLoggedIn()) this.background.deactivate();
    this.onEnd?.(running.alarm);
    this.hooks.execute(this.hooks.HOOK.ALARM_RESET);
  }

  private report(): void {
    this.alarms.reportAlarm().catch((error: unknown) => void this.log.error('Alarm not reported', error));
  }

  private popupOf(running: Running) {
    const { alarm, profile } = running;
    return {
      priority: this.popups.PRIORITY.HIGH,
      staysOpen: true,
      returnControls: true as const,
      titleI18n: 'ATTENTION',
      subTitleI18n: alarm.subTitleI18n,
      templateI18n: alarm.templateI18n,
      ...(profile?.requiresConfirmation
        ? {
            lockedButton: {
              nameI18n: 'RESET_TIME_ALARM',
              disabledNameI18n: 'WAITING_FOR_CONFIRMATION',
              type: 'button-royal' as const,
              onClick: (lock: () => void) => this.reset(running, lock),
            },
          }
        : { isAlert: true }),
    };
  }

  private reset(running: Running, lock: () => void): void {
    if (running.isConfirmed || running.isLeftOver || !this.states.isLoggedIn()) return running.popup?.popup.close();
    running.isAwaited = true;
    lock();
    this.log.file.info('AlarmManager - waiting for Confirmation');
  }

  private confirm(): void {
    const { running } = this;
    if (!running?.profile?.requiresConfirmation) return;
    this.log.file.info('AlarmManager - confirmed in portal');
    if (running.isAwaited) running.popup?.popup.close();
    else running.isConfirmed = true;
  }

  /** Somebody may be lying there: the end of the session has silenced the siren, so it begins anew. */
  private outliveSession(): void {
    const { running } = this;
    if (!running) return;
    running.isLeftOver = true;
    this.background.activate(); // the end of the session has switched it off
    if (!running.release) return;
    running.release();
    running.release = this.hold(running.alarm);
    running.isAwaited = false;
    running.popup?.enableButton();
  }

  private hold({ templateI18n: title, subTitleI18n: text }: Alarm): () => void {
    return this.attention.hold({
      sound: 'ALARM',
      soundOpt: { keepAtMax: true },
      lockWorkFunctions: true,
      pushyVibration: true,
      motherOfGodPriority: true,
      notification: { title, text },
    });
  }
}
