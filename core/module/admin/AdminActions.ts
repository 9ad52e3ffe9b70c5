import { Injectable, inject } from '@angular/core';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { StateService } from 'core/utils/navigation/StateService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { ToastService } from 'core/utils/toast/ToastService';
import type { KeyOrText } from 'core/utils/translation/translate';

/** What the screens of the administration have in common: they ask the server at once, and tell when it is done. */
@Injectable({ providedIn: 'root' })
export class AdminActions {
  private readonly locker = inject(AsyncActionLocker);
  private readonly states = inject(StateService);
  private readonly toasts = inject(ToastService);
  private readonly vibration = inject(VibrationService);

  /** Behind the wait popup, which tells of an abort or a lost connection. Resolves with nothing when it was overtaken. */
  ask<T>(request: (canceller: Promise<void>) => Promise<T>): Promise<T | undefined> {
    return this.locker.load(request, {
      showToastOnLostConnection: true,
      stopProgressOnSuccess: true,
      showLocalOnInternal: 'UNKNOWN_SERVER_ERROR',
    });
  }

  /** True once the server has done it. */
  async change(request: (canceller: Promise<void>) => Promise<unknown>): Promise<boolean> {
    return !!(await this.ask((canceller) => request(canceller).then(() => true)));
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
