/*
 * Arms itself on the first press at the login screen and acts on a second one while still armed. A
 * timer disarms it, so a press at 0 ms and one at 3001 ms are two first presses.
 */
import { Injectable, inject } from '@angular/core';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { Platform } from 'core/utils/platform/Platform';
import { ToastService } from 'core/utils/toast/ToastService';

const ARMED_MS = 3000;

/** The back button closes the app only when it is pressed twice. */
@Injectable({ providedIn: 'root' })
export class ExitRule {
  private readonly platform = inject(Platform);
  private readonly states = inject(StateService);
  private readonly toasts = inject(ToastService);
  private isArmed = false;

  onBackButton(): void {
    // On other screens a press neither arms the rule nor closes anything.
    if (!this.states.is(State.LOGIN)) return;
    if (!this.isArmed) {
      this.isArmed = true;
      setTimeout(() => (this.isArmed = false), ARMED_MS);
      this.toasts.showShortToast('SECOND_CLICK_TO_CLOSE');
    } else if (this.platform.isBrowser) {
      this.toasts.showShortToast('Nicht möglich im Browser');
    } else {
      // Where the platform offers no such object, the press has no effect.
      (navigator as { app?: { exitApp(): void } }).app?.exitApp();
    }
  }
}
