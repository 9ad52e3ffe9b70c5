import { Injectable, inject } from '@angular/core';
import type { AlarmProfile } from 'core/module/alarm/AlarmProfile';
import { TimeAlarmActivityNotifier } from 'core/module/alarm/timeAlarm/TimeAlarmActivityNotifier';
import { TimeAlarmWarning, TimeAlarmWarningView } from 'core/module/alarm/timeAlarm/TimeAlarmWarning';
import { AudioService } from 'core/utils/audio/AudioService';
import { HookService } from 'core/utils/HookService';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { PopupService } from 'core/utils/popup/PopupService';
import type { PopupControls } from 'core/utils/popup/PopupSettings';
import { FullAttention } from 'core/utils/screen/FullAttention';
import type { NativeTimer } from 'core/utils/timer/NativeTimer';
import { ToastService } from 'core/utils/toast/ToastService';

const WARNING: Parameters<FullAttention['hold']>[0] = {
  sound: 'NOTIFICATION2',
  soundOpt: { increaseVolumeStepByStep: true },
  lockWorkFunctions: true,
  pushyVibration: true,
  notification: { title: 'TIME_ALARM_WILL_BE_EXECUTED_SOON' },
};
const BAD_CONNECTION_AFTER_MS = 5000;

/** Asks a guard whether he is well, a while before the time alarm goes off. */
@Injectable({ providedIn: 'root' })
export class PreAlarm {
  private readonly attention = inject(FullAttention);
  private readonly audio = inject(AudioService);
  private readonly hooks = inject(HookService);
  private readonly notifier = inject(TimeAlarmActivityNotifier);
  private readonly popups = inject(PopupService);
  private readonly toasts = inject(ToastService);
  private popup?: PopupControls;

  /** Nothing happens while an alarm is up. */
  async open({ requiresConfirmation }: AlarmProfile, timer: () => NativeTimer | undefined): Promise<void> {
    const view = new TimeAlarmWarningView(timer);
    const onEnd: (() => void)[] = [];
    const popup = await this.popups.create({
      priority: this.popups.PRIORITY.MEDIUM_HIGH,
      titleI18n: 'WARNING',
      component: TimeAlarmWarning,
      scopeParams: view,
      lockedButton: {
        nameI18n: 'RESET_TIME_ALARM',
        disabledNameI18n: requiresConfirmation ? 'WAITING_FOR_CONFIRMATION' : 'CONTACTING_ALARM_SERVER',
        type: 'button-royal',
        onClick: (lock) => onEnd.push(...this.report(view, lock)),
      },
    });
    if (!popup) return;
    this.popup = popup;
    const release = this.attention.hold(WARNING);
    await popup.result;
    if (this.popup === popup) this.popup = undefined;
    release();
    for (const end of onEnd) end();
  }

  close(): void {
    this.popup?.popup.close();
  }

  /** The server knows that he is well. */
  answer(): void {
    if (this.popup) this.toasts.showLongToast('TIMEALARM_RESET');
    this.close();
  }

  /** The popup stays until the server has answered: a tap that nobody hears of resets nothing. */
  private report(view: TimeAlarmWarningView, lock: () => void): (() => void)[] {
    this.audio.stop(this.audio.SOUNDS.NOTIFICATION2);
    lock();
    const stopCounting = this.hooks.register(this.hooks.HOOK.REQUEST, ({ options }: HTTPRequest) => {
      if (options?.isNotification) view.attempts++;
    });
    const patience = setTimeout(() => (view.isConnectionBad = true), BAD_CONNECTION_AFTER_MS);
    this.notifier.broadCastActivity(true);
    return [stopCounting, () => clearTimeout(patience)];
  }
}
