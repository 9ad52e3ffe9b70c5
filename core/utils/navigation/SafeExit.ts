import { Injectable, inject } from '@angular/core';
import { BackButtonService } from 'core/utils/BackButtonService';
import { Log } from 'core/utils/log/Log';
import { StateService } from 'core/utils/navigation/StateService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { ToastService } from 'core/utils/toast/ToastService';
import type { KeyOrText } from 'core/utils/translation/translate';

/** Closes a screen once what was entered there is safe. One for each screen: `providers: [SafeExit]`. */
@Injectable()
export class SafeExit {
  /** A second tap does nothing. */
  isLeaving = false;
  private readonly backButton = inject(BackButtonService);
  private readonly log = inject(Log);
  private readonly states = inject(StateService);
  private readonly toasts = inject(ToastService);
  private readonly vibration = inject(VibrationService);

  /** `write` resolves with what the user is to read, or with nothing when he was told already. */
  async leaveAfter(write: () => Promise<KeyOrText | undefined>, steps = 1): Promise<void> {
    if (this.isLeaving) return;
    this.isLeaving = true;
    const visit = this.states.getParams();
    try {
      const text = await write();
      if (text) this.toasts.showShortToast(text);
    } catch (error) {
      this.isLeaving = false;
      this.log.error('Not saved', error);
      this.toasts.showLongToast('UNEXPECTED_ERROR');
      return;
    }
    if (this.states.getParams() !== visit) return; // A logout has led away: the step back would be the next user's.
    this.vibration.short();
    this.backButton.unSetListener();
    await this.states.goBack({ fast: true, steps });
  }
}
