import { Injectable, inject } from '@angular/core';
import { TimePopup } from 'core/utils/dateUtils/TimePopup';
import { PopupService } from 'core/utils/popup/PopupService';

/** Asks for a time of day. */
@Injectable({ providedIn: 'root' })
export class TimePicker {
  private readonly popups = inject(PopupService);

  /** Starts with the given "HH:mm", or with the time now. Rejects when the user chooses none. */
  async open(time?: string | null): Promise<string> {
    const answer = await this.popups.create({
      titleI18n: 'TIME',
      component: TimePopup,
      scopeParams: time,
      closeWithBackButton: true,
      cssClass: 'timepicker',
    });
    if (typeof answer?.confirmed !== 'string') return Promise.reject();
    return answer.confirmed;
  }
}
