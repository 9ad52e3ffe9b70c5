import { Injectable, inject } from '@angular/core';
import { KeyboardPlugin } from 'core/utils/keyboard/KeyboardPlugin';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { SessionLoader } from 'core/utils/storage/session/SessionLoader';

/** Tells when an update holds nobody up. */
@Injectable({ providedIn: 'root' })
export class UserPresence {
  private readonly animation = inject(AnimationService);
  private readonly keyboard = inject(KeyboardPlugin);
  private readonly popups = inject(PopupService);
  private readonly restore = inject(SessionLoader);
  private readonly states = inject(StateService);

  /** Somebody is logged in, logs in, or is brought back to his work. */
  isWorking(): boolean {
    const { checking, loading } = this.restore;
    return this.states.isLoggedIn() || !!this.animation.loadingCtrl || checking || loading;
  }

  /** Nobody does anything on the login screen, not even type or read why he could not log in. */
  isLoginUnused(): boolean {
    const isAtLogin = this.states.is(this.states.STATE.LOGIN);
    return isAtLogin && !this.isWorking() && !this.popups.open.length && !this.keyboard.isOpen();
  }
}
