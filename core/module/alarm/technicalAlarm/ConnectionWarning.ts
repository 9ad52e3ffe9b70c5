import { Injectable, inject } from '@angular/core';
import { Countdown } from 'core/module/alarm/Countdown';
import { TechnicalAlarmWarning } from 'core/module/alarm/technicalAlarm/TechnicalAlarmWarning';
import { AudioService } from 'core/utils/audio/AudioService';
import { PopupService } from 'core/utils/popup/PopupService';
import type { PopupControls } from 'core/utils/popup/PopupSettings';
import { FullAttention } from 'core/utils/screen/FullAttention';
import type { NativeTimer } from 'core/utils/timer/NativeTimer';
import { translate } from 'core/utils/translation/translate';

const FULL_ATTENTION_AFTER_MS = 30_000;

/** Tells the guard that he can't be reached: first by a sound, then with all that the phone can do. */
@Injectable({ providedIn: 'root' })
export class ConnectionWarning {
  private readonly attention = inject(FullAttention);
  private readonly audio = inject(AudioService);
  private readonly popups = inject(PopupService);
  private readonly patience = new Countdown('caw');
  private release?: () => void;
  private popup?: PopupControls;

  start(timer: () => NativeTimer | undefined): void {
    const { CONNECTION_LOST } = this.audio.SOUNDS;
    void this.audio.loop(CONNECTION_LOST, { increaseVolumeStepByStep: true, doNotOverride: true });
    this.patience.start(FULL_ATTENTION_AFTER_MS, () => {
      this.release = this.attention.hold({ pushyVibration: true });
      if (timer()) void this.showPopup(timer);
    });
  }

  stop(): void {
    this.audio.stop(this.audio.SOUNDS.CONNECTION_LOST);
    this.patience.stop();
    this.release?.();
    this.release = undefined;
    this.closePopup();
  }

  closePopup(): void {
    this.popup?.popup.close();
    this.popup = undefined;
  }

  /** Its button closes only the popup: the sound goes on until the connection is back. */
  private async showPopup(timer: () => NativeTimer | undefined): Promise<void> {
    this.popup = await this.popups.create({
      returnControls: true,
      titleI18n: 'CONNECTION_LOST',
      component: TechnicalAlarmWarning,
      scopeParams: timer,
      buttons: [{ text: translate('CLOSE'), type: 'button-royal' }],
    });
    if (!this.release) this.closePopup(); // the connection was faster
  }
}
