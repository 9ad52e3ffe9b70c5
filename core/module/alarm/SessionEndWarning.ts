import { Injectable, inject } from '@angular/core';
import { AlarmEscalation } from 'core/module/alarm/AlarmEscalation';
import { AttentionCall } from 'core/module/alarm/AttentionCall';
import { Countdown } from 'core/module/alarm/Countdown';
import { HookService } from 'core/utils/HookService';
import { StateService } from 'core/utils/navigation/StateService';
import { BackgroundModePlugin } from 'core/utils/phone/BackgroundModePlugin';
import { PopupService } from 'core/utils/popup/PopupService';
import type { PopupControls } from 'core/utils/popup/PopupSettings';

/** Nobody hears a phone that has lain in its cradle for so long. */
const RINGS_FOR_MS = 15 * 60_000;

/**
 * Tells a guard whose session the server has ended that nobody watches over him any more, until he answers or somebody
 * logs in.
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
  private readonly ringing = new Countdown('sewr');
  private readonly states = inject(StateService);
  private popup?: PopupControls;
  /** By the clock of `performance`. */
  private ringsUntil = 0;

  constructor() {
    const { LOGIN_VALID, RESET_APP } = this.hooks.HOOK;
    this.hooks.register(LOGIN_VALID, () => {
      this.isDue = false;
      this.popup?.popup.close();
    });
    // Ends sounds, timers and background mode, also when somebody comes back to the login screen.
    this.hooks.register(RESET_APP, () => void Promise.resolve().then(() => this.popup && this.ring()));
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
    this.ringsUntil = performance.now() + RINGS_FOR_MS;
    this.ring();
    this.popups.closeAll();
    this.popup = await this.popups.create({
      isAlert: true,
      priority: this.popups.PRIORITY.LOW, // why a login fails is shown above it
      staysOpen: true,
      returnControls: true,
      titleI18n: 'SESSION_LOGOUT',
      templateI18n: 'NOT_PROTECTED_UNTIL_LOGIN',
    });
    await this.popup?.result;
    this.popup = undefined;
    this.silence();
  }

  private ring(): void {
    const leftMs = this.ringsUntil - performance.now();
    if (leftMs <= 0) return;
    this.background.activate(); // the page would stand still in a pocket
    this.call.stop();
    this.call.start();
    this.ringing.start(leftMs, () => this.silence());
  }

  private silence(): void {
    this.ringing.stop();
    this.call.stop();
    if (!this.states.isLoggedIn()) this.background.deactivate();
  }
}
