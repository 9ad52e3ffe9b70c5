import { Injectable, inject } from '@angular/core';
import { ModalService } from 'core/utils/modal/ModalService';
import { SimpleModalView } from 'core/utils/styleGuide/popup/SimpleModalView';

@Injectable({ providedIn: 'root' })
export class SimpleModal {
  private readonly modals = inject(ModalService);

  show(): void {
    void this.modals.create({ component: SimpleModalView, name: 'SimpleModal', backdropClickToClose: false });
  }
}
