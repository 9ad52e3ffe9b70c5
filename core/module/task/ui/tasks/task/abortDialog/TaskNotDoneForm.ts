import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonFooter } from '@ionic/angular';
import { TaskCaseAbortMessage } from 'core/module/task/TaskCaseAbortMessage';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { KeyOrText, translate } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

const REASONS = [
  'TASK_NOT_DONE_OTHER_REASON',
  'TASK_NOT_DONE_REASON_NOT_FOUND',
  'TASK_NOT_DONE_REASON_NO_TIME',
  'TASK_NOT_DONE_EMERGENCY',
] as const;

@Component({
  selector: 'task-not-done-form',
  imports: [FormsModule, IonButton, IonContent, IonFooter, ModalHeader, TranslatePipe],
  templateUrl: './TaskNotDoneForm.html',
})
export class TaskNotDoneForm {
  readonly modal = inject<ModalHandle<KeyOrText | undefined, TaskCaseAbortMessage>>(ModalHandle);
  readonly reasons = REASONS;
  reason: (typeof REASONS)[number] = REASONS[0];
  notes = '';

  confirm(): void {
    this.modal.close(new TaskCaseAbortMessage({ reason: translate(this.reason), notes: this.notes || undefined }));
  }
}
