/*
 * Shows the feedback form in a modal dialog. The header's close event and the form's feedbackSaved
 * event both close it through the same ModalHandle.
 */
import { Component, inject } from '@angular/core';
import { FeedbackForm } from 'core/module/feedback/ui/form/FeedbackForm';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';

@Component({
  selector: 'feedback-dialog',
  imports: [FeedbackForm, ModalHeader],
  template: `
    <modal-header title="GIVE_FEEDBACK" (close)="modal.close()" />
    <feedback-form (feedbackSaved)="modal.close()" />
  `,
})
export class FeedbackDialog {
  readonly modal = inject(ModalHandle);
}
