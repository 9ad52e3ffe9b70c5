import { Injectable, inject } from '@angular/core';
import { KeyboardPlugin } from 'core/utils/keyboard/KeyboardPlugin';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { ModalService } from 'core/utils/modal/ModalService';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { SessionLoader } from 'core/utils/storage/session/SessionLoader';

/** Tells when an update holds nobody up. */
@Injectable({ providedIn: 'root' })
export class UserPresence {
  private readonly animation = inject(AnimationService);
  private readonly keyboard = inject(KeyboardPlugin);
  private readonly modals = inject(ModalService);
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
    const isAsked = this.popups.open.length > 0 || this.modals.isOpen();
    return isAtLogin && !this.isWorking() && !isAsked && !this.keyboard.isOpen();
  }
}
