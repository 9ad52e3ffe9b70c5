import { Injectable, inject } from '@angular/core';
import { BackButtonService } from 'core/utils/BackButtonService';
import { HookService } from 'core/utils/HookService';
import { CurrentLogin } from 'core/utils/http/CurrentLogin';
import { refusalIn } from 'core/utils/http/Envelope';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { Observer } from 'core/utils/model/Observer';
import { ScreenParams } from 'core/utils/navigation/ScreenState';
import { StateName } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { Priority } from 'core/utils/Priority';
import { optionalService, service } from 'core/utils/service';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { SyncPrompt } from 'core/utils/sync/dialog/SyncPrompt';
import { SyncPromptView } from 'core/utils/sync/dialog/SyncPromptView';
import { SyncService } from 'core/utils/sync/SyncService';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import { DEVICE_SETTINGS } from 'core/utils/tokens/DEVICE_SETTINGS';
import { USER_LOGOUT } from 'core/utils/tokens/USER_LOGOUT';
import { KeyOrText } from 'core/utils/translation/translate';

export interface WaitOptions {
  /** The user cannot skip the wait. */
  forceUser?: boolean;
  /** The text that tells why. */
  forceLocale?: KeyOrText;
  /** Something else that has to happen before the wait ends. */
  until?: Promise<unknown>;
}

/** Most logouts are through before the user would see a prompt. */
const QUIET_MS = 1500;
const SUCCESS_SHOWN_MS = 1000;
const NEXT_PROMPT_MS = 1000;
const NEXT_LOGOUT_MS = 5000;

/** The way out of a session: what the user did reaches the server first, then the phone forgets him. */
@Injectable({ providedIn: 'root' })
export class LogoutSyncPrompt {
  private readonly animation = inject(AnimationService);
  private readonly backButton = inject(BackButtonService);
  private readonly hooks = inject(HookService);
  private readonly login = inject(CurrentLogin);
  private readonly popups = inject(PopupService);
  private readonly queue = inject(SyncService);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);
  private readonly token = inject(TokenSessionStorage);

  /** Who is protected by a time alarm cannot skip the wait: the alarm ends only with a logout that reached the server. */
  async logout({ stateToGoTo }: { stateToGoTo?: StateName } = {}): Promise<void> {
    const forceUser = !!optionalService(DEVICE_SETTINGS)?.getSettings()?.alarmprofile?.timeAlarm?.tilAlarmInMs;
    const stopInsisting = forceUser ? this.insist() : undefined;
    try {
      // The server may end the session by itself. Then nothing here may still run when the next user logs in.
      await Promise.race([this.sendLogout(forceUser), this.endOfSession()]);
    } finally {
      stopInsisting?.();
      this.invalidateSession(stateToGoTo);
    }
  }

  /** Resolves when the queue has sent what matters, or the user does not want to wait. */
  async openIfNecessary({ forceUser = false, forceLocale, until }: WaitOptions = {}): Promise<void> {
    this.backButton.setListener(() => undefined);
    this.animation.startTransition();
    const view = new SyncPromptView(forceUser, (forceUser && forceLocale) || 'YOU_NEED_TO_SYNC');
    const drained = Promise.all([this.drain(view), until]).then(() => {
      view.allDone = true;
    });
    // The server may end the session by itself, and then there is nothing left to wait for.
    let isOver = false;
    const end = Promise.race([drained, this.endOfSession().then(() => (isOver = true))]);
    const isWaiting = () => !view.allDone && !isOver;

    await Promise.race([end, this.time.delay(QUIET_MS)]);
    if (!isWaiting()) return;
    this.animation.stopTransition();
    while (isWaiting()) {
      await this.show(view, end);
      if (!forceUser) return;
      // Something more important, an alarm, has taken the place of the prompt.
      if (isWaiting()) await Promise.race([end, this.time.delay(NEXT_PROMPT_MS)]);
    }
  }

  /** Ends the session on the phone. Nothing may refuse this way out. */
  invalidateSession(screen?: StateName, params?: ScreenParams): void {
    void this.token.unset();
    this.backButton.unSetListener();
    if (screen) this.hooks.execute(this.hooks.HOOK.RESET_APP);
    void this.states.go(screen ?? this.states.STATE.LOGIN, params, { goingBack: true, fast: true });
    this.hooks.execute(this.hooks.HOOK.LOGOUT);
  }

  private async sendLogout(forceUser: boolean): Promise<void> {
    const login = this.login.id;
    const ticket = await service(USER_LOGOUT).logout();
    if (login !== this.login.id) return;
    await this.openIfNecessary({
      forceUser,
      forceLocale: 'TIME_ALARM_SYNC_WARNING',
      until: forceUser ? this.acceptance(login, ticket?.onSync) : undefined,
    });
  }

  /** Resolves when the prompt has gone, by itself at the end of the wait or closed before. */
  private async show(view: SyncPromptView, end: Promise<unknown>): Promise<void> {
    const prompt = await this.popups.create({
      titleI18n: 'SYNCHRONIZATION',
      component: SyncPrompt,
      scopeParams: view,
      returnControls: true,
    });
    if (!prompt) return;
    await Promise.race([end, prompt.result]);
    if (!view.allDone) return;
    // What the server could not take right now stays on the phone.
    this.toasts.showLongToast(this.queue.countWaiting() ? 'SYNC_ON_NEXT_LOGIN' : 'SUCCESSFUL_SYNC');
    await this.time.delay(SUCCESS_SHOWN_MS);
    this.popups.closeAll();
  }

  /** Resolves when nothing of importance waits any more. */
  private drain(view: SyncPromptView): Promise<void> {
    return new Promise((resolve) => {
      const observer = new Observer({
        notify: () => {
          view.progress = this.queue.getProgressWithMinPriority(Priority.LOW);
          if (view.progress.total !== view.progress.done) return;
          this.queue.removeObserver(observer);
          resolve();
        },
      });
      this.queue.addObserver(observer);
      this.queue.startSyncing(true);
    });
  }

  /** The server's clock of the time alarm runs until it has taken a logout. */
  private async acceptance(login: number, reply: Promise<unknown> | undefined): Promise<void> {
    if (!refusalIn(await reply)) return;
    await this.time.delay(NEXT_LOGOUT_MS);
    if (login !== this.login.id) return;
    const ticket = await service(USER_LOGOUT).logout();
    return this.acceptance(login, ticket?.onSync);
  }

  /** The queue pauses longer after each failure. That is too long for somebody who cannot do anything but wait. */
  private insist(): () => void {
    let logout: HTTPRequest | undefined;
    const deregister = this.hooks.register(this.hooks.HOOK.OFFLINE_REQUEST_SYNC, (request: HTTPRequest) => {
      if (request.options?.isSessionBound) logout = request;
    });
    const timer = setInterval(() => {
      // Rejects only when the session is over.
      if (logout?.options?.failCount) this.queue.forceRequestSync(logout).catch(() => undefined);
    }, NEXT_LOGOUT_MS);
    return () => {
      deregister();
      clearInterval(timer);
    };
  }

  private endOfSession(): Promise<void> {
    return new Promise((resolve) =>
      this.hooks.register(this.hooks.HOOK.RESET_APP, () => resolve(), { cleanupOnExecution: true }),
    );
  }
}
