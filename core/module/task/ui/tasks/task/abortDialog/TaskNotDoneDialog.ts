import { Injectable, inject } from '@angular/core';
import type { TaskCaseAbortMessage } from 'core/module/task/TaskCaseAbortMessage';
import { TaskNotDoneForm } from 'core/module/task/ui/tasks/task/abortDialog/TaskNotDoneForm';
import { ModalService } from 'core/utils/modal/ModalService';
import { KeyOrText } from 'core/utils/translation/translate';

const NAME = 'TaskNotDoneDialog';

/** Asks why something is not being done. */
@Injectable({ providedIn: 'root' })
export class TaskNotDoneDialog {
  private readonly modals = inject(ModalService);

  /** Rejects with "ABORTED" when the user closes the dialog without an answer. */
  open(warning?: KeyOrText): Promise<TaskCaseAbortMessage> {
    return new Promise((resolve, reject) => {
      const opened = this.modals.create<KeyOrText | undefined, TaskCaseAbortMessage>({
        component: TaskNotDoneForm,
        name: NAME,
        scopeParams: warning,
        backdropClickToClose: false,
        fnOnClose: (reason) => (reason ? resolve(reason) : reject('ABORTED')),
      });
      opened.catch(reject);
    });
  }

  /** As if the user had given no answer. */
  close(): void {
    this.modals.close({ name: NAME });
  }
}
