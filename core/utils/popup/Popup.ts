import { Injectable, inject } from '@angular/core';
import { PopupService } from 'core/utils/popup/PopupService';

/** Ready-made questions. */
@Injectable({ providedIn: 'root' })
export class Popup {
  private readonly popups = inject(PopupService);

  /** Rejects unless the user wants to leave without saving. */
  async leaveViewConfirm(): Promise<void> {
    const answer = await this.popups.create({
      isConfirm: true,
      titleI18n: 'LEAVE_WITHOUT_SAVING',
      okTextI18n: 'YES',
      okType: 'button-royal',
      cancelTextI18n: 'NO',
    });
    if (!answer?.confirmed) return Promise.reject();
  }
}
