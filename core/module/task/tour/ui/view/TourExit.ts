import { Injectable, inject } from '@angular/core';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { TourCaseDAO } from 'core/module/task/tour/TourCaseDAO';
import { TourService } from 'core/module/task/tour/TourService';
import { StateService } from 'core/utils/navigation/StateService';
import type { PopupButton } from 'core/utils/popup/PopupSettings';
import { PopupService } from 'core/utils/popup/PopupService';
import { ToastService } from 'core/utils/toast/ToastService';
import { translate } from 'core/utils/translation/translate';

type Choice = 'pause' | 'cancel';

/** The ways out of a walk. The run ends with the screen. */
@Injectable({ providedIn: 'root' })
export class TourExit {
  private readonly popups = inject(PopupService);
  private readonly run = inject(TourService);
  private readonly states = inject(StateService);
  private readonly toasts = inject(ToastService);
  private readonly tourCases = inject(TourCaseDAO);

  /** At the back button. */
  async ask(tourCase: TourCase | undefined): Promise<void> {
    if (!tourCase || tourCase.isCompleted()) return this.states.goBack();
    const button = (text: string, type?: PopupButton['type'], choice?: Choice): PopupButton => {
      return { text: translate(text), type, onTap: () => choice };
    };
    const answer = await this.popups.create({
      titleI18n: 'TOUR_NOT_COMPLETED_POPUP',
      buttons: [
        button('TOUR_PAUSE_DETAILED', 'button-calm', 'pause'),
        button('TOUR_CANCEL_BUTTON', 'button-assertive', 'cancel'),
        button('CLOSE_TOUR_ABORT_POPUP'),
      ],
    });
    if (answer?.confirmed === 'pause') await this.pause(tourCase);
    else if (answer?.confirmed === 'cancel') await this.cancel(tourCase);
  }

  async askToPause(tourCase: TourCase): Promise<void> {
    const isConfirmed = await this.popups.confirm({
      titleI18n: 'WARNING',
      templateI18n: 'TOUR_PAUSE_ASK',
      priority: this.popups.PRIORITY.LOW_MEDIUM,
    });
    if (isConfirmed) await this.pause(tourCase);
  }

  private async pause(tourCase: TourCase): Promise<void> {
    this.toasts.confirm(await this.tourCases.pauseCase(tourCase), 'TOUR_SUCCESSFULLY_PAUSED');
    await this.states.goBack();
  }

  private async cancel(tourCase: TourCase): Promise<void> {
    const isAborted = await this.run.abortCase(tourCase).then(
      () => true,
      () => false, // no reason given: the walk goes on
    );
    if (isAborted) await this.states.goBack();
  }
}
