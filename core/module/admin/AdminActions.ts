import { Injectable, inject } from '@angular/core';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { isTold } from 'core/utils/loading/isTold';
import { Log } from 'core/utils/log/Log';
import { StateService } from 'core/utils/navigation/StateService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { PopupService } from 'core/utils/popup/PopupService';
import { ToastService } from 'core/utils/toast/ToastService';
import type { KeyOrText } from 'core/utils/translation/translate';

/** What the screens of the administration have in common: they ask the server at once, and tell when it is done. */
@Injectable({ providedIn: 'root' })
export class AdminActions {
  private readonly locker = inject(AsyncActionLocker);
  private readonly log = inject(Log);
  private readonly popups = inject(PopupService);
  private readonly states = inject(StateService);
  private readonly toasts = inject(ToastService);
  private readonly vibration = inject(VibrationService);

  /** For who has an answer of his own to a refusal. Resolves with nothing when it was overtaken. */
  ask<T>(request: (canceller: Promise<void>) => Promise<T>): Promise<T | undefined> {
    return this.locker.load(request, {
      showToastOnLostConnection: true,
      stopProgressOnSuccess: true,
      showLocalOnInternal: 'UNKNOWN_SERVER_ERROR',
    });
  }

  /** Resolves with nothing when it did not arrive; then he has been told, and everything stays for another try. */
  async send<T>(request: (canceller: Promise<void>) => Promise<T>): Promise<T | undefined> {
    try {
      return await this.ask(request);
    } catch (error) {
      this.tellFailure(error);
      return undefined;
    }
  }

  /** True once the server has done it. */
  async change(request: (canceller: Promise<void>) => Promise<unknown>): Promise<boolean> {
    return !!(await this.send((canceller) => request(canceller).then(() => true)));
  }

  /** The wait popup itself tells of an abort, a lost connection and a fault of the server. */
  tellFailure(error: unknown): void {
    const refusal = refusalOf(error);
    // Also when the answer to an earlier try was lost.
    if (refusal === 'DUPLICATE') return void this.popups.create({ isAlert: true, titleI18n: 'TAG_ALREADY_IN_USE' });
    if (isTold(error)) return;
    this.log.error('Refused in the administration', error);
    if (refusal !== 'INTERNAL_ERROR') this.toasts.showShortToast('UNEXPECTED_ERROR');
  }

  tellSuccess(message: KeyOrText): void {
    this.toasts.showShortToast(message);
    this.vibration.short();
  }

  /** For a screen on which there is nothing left to do. */
  async finish(message: KeyOrText): Promise<void> {
    this.tellSuccess(message);
    await this.states.clearCache();
    await this.states.goBack({ fast: true });
  }
}

/** What the server has answered in place of doing it: "DUPLICATE". */
export function refusalOf(error: unknown): string | undefined {
  return error instanceof HTTPReject ? error.stack : undefined;
}

/** Turns the refusal of the server to know something into nothing; other failures go on to the caller. */
export function nothingIfUnknown(error: unknown): null {
  if (refusalOf(error) === 'REQUESTED_NOT_FOUND') return null;
  throw error;
}
