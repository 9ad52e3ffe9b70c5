import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { ConnectionFailedException, UserCanceledException } from 'core/utils/errors/$error';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { Log } from 'core/utils/log/Log';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';
import { ToastService } from 'core/utils/toast/ToastService';

export interface ActionOptions {
  /** Translation key of the alert that tells of an internal error of the server. */
  showLocalOnInternal?: string;
  showToastOnLostConnection?: boolean;
  /** Without it the wait popup stays until the next screen is there. */
  stopProgressOnSuccess?: boolean;
}

type Timer = ReturnType<typeof setTimeout>;

const ABORT_OFFER_MS = 3000;
const STOP_DELAY_MS = 100;
const INTERNAL_ERROR = 'INTERNAL_ERROR';

/** Runs one user action at a time behind the wait popup, lets the user abort it, and tells of its failure. */
@Injectable({ providedIn: 'root' })
export class AsyncActionLocker {
  private readonly animation = inject(AnimationService);
  private readonly log = inject(Log);
  private current?: object;
  private abortRequested = false;
  private abortOffer?: Timer;
  private stopTimer?: Timer;

  /**
   * The canceller resolves when the user aborts, and when the action has ended: the action hands it to its requests.
   * Resolves with nothing when a later action has taken over and this one fails.
   */
  async load<T>(
    fnRequest: (canceller: Promise<void>) => PromiseLike<T>,
    options: ActionOptions = {},
  ): Promise<T | undefined> {
    this.abortRequested = false;
    const action = (this.current = {});
    this.animation.startTransition();
    let cancel!: () => void;
    const canceller = new Promise<void>((resolve) => (cancel = resolve));
    this.withdrawAbort();
    this.abortOffer = setTimeout(() => this.offerAbort(cancel), ABORT_OFFER_MS);

    let request: PromiseLike<T>;
    try {
      request = fnRequest(canceller);
      if (!_.isPromise(request)) throw new Error('No promise returned');
    } catch (error) {
      this.log.warn('The action could not start', error);
      this.scheduleStop();
      this.end(action, cancel);
      throw error;
    }

    try {
      return await request;
    } catch (error) {
      if (this.current !== action) return undefined;
      this.scheduleStop();
      throw this.tellFailure(error, options);
    } finally {
      if (this.current === action && options.stopProgressOnSuccess) this.scheduleStop();
      this.end(action, cancel);
    }
  }

  private offerAbort(cancel: () => void): void {
    this.animation.showAbortButton(() => {
      this.abortRequested = true;
      cancel();
    });
  }

  /** The wait popup may stay for the next action or screen, which this button would not abort. */
  private withdrawAbort(): void {
    clearTimeout(this.abortOffer);
    this.animation.hideAbortButton();
  }

  private end(action: object, cancel: () => void): void {
    if (this.current !== action) return;
    this.withdrawAbort();
    cancel();
    this.current = undefined;
  }

  /** A new action within this time keeps the wait popup, so that it does not flicker. */
  private scheduleStop(): void {
    clearTimeout(this.stopTimer);
    this.stopTimer = setTimeout(() => {
      if (!this.current) this.animation.stopTransition();
    }, STOP_DELAY_MS);
  }

  /** Shows what the user needs to know, and returns the error for the caller. */
  private tellFailure(error: unknown, options: ActionOptions): unknown {
    if (this.abortRequested) {
      this.abortRequested = false;
      service(ToastService).showShortToast('REQUEST_CANCELED');
      return new UserCanceledException();
    }
    if (_.get(error, 'stack') === INTERNAL_ERROR) {
      const text = options.showLocalOnInternal;
      if (text) void service(PopupService).create({ isAlert: true, titleI18n: 'WARNING', templateI18n: text });
      return error;
    }
    const rejectedOffline = error instanceof HTTPReject && error.connectionFailed && options.showToastOnLostConnection;
    if (error instanceof ConnectionFailedException || rejectedOffline) {
      service(ToastService).showShortToast('NO_CONNECTION');
    }
    return error;
  }
}
