/*
 * Opens the work time panel in a dialog. The flag given to open() travels as scopeParams to the
 * handle's p, and from there to the panel's showCheckPointMessage.
 */
import { Component, Injectable, inject } from '@angular/core';
import { WorkTimeTrackPanel } from 'core/module/timetrack/workTimeTrack/ui/WorkTimeTrackPanel';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { ModalService } from 'core/utils/modal/ModalService';

@Component({
  selector: 'work-time-track-dialog',
  imports: [ModalHeader, WorkTimeTrackPanel],
  template: `<modal-header title="WORK_TIME_TRACKING" (close)="modal.close()" />
    <work-time-track [showCheckPointMessage]="modal.p" />`,
})
class WorkTimeTrackDialog {
  readonly modal = inject<ModalHandle<boolean>>(ModalHandle);
}

/** The work time over whatever the guard is doing. */
@Injectable({ providedIn: 'root' })
export class WorkTimeTrackModal {
  private readonly modals = inject(ModalService);

  /**
   * Without an argument no checkpoint message is asked for, as from the header or when a shift is
   * offered. A click beside the dialog does not close it.
   */
  open(isStartedByCheckPoint = false): void {
    void this.modals.create({
      component: WorkTimeTrackDialog,
      name: 'WorkTimeTrackModal',
      scopeParams: isStartedByCheckPoint,
      backdropClickToClose: false,
    });
  }
}
