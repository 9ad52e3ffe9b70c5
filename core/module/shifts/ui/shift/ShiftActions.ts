/*
 * Decides which buttons a shift gets and carries out what they stand for. The actions are built
 * once as fields; of() only picks among them by owner, swap request and start, and run() gets the
 * shift when it is called. Actions that ask the server share one path: confirm, send, tell the
 * user, reload the list. Starting the work time has its own, which checks the conditions a second
 * time after the confirmation.
 */
import { Injectable, inject } from '@angular/core';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { ShiftCaseSwapRequestModal } from 'core/module/shifts/ui/market/ShiftCaseSwapRequestModal';
import { ShiftSender } from 'core/module/shifts/ui/ShiftSender';
import { Status } from 'core/module/status/Status';
import { WorkTimeTrackDAO } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackDAO';
import type { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { isSafe } from 'core/utils/sync/isSafe';
import { ToastService } from 'core/utils/toast/ToastService';
import type { KeyOrText } from 'core/utils/translation/translate';

/** A button below a shift. */
interface ShiftAction {
  label: KeyOrText;
  /**
   * Resolves also when the user has said no or the request has failed.
   */
  run: (shiftCase: ShiftCase) => Promise<void>;
  /** Not the main one. */
  isQuiet?: boolean;
}

interface Question {
  text: KeyOrText;
  /**
   * Names of ShiftDAO methods that take the shift and a canceller, so that one call in ask()
   * serves them all.
   */
  request: 'deleteSwap' | 'rejectSwap' | 'applyToSwap' | 'acceptSwap' | 'applyForShiftCase';
  /** What the user reads once the server has it. */
  toast: KeyOrText;
}

/** What the user can do about a shift: work it, give it away, or take it. */
@Injectable({ providedIn: 'root' })
export class ShiftActions {
  private readonly popups = inject(PopupService);
  private readonly sender = inject(ShiftSender);
  private readonly shifts = inject(ShiftDAO);
  private readonly states = inject(StateService);
  private readonly swapDialog = inject(ShiftCaseSwapRequestModal);
  private readonly times = inject(WorkTimeTrackDAO);
  private readonly toasts = inject(ToastService);
  private readonly users = inject(UserDAO);

  private readonly start: ShiftAction = { label: 'START_SHIFT', run: (one) => this.startShift(one) };
  private readonly swap: ShiftAction = {
    label: 'SWAP_SHIFT',
    run: (one) => this.swapDialog.show(one),
    isQuiet: true,
  };
  /**
   * Calling ask() in a field is possible because it touches the services only when the action
   * runs.
   */
  private readonly withdraw: ShiftAction = {
    ...this.ask('WITHDRAW_REQUEST', {
      text: 'SWAP_REQUEST_DELETE',
      request: 'deleteSwap',
      toast: 'DELETION_CONFIRMED',
    }),
    isQuiet: true,
  };
  private readonly apply = this.ask('APPLY_FOR_SHIFT', {
    text: 'APPLY_FOR_SHIFT_DESCRIPTION',
    request: 'applyForShiftCase',
    toast: 'REQUEST_SENT',
  });
  /**
   * Has the same label as the plain application, but another question and another request, since
   * the shift still belongs to a colleague.
   */
  private readonly applyToSwap = this.ask('APPLY_FOR_SHIFT', {
    text: 'SWAP_REQUEST_CONFIRM',
    request: 'applyToSwap',
    toast: 'REQUEST_SENT',
  });
  private readonly takeOver = this.ask('TAKE_OVER_SHIFT', {
    text: 'SWAP_REQUEST_CONFIRM',
    request: 'acceptSwap',
    toast: 'REQUEST_SENT',
  });
  private readonly reject: ShiftAction = {
    ...this.ask('REJECT_SWAP_REQUEST', {
      text: 'SWAP_REQUEST_REJECT',
      request: 'rejectSwap',
      toast: 'CHANGE_REQUEST_SENT',
    }),
    isQuiet: true,
  };

  /** Those that fit now, the main one last. */
  of(shiftCase: ShiftCase): ShiftAction[] {
    const user = this.users.getCurrent();
    if (!user) return [];
    const { swapRequest } = shiftCase;
    const isProposed = swapRequest?.status === Status.PROPOSED;
    // A shift of the user himself: he may start it, and give it away as long as it has not begun.
    if (shiftCase.isAssignedTo(user)) {
      const actions = canStart(shiftCase, user) ? [this.start] : [];
      if (isProposed) return [this.withdraw, ...actions];
      // A swap request in another state than "proposed" blocks a new one, so with "pending" only
      // the start can remain.
      return swapRequest || shiftCase.started ? actions : [this.swap, ...actions];
    }
    // From here the shift is not his. Without a swap request he can apply once.
    if (!swapRequest) return shiftCase.ownApplication ? [] : [this.apply];
    if (!isProposed) return [];
    // With a receiver the request can be rejected or taken over, without one it is open to
    // applications.
    return swapRequest.receiver ? [this.reject, this.takeOver] : [this.applyToSwap];
  }

  private ask(label: KeyOrText, { text, request, toast }: Question): ShiftAction {
    const run = async (shiftCase: ShiftCase) => {
      if (!(await this.confirm(text))) return;
      // The result is not needed, because the sender itself tells the user about a failure.
      await this.sender.send(async (canceller) => {
        await this.shifts[request](shiftCase, canceller);
        // Comes after the request and before the reload, so a refusal shows no success and a slow
        // list does not delay the message.
        this.toasts.showLongToast(toast);
        // It is done, whether the list can be loaded anew or not.
        await this.shifts.fetchShiftCases(canceller).catch(() => undefined);
      });
    };
    return { label, run };
  }

  private async startShift(shiftCase: ShiftCase): Promise<void> {
    const isConfirmed = await this.confirm('START_SHIFT_PROMPT');
    // Read after the popup has closed, since the user's data may have changed while it was open.
    const user = this.users.getCurrent();
    // A checkpoint may have started the work time meanwhile.
    if (!isConfirmed || !user || !canStart(this.shifts.current(shiftCase), user)) return;
    try {
      if (isSafe(await this.times.start())) this.toasts.showLongToast('WORK_TIME_TRACK_START');
    } catch {
      // Ends here, so after a failure the user stays where he is.
      return this.toasts.showShortToast('UNEXPECTED_ERROR');
    }
    // Happens also when no toast was shown; the navigation is not waited for.
    void this.states.go(State.TIME_TRACK);
  }

  private async confirm(templateI18n: KeyOrText): Promise<boolean> {
    return this.popups.confirm({
      titleI18n: 'CONFIRM_ACTION',
      templateI18n,
      okTextI18n: 'CONFIRM',
      cancelTextI18n: 'ABORT_FORM',
    });
  }
}

/**
 * Used for offering the button and again after the confirmation. Missing permissions count as not
 * allowed, and a work time that is already running rules out a second start.
 */
function canStart({ canBeStarted, started }: ShiftCase, { permissions, timeTrack }: User): boolean {
  return !!canBeStarted && !started && !!permissions?.workTimeTrack && !timeTrack;
}
