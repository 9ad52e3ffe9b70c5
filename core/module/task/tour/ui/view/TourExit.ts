/*
 * Leads the guard out of a walk by pausing or cancelling it, after asking him. Both questions go
 * through askOnWalk, which closes the popup by itself when the walk is completed or another screen
 * starts. The answer leads to pause() or cancel(), and both end by going back. Pausing does not
 * wait for its request, while cancelling leaves only once the run has aborted the case.
 */
import { Injectable, inject } from '@angular/core';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { TourCaseDAO } from 'core/module/task/tour/TourCaseDAO';
import { TourMessages } from 'core/module/task/tour/TourMessages';
import { TourService } from 'core/module/task/tour/TourService';
import { TaskNotDoneDialog } from 'core/module/task/ui/tasks/task/abortDialog/TaskNotDoneDialog';
import { HookService } from 'core/utils/HookService';
import { Screens } from 'core/utils/navigation/Screens';
import { StateService } from 'core/utils/navigation/StateService';
import type { PopupButton, PopupSettings } from 'core/utils/popup/PopupSettings';
import { PopupService } from 'core/utils/popup/PopupService';
import { translate } from 'core/utils/translation/translate';

type Choice = 'pause' | 'cancel';

/** The ways out of a walk. */
@Injectable({ providedIn: 'root' })
export class TourExit {
  private readonly hooks = inject(HookService);
  private readonly messages = inject(TourMessages);
  private readonly notDone = inject(TaskNotDoneDialog);
  private readonly popups = inject(PopupService);
  private readonly run = inject(TourService);
  private readonly screens = inject(Screens);
  private readonly states = inject(StateService);
  private readonly tourCases = inject(TourCaseDAO);

  /** At the back button. */
  async ask(tourCase: TourCase | undefined): Promise<void> {
    // With no walk, or a finished one, there is nothing to decide, so the back button acts at
    // once.
    if (!tourCase || tourCase.isCompleted()) return this.states.goBack();
    const button = (text: string, type?: PopupButton['type'], choice?: Choice): PopupButton => {
      // What onTap returns comes back as confirmed in askOnWalk. The close button has no choice,
      // returns undefined and so matches neither branch below.
      return { text: translate(text), type, onTap: () => choice };
    };
    const choice = await this.askOnWalk(tourCase, {
      titleI18n: 'TOUR_NOT_COMPLETED_POPUP',
      buttons: [
        button('TOUR_PAUSE_DETAILED', 'button-calm', 'pause'),
        button('TOUR_CANCEL_BUTTON', 'button-assertive', 'cancel'),
        button('CLOSE_TOUR_ABORT_POPUP'),
      ],
    });
    if (choice === 'pause') await this.pause(tourCase);
    else if (choice === 'cancel') await this.cancel(tourCase);
  }

  async askToPause(tourCase: TourCase): Promise<void> {
    const isConfirmed = await this.askOnWalk(tourCase, {
      isConfirm: true,
      titleI18n: 'WARNING',
      templateI18n: 'TOUR_PAUSE_ASK',
      okTextI18n: 'YES',
      cancelTextI18n: 'NO',
      priority: this.popups.PRIORITY.LOW_MEDIUM,
    });
    if (isConfirmed) await this.pause(tourCase);
  }

  private async askOnWalk(tourCase: TourCase, question: PopupSettings): Promise<unknown> {
    // With returnControls the popup can be closed from here while its result is still awaited. If
    // create() gives nothing, the question counts as unanswered.
    const asked = await this.popups.create({ ...question, returnControls: true });
    if (!asked) return undefined;
    const forget = this.whenLedOn(tourCase, () => asked.popup.close());
    const { confirmed } = await asked.result;
    // Once there is an answer, the listeners have to go, or a later visit or change of screen
    // would close a popup that is no longer there.
    forget();
    return confirmed;
  }

  /** While he is asked, a signal may lead him to the jobs on his way or be the last one. Then there is nothing to leave. */
  private whenLedOn(tourCase: TourCase, close: () => void): () => void {
    const change = this.screens.start.subscribe(close);
    const deregister = this.hooks.register(
      this.hooks.HOOK.TOUR_POINT_CASE_VISITED,
      () => tourCase.isCompleted() && close(),
    );
    // Undoes both subscriptions together. Whoever calls whenLedOn must call this when the question
    // is over.
    return () => {
      change.unsubscribe();
      deregister();
    };
  }

  private async pause(tourCase: TourCase): Promise<void> {
    // The request is started but not awaited, so a slow network does not hold the guard on the
    // screen. messages.left gets the promise along with the text for success.
    const request = this.tourCases.pauseCase(tourCase);
    this.run.reset(); // what he passes on his way out does not count
    void this.messages.left(request, 'TOUR_SUCCESSFULLY_PAUSED');
    await this.leave();
    // Comes after leave(), so the current case is unset only when the way back has been taken.
    void this.tourCases.unsetCurrent();
  }

  private async cancel(tourCase: TourCase): Promise<void> {
    const forget = this.whenLedOn(tourCase, () => this.notDone.close());
    try {
      await this.run.abortCase(tourCase);
    } catch {
      return; // no reason given: the walk goes on
    } finally {
      // Runs on both ways out, also with the return in the catch, so the listeners never outlive
      // the dialog.
      forget();
    }
    await this.leave();
  }

  /** At once, also on a busy phone. An expired session may overtake him. */
  private leave(): Promise<void> {
    // A failed navigation is swallowed, so that pause() still gets to unset the current case.
    return this.states.goBack({ fast: true }).catch(() => undefined);
  }
}
