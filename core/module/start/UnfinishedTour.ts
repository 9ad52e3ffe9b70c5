/*
 * Asks what is to become of an interrupted tour and carries the answer out. The stored mark in
 * TourCaseDAO drives it: ask() repeats askOnce() while the start screen is shown and the same case
 * is marked. A tap on a button gives a choice, which carryOut() turns into resuming, pausing or
 * cancelling. When that succeeds the mark is removed and the loop ends; when it does not, the mark
 * stays and the question returns.
 */
import { Injectable, inject } from '@angular/core';
import { TourCase } from 'core/module/task/tour/TourCase';
import { TourCaseDAO } from 'core/module/task/tour/TourCaseDAO';
import { TaskNotDoneDialog } from 'core/module/task/ui/tasks/task/abortDialog/TaskNotDoneDialog';
import * as _ from 'core/utils/_';
import { BackButtonService } from 'core/utils/BackButtonService';
import { Config } from 'core/utils/config/Config';
import { NotFound } from 'core/utils/errors/$error';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupButton, PopupSettings } from 'core/utils/popup/PopupSettings';
import { PopupService } from 'core/utils/popup/PopupService';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import { escapeHtml, translate } from 'core/utils/translation/translate';

/**
 * What the buttons return and carryOut() distinguishes. 'pause' is its last branch, without a test
 * of its own, so a further choice added here would pause the tour unless it gets a branch.
 */
type Choice = 'resume' | 'pause' | 'cancel';

/**
 * Applies when the popup closed without a choice. After a choice that came to nothing the question
 * returns without this wait.
 */
const ASK_AGAIN_MS = 1000;

/** Asks, once for each login, what is to become of a tour that was interrupted. */
@Injectable({ providedIn: 'root' })
export class UnfinishedTour {
  private readonly backButton = inject(BackButtonService);
  private readonly config = inject(Config);
  private readonly notDone = inject(TaskNotDoneDialog);
  private readonly popups = inject(PopupService);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);
  private readonly tourCases = inject(TourCaseDAO);

  async ask(): Promise<void> {
    const tourCase = this.tourCases.getUnfinished();
    // A case without an id is treated like none at all.
    if (!tourCase?.id) return;
    // A developer setting: the tour is given up with a fixed reason, and no popup appears.
    if (this.config.stage.dev.autofill.tourAbort) {
      await this.tourCases.abortCase(tourCase, 'TASK_NOT_DONE_OTHER_REASON');
      return this.tourCases.unsetUnfinished();
    }
    // Each decision takes the mark away. Until then the question comes again.
    while (this.states.is(State.START) && this.tourCases.getUnfinished() === tourCase) await this.askOnce(tourCase);
  }

  private async askOnce(tourCase: TourCase): Promise<void> {
    // Locked for the question and for carrying out the answer. The finally block releases it even
    // when one of them throws, and before the delay, so the button is free between two questions.
    this.backButton.lock();
    try {
      const answer = await this.popups.create(this.question(tourCase));
      // Holds what onTap of the tapped button returned, and is undefined when the popup closed
      // without an answer.
      const choice = answer?.confirmed as Choice | undefined;
      // The await matters: with a bare return, the finally block would unlock the back button
      // while the choice is still being carried out.
      if (choice) return await this.carryOut(choice, tourCase);
    } finally {
      this.backButton.unlock();
    }
    // It had to give way to something more important, an alarm.
    await this.time.delay(ASK_AGAIN_MS);
  }

  private async carryOut(choice: Choice, tourCase: TourCase): Promise<void> {
    if (choice === 'resume') {
      if (!(await this.hasResumed(tourCase))) return;
    } else if (choice === 'cancel') {
      // The dialog rejects when it is closed without a reason. That is not an error here: the
      // method returns, the mark stays and the question comes again.
      const reason = await this.notDone.open('TOUR_CANCEL_WARNING').catch(() => undefined);
      if (!reason) return;
      await this.tourCases.abortCase(tourCase, reason.reason, reason.notes);
    } else {
      this.toasts.confirm(await this.tourCases.pauseCase(tourCase), 'TOUR_SUCCESSFULLY_PAUSED');
    }
    // Reached only after the chosen step has succeeded. A failed navigation or a missing reason
    // returns earlier, and a rejected abortCase() or pauseCase() throws past this line, so the
    // mark is kept.
    void this.tourCases.unsetUnfinished();
  }

  /** Its site has to be loaded. When that fails, for want of a connection, the walk can still be paused. */
  private async hasResumed({ id: caseId, task, parent }: TourCase): Promise<boolean> {
    try {
      await this.states.go(State.ZONE_TOUR, { zoneId: parent?.id, tourId: task?.id, caseId });
      return true;
    } catch (error) {
      // Of everything else the user has been told.
      if (error instanceof NotFound) this.toasts.showLongToast('UNEXPECTED_ERROR');
      // The error goes no further: false makes carryOut() keep the mark, and the loop in ask()
      // offers the three choices again.
      return false;
    }
  }

  /**
   * The text is HTML with line breaks and bold type of its own, so the names of tour and site are
   * escaped before they are put in. Missing names become empty strings.
   */
  private question({ task, parent, timestamp }: TourCase): PopupSettings {
    const button = (text: string, choice: Choice, type?: PopupButton['type']): PopupButton => ({
      text: translate(text),
      type,
      onTap: () => choice,
    });
    return {
      priority: this.popups.PRIORITY.LOW_MEDIUM,
      titleI18n: 'WARNING',
      templateI18nParam: [
        'TOUR_NOT_COMPLETED_DETAILED',
        {
          tourInfo: `<br><br><b>${escapeHtml(task?.name ?? '')}</b><br>`,
          startTime: `${_.dateTimeString(timestamp)}<br>`,
          zone: escapeHtml(parent?.name ?? ''),
        },
      ],
      buttons: [
        button('TOUR_CONTINUE', 'resume', 'button-royal'),
        button('TOUR_PAUSE_DETAILED', 'pause'),
        button('TOUR_CANCEL_BUTTON', 'cancel'),
      ],
    };
  }
}
