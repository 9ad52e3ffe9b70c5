import { Injectable, inject } from '@angular/core';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { isTold } from 'core/utils/loading/isTold';
import { ToastService } from 'core/utils/toast/ToastService';

/** Sends what the user asks of his colleagues and of the office, while he waits. */
@Injectable({ providedIn: 'root' })
export class ShiftSender {
  private readonly locker = inject(AsyncActionLocker);
  private readonly shifts = inject(ShiftDAO);
  private readonly toasts = inject(ToastService);

  /** True once it has succeeded. After a failure the user has been told, and the list is what the server knows. */
  async send(request: (canceller: Promise<void>) => Promise<unknown>): Promise<boolean> {
    try {
      const run = (canceller: Promise<void>) => request(canceller).then(() => true);
      return !!(await this.locker.load(run, { stopProgressOnSuccess: true, showToastOnLostConnection: true }));
    } catch (failure) {
      if (!isTold(failure)) this.toasts.showShortToast('UNEXPECTED_ERROR');
      // A colleague may have been quicker, or only the answer was lost.
      await this.shifts.fetchShiftCases().catch(() => undefined);
      return false;
    }
  }
}
