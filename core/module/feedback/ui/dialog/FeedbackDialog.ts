import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { FeedbackForm } from 'core/module/feedback/ui/form/FeedbackForm';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';

@Component({
  selector: 'feedback-dialog',
  imports: [FeedbackForm, IonContent, ModalHeader],
  template: `
    <modal-header title="GIVE_FEEDBACK" (close)="modal.close()" />
    <ion-content>
      <div class="screen"><feedback-form (feedbackSaved)="modal.close()" /></div>
    </ion-content>
  `,
})
export class FeedbackDialog {
  readonly modal = inject(ModalHandle);
}
