/*
 * Opens the two sample modals through the ModalService and does not wait for what create returns.
 */
import { Injectable, inject } from '@angular/core';
import { ModalService } from 'core/utils/modal/ModalService';
import { LongListDialog } from 'core/utils/styleGuide/popup/LongListDialog';
import { SimpleModalView } from 'core/utils/styleGuide/popup/SimpleModalView';

@Injectable({ providedIn: 'root' })
export class SimpleModal {
  private readonly modals = inject(ModalService);

  /**
   * With the backdrop switched off for closing, the close event of the view's header is the way
   * out.
   */
  show(): void {
    void this.modals.create({ component: SimpleModalView, name: 'SimpleModal', backdropClickToClose: false });
  }

  showLongList(): void {
    void this.modals.create({ component: LongListDialog, name: 'LongListDialog' });
  }
}
