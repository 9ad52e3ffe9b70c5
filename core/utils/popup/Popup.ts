import { Injectable, inject } from '@angular/core';
import { PopupService } from 'core/utils/popup/PopupService';

/** Ready-made questions. */
@Injectable({ providedIn: 'root' })
export class Popup {
  private readonly popups = inject(PopupService);

  /** Rejects unless the user wants to leave without saving. */
  async leaveViewConfirm(): Promise<void> {
    if (!(await this.popups.confirm({ titleI18n: 'LEAVE_WITHOUT_SAVING' }))) return Promise.reject();
  }
}
