import { Injectable, inject } from '@angular/core';
import { AlarmEscalation } from 'core/module/alarm/AlarmEscalation';
import { AttentionCall } from 'core/module/alarm/AttentionCall';
import { HookService } from 'core/utils/HookService';
import { StateService } from 'core/utils/navigation/StateService';
import { BackgroundModePlugin } from 'core/utils/phone/BackgroundModePlugin';
import { PopupService } from 'core/utils/popup/PopupService';
import type { PopupControls } from 'core/utils/popup/PopupSettings';

/**
 * Tells a guard whose session the server has ended that nobody watches over him any more, until he has answered or
 * somebody has logged in.
 */
@Injectable({ providedIn: 'root' })
export class SessionEndWarning {
  /** He was protected, and has not logged out himself. */
  isDue = false;
  private readonly background = inject(BackgroundModePlugin);
  private readonly call = new AttentionCall('sew');
  private readonly escalation = inject(AlarmEscalation);
  private readonly hooks = inject(HookService);
  private readonly popups = inject(PopupService);
  private readonly states = inject(StateService);
  private popup?: PopupControls;

  constructor() {
    const { LOGIN_VALID, RESET_APP } = this.hooks.HOOK;
    this.hooks.register(LOGIN_VALID, () => {
      this.isDue = false;
      this.popup?.popup.close();
    });
    // Ends sounds, timers and background mode, also when somebody comes back to the login screen.
    this.hooks.register(RESET_APP, () => void Promise.resolve().then(() => this.popup && this.sound()));
  }

  /** To be called once the login screen is there. False when nobody needs to be told. */
  begin(): boolean {
    if (!this.isDue) return false;
    this.isDue = false;
    const { ALARM_RESET, LOGIN_VALID } = this.hooks.HOOK;
    const once = { cleanupOnExecution: true, cleanupHook: LOGIN_VALID };
    if (this.escalation.isRunning) this.hooks.register(ALARM_RESET, () => void this.warn(), once);
    else void this.warn();
    return true;
  }

  private async warn(): Promise<void> {
    this.sound();
    this.popup = await this.popups.create({
      isAlert: true,
      priority: this.popups.PRIORITY.HIGH,
      staysOpen: true,
      returnControls: true,
      titleI18n: 'SESSION_LOGOUT',
      templateI18n: 'NOT_PROTECTED_UNTIL_LOGIN',
    });
    await this.popup?.result;
    this.popup = undefined;
    this.call.stop();
    if (!this.states.isLoggedIn()) this.background.deactivate();
  }

  /** The page would stand still in a pocket. */
  private sound(): void {
    this.background.activate();
    this.call.stop();
    this.call.start();
  }
}
