/*
 * Holds the question and the remarks of the dialog that MarkForReplacementModal opens; the answer
 * goes back through the modal handle.
 */
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';
import type { Scannable } from 'core/module/scannable/Scannable';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import { instanceOf } from 'core/utils/helpers/models';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

@Component({
  selector: 'mark-for-replacement-form',
  imports: [FormsModule, IonButton, IonContent, IonFooter, IonIcon, ModalHeader, TranslatePipe],
  templateUrl: './MarkForReplacementForm.html',
})
export class MarkForReplacementForm {
  readonly modal = inject<ModalHandle<Scannable | TourPoint, { remarks?: string }>>(ModalHandle);
  /**
   * Decided once, when the form is created. It reads `modal`, so that field has to stay above this
   * one: fields are set in the order they are written.
   */
  readonly question = instanceOf(this.modal.p, 'TourPoint')
    ? 'MARK_TOURPOINT_FOR_REPLACEMENT_DESCRIPTION'
    : 'MARK_CHECKPOINT_FOR_REPLACEMENT_DESCRIPTION';
  /** Not set when nothing was typed. */
  remarks?: string;
}

// Runs when the module is loaded, thus before a form can be drawn, even though it stands below the
// class.
addIcons({ createOutline });
