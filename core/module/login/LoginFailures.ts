/*
 * Sorts a failed login into silence, a popup about a refusal, a short toast or a popup about the
 * problem. tell() first drops absent failures and cancellations, then asks refusalPopup whether
 * the user was refused, and only after that looks at connection, maintenance and other errors.
 * This last group is told only when the options ask for it. Logging is a call of its own, so a
 * failure the user never hears of can still be logged. Nothing is remembered between calls:
 * failure, credentials and options travel along as arguments.
 */
import { Injectable, inject } from '@angular/core';
import type { LoginOptions } from 'core/module/login/LoginOptions';
import { OfflineModePopup, OfflineModePopupParams } from 'core/module/login/OfflineModePopup';
import { refusalPopup } from 'core/module/login/refusalPopup';
import type { Credentials } from 'core/module/user/Credentials';
import * as _ from 'core/utils/_';
import { UserCanceledException } from 'core/utils/errors/$error';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { Compressor } from 'core/utils/log/Compressor';
import { Log } from 'core/utils/log/Log';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';

/**
 * tryAgain is required here, yet it reaches the popup only when offerOfflineMode is set.
 */
type Telling = LoginOptions & { tryAgain: () => void };
type Problem = Pick<OfflineModePopupParams, 'connectionFailed' | 'maintenance' | 'errorText'>;

/** The login screen has to stand still before a popup opens over it. */
const POPUP_AFTER_MS = 500;
const LONGEST_ERROR_TEXT = 300;

/** Finds out why a login failed, and tells the user in plain words. */
@Injectable({ providedIn: 'root' })
export class LoginFailures {
  private readonly compressor = inject(Compressor);
  private readonly logger = inject(Log);
  private readonly popups = inject(PopupService);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);

  /** The request itself stays out of the log: it holds the credentials. */
  log(failure: unknown): void {
    const isReject = failure instanceof HTTPReject;
    void this.logger.warn(
      'Login failed',
      isReject ? _.pick(failure, ['status', 'stack', 'data', 'timedOut']) : failure,
    );
  }

  async tell(failure: unknown, credentials: Credentials, options: Telling): Promise<void> {
    if (failure === undefined || failure === null || failure instanceof UserCanceledException) return;
    // False for a failure that is no HTTPReject. Then, as when refusalPopup finds nothing, the
    // failure counts as a problem instead.
    const refusal = failure instanceof HTTPReject && refusalPopup(failure, credentials.tagId);
    if (refusal) {
      if (options.redirectToLoginView) await this.enterLoginScreen();
      await this.popups.create({ isAlert: true, ...refusal });
    } else if (options.showConnectionProblems) {
      await this.tellProblem(this.problemOf(failure), credentials, options);
    }
  }

  private problemOf(failure: unknown): Problem {
    if (!(failure instanceof HTTPReject)) return { errorText: this.describe(failure) };
    const { connectionFailed, maintenance, data, status } = failure;
    // Both flags go on without an error text. When both are set, the connection decides the title.
    if (connectionFailed || maintenance) return { connectionFailed, maintenance };
    // Without data the status has to do: a bare 502 becomes "HTTP 502".
    return { errorText: this.describe(data ?? `HTTP ${status}`) };
  }

  private describe(failure: unknown): string {
    const text = failure instanceof Error ? failure.message || failure.name : _.stripOutHtml(failure);
    // Compressed first and cut afterwards, so the limit holds for what is shown. A longer text
    // keeps 295 characters, and "[...]" fills it up to 300.
    return _.trimString(this.compressor.compress(text), LONGEST_ERROR_TEXT);
  }

  private async tellProblem(problem: Problem, credentials: Credentials, options: Telling): Promise<void> {
    const { connectionFailed, maintenance } = problem;
    const { offerOfflineMode, tryAgain } = options;
    // Maintenance and other errors still get their popup without the offline offer, just without
    // the two ways on.
    if (connectionFailed && !offerOfflineMode) {
      this.toasts.showShortToast('NETWORK_CONNECTION_REQUIRED');
      return;
    }
    // Spreading a false offerOfflineMode adds nothing, so tryAgain and workOffline are then
    // absent.
    const scopeParams: OfflineModePopupParams = {
      ...problem,
      ...(offerOfflineMode && { tryAgain, workOffline: () => this.enterOfflineMode(credentials) }),
    };
    await this.popups.create({
      titleI18n: connectionFailed ? 'CONNECTION_FAILED' : maintenance ? 'MAINTENANCE_WARNING_TITLE' : 'LOGIN_FAILED',
      component: OfflineModePopup,
      scopeParams,
      closeWithBackButton: true,
    });
  }

  private enterOfflineMode(user: Credentials): void {
    void this.states.go(State.OFFLINE_MODE, { user });
  }

  private async enterLoginScreen(): Promise<void> {
    await this.states.go(State.LOGIN, null, { goingBack: true, fast: true });
    await this.time.delay(POPUP_AFTER_MS);
  }
}
