import { Injectable, inject } from '@angular/core';
import type { Absence } from 'core/module/absences/Absence';
import {
  type AbsenceNoticeParams,
  AbsenceNotificationDialog,
} from 'core/module/absences/notification/AbsenceNotificationDialog';
import { ModalService } from 'core/utils/modal/ModalService';

@Injectable({ providedIn: 'root' })
export class AbsenceNotificationModal {
  private readonly modals = inject(ModalService);

  /** It leaves the screen behind in sight, where an absence opens that the user taps on. */
  show(subject: string, absences: Absence[], publisher: string): void {
    void this.modals.create<AbsenceNoticeParams>({
      component: AbsenceNotificationDialog,
      name: 'AbsenceNotificationModal',
      backdropClickToClose: false,
      fitContent: true,
      scopeParams: { subject, absences, publisher },
    });
  }
}
