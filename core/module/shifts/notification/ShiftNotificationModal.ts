/*
 * Opens ShiftNotificationDialog and hands it the subject, the shifts and the publisher's name as
 * its parameters. A tap on the backdrop does not close it, and the caller does not wait for the
 * modal.
 */
import { Injectable, inject } from '@angular/core';
import {
  ShiftNotificationDialog,
  type ShiftNoticeParams,
} from 'core/module/shifts/notification/ShiftNotificationDialog';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { ModalService } from 'core/utils/modal/ModalService';

@Injectable({ providedIn: 'root' })
export class ShiftNotificationModal {
  private readonly modals = inject(ModalService);

  show(subject: string, cases: ShiftCase[], publisher: string): void {
    void this.modals.create<ShiftNoticeParams>({
      component: ShiftNotificationDialog,
      name: 'ShiftNotificationModal',
      backdropClickToClose: false,
      scopeParams: { subject, cases, publisher },
    });
  }
}
