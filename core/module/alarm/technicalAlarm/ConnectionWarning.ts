/*
 * Joins an `AttentionCall` with a popup that shows the time left. `start()` begins the call, whose
 * callback opens the popup; `stop()` ends both. `TechnicalAlarm` starts it when the connection is
 * lost and stops it when the server answers.
 */
import { Injectable, inject } from '@angular/core';
import { AttentionCall } from 'core/module/alarm/AttentionCall';
import { TechnicalAlarmWarning } from 'core/module/alarm/technicalAlarm/TechnicalAlarmWarning';
import { PopupService } from 'core/utils/popup/PopupService';
import type { PopupControls } from 'core/utils/popup/PopupSettings';
import type { NativeTimer } from 'core/utils/timer/NativeTimer';
import { translate } from 'core/utils/translation/translate';

/** Tells the guard that he can't be reached. */
@Injectable({ providedIn: 'root' })
export class ConnectionWarning {
  private readonly popups = inject(PopupService);
  private readonly call = new AttentionCall('caw');
  private popup?: PopupControls;

  start(timer: () => NativeTimer | undefined): void {
    // The timer is asked for only when the call wants the popup: if the alarm no longer runs by
    // then, there is nothing to count down.
    this.call.start(() => timer() && void this.showPopup(timer));
  }

  stop(): void {
    this.call.stop();
    this.closePopup();
  }

  closePopup(): void {
    this.popup?.popup.close();
    this.popup = undefined;
  }

  /** Its button closes only the popup: the sound goes on until the connection is back. */
  private async showPopup(timer: () => NativeTimer | undefined): Promise<void> {
    // While the popup is being created, `closePopup()` has no controls and can't close it. Hence
    // the check after the wait.
    this.popup = await this.popups.create({
      returnControls: true,
      titleI18n: 'CONNECTION_LOST',
      component: TechnicalAlarmWarning,
      scopeParams: timer,
      buttons: [{ text: translate('CLOSE'), type: 'button-royal' }],
    });
    if (!this.call.isUrgent) this.closePopup(); // the connection was faster
  }
}
