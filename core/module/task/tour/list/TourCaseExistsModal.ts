/*
 * Puts up a modal with the open walk and hands the answer back to the caller. The service passes
 * the walk in as scopeParams, the component holds the ModalHandle typed with that walk and the
 * three answers, and the value it closes with settles the promise of show().
 */
import { Component, Injectable, inject } from '@angular/core';
import { IonButton, IonContent } from '@ionic/angular';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { DateAndTimePipe } from 'core/utils/filters/DateAndTimePipe';
import { UserNamePipe } from 'core/utils/filters/UserNamePipe';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { ModalService } from 'core/utils/modal/ModalService';
import { LabelPipe } from 'core/utils/translation/LabelPipe';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

type Choice = 'resume' | 'abort' | 'create';

@Component({
  selector: 'tour-case-exists',
  imports: [DateAndTimePipe, IonButton, IonContent, LabelPipe, ModalHeader, TranslatePipe, UserNamePipe],
  templateUrl: './TourCaseExistsModal.html',
})
class TourCaseExists {
  readonly modal = inject<ModalHandle<TourCase, Choice>>(ModalHandle);
}

/** Asks what becomes of an open walk before its tour is started once more. */
@Injectable({ providedIn: 'root' })
export class TourCaseExistsModal {
  private readonly modals = inject(ModalService);

  /** Resolves with nothing when the guard closes the question. */
  show(tourCase: TourCase): Promise<Choice | undefined> {
    // A tap on the backdrop does not count as an answer, so a stray touch can't dismiss the
    // question. The caller must still be ready for undefined and then change nothing.
    return this.modals.ask<TourCase, Choice>({
      component: TourCaseExists,
      name: 'TourCaseExistsModal',
      scopeParams: tourCase,
      backdropClickToClose: false,
    });
  }
}
