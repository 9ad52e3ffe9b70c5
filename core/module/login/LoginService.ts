import { Injectable, inject } from '@angular/core';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { LoginAppUpdate } from 'core/module/login/LoginAppUpdate';
import { LoginFailures } from 'core/module/login/LoginFailures';
import type { LoginOptions } from 'core/module/login/LoginOptions';
import { LoginSequence } from 'core/module/login/LoginSequence';
import { SessionOwner } from 'core/module/login/SessionOwner';
import { OfflineModeStorage } from 'core/module/offlineMode/OfflineModeStorage';
import type { Credentials } from 'core/module/user/Credentials';
import { UserDAO } from 'core/module/user/UserDAO';
import { NoUserSession } from 'core/utils/errors/$error';
import type { HookName } from 'core/utils/Hook';
import { CurrentLogin } from 'core/utils/http/CurrentLogin';
import { HookService } from 'core/utils/HookService';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { Log } from 'core/utils/log/Log';
import { State, StateName } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { SessionLoader } from 'core/utils/storage/session/SessionLoader';

/** Turns credentials into a working session, and leads the user to the first screen. */
@Injectable({ providedIn: 'root' })
export class LoginService {
  private readonly animation = inject(AnimationService);
  private readonly devices = inject(DeviceDAO);
  private readonly failures = inject(LoginFailures);
  private readonly hooks = inject(HookService);
  private readonly locker = inject(AsyncActionLocker);
  private readonly log = inject(Log);
  private readonly offlineScans = inject(OfflineModeStorage);
  private readonly owner = inject(SessionOwner);
  private readonly popups = inject(PopupService);
  private readonly restore = inject(SessionLoader);
  private readonly sequence = inject(LoginSequence);
  private readonly states = inject(StateService);
  private readonly currentLogin = inject(CurrentLogin);
  private readonly update = inject(LoginAppUpdate);
  private readonly users = inject(UserDAO);

  /** The login in which the user has tried out his alarm. */
  private testedIn?: number;

  /** Rejects when it fails, after the user was told. Resolves without a login when the app is too old for one. */
  async login(credentials: Credentials, { canceller, ...options }: LoginOptions = {}): Promise<void> {
    const screen = this.states.getState();
    if (!(await this.update.isUpToDate())) return;
    // A session that is being restored is left alone: who holds his card to a phone that starts must not lose his work.
    if (this.restore.loading || !this.states.is(screen)) {
      if (!canceller) void this.owner.tell();
      return;
    }
    try {
      if (canceller) await this.sequence.run(credentials, canceller);
      else await this.loginBehindPopup(credentials);
    } catch (failure) {
      this.onLoginError(failure, credentials, options);
      throw failure;
    }
  }

  /**
   * Enters the first screen after a login. The session must be there. Scans of the offline mode come first, unless the
   * server does not take them.
   */
  async redirectToLoginScreen({ withUnsentScans = false } = {}): Promise<void> {
    const screen = this.firstScreen(withUnsentScans);
    await this.states.go(screen, null, { fast: true });
    if (screen === State.START) this.announce(this.hooks.HOOK.LOGIN_COMPLETE);
  }

  /** The alarm works: on to what the login would have led to. */
  goOnAfterAlarmTest(): Promise<void> {
    this.testedIn = this.currentLogin.id;
    return this.redirectToLoginScreen();
  }

  /** The one place that tells of a failed login. Never fails itself. */
  onLoginError(failure: unknown, credentials: Credentials, options: LoginOptions = {}): void {
    this.failures.log(failure);
    this.announce(this.hooks.HOOK.LOGIN_FAILED);
    // Whatever comes of the new attempt is told like this one.
    const tryAgain = () => void this.login(credentials, options).catch(() => undefined);
    this.failures
      .tell(failure, credentials, { ...options, tryAgain })
      .catch((error: unknown) => void this.log.error('A failed login could not be told', error));
  }

  private async loginBehindPopup(credentials: Credentials): Promise<void> {
    this.hooks.execute(this.hooks.HOOK.LOGIN_STARTED);
    // A card can be scanned while a popup still tells of the last attempt. It would lie over the first screen.
    this.popups.closeAll();
    void this.log.file.quiet(`Login: ${credentials.username || 'identity card'}`);
    const isLoggedIn = await this.locker.load(async (abort) => {
      await this.sequence.run(credentials, abort);
      return true;
    });
    if (!isLoggedIn) return; // a later login has taken over
    try {
      await this.redirectToLoginScreen();
    } catch (failure) {
      this.animation.stopTransition();
      throw failure;
    }
  }

  private firstScreen(withUnsentScans: boolean): StateName {
    const [user, settings] = [this.users.getCurrent(), this.devices.getSettings()];
    if (!user || !settings) throw new NoUserSession();
    const isTested = this.testedIn === this.currentLogin.id;
    if (settings.alarmprofile?.functionTest && !isTested) return State.ALARM_CHECK;
    if (!withUnsentScans && this.offlineScans.get()?.length) return State.OFFLINE_MODE;
    return user.requirePasswordChange ? State.CHANGE_PASSWORD : State.START;
  }

  /** A feature that fails to start, or to end, changes nothing about the login itself. */
  private announce(hook: HookName): void {
    try {
      this.hooks.execute(hook);
    } catch (error) {
      void this.log.error(`A handler of ${hook} failed`, error);
    }
  }
}
