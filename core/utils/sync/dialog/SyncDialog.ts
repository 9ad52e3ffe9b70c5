/*
 * Shows the list of what still waits for the server in a modal, under a header whose close event
 * closes the modal through the injected handle.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { SyncList } from 'core/utils/sync/dialog/SyncList';

@Component({
  selector: 'sync-dialog',
  imports: [IonContent, ModalHeader, SyncList],
  template: `
    <modal-header title="SYNCHRONIZATION" (close)="modal.close()" />
    <ion-content>
      <div class="screen"><sync /></div>
    </ion-content>
  `,
})
export class SyncDialog {
  readonly modal = inject(ModalHandle);
}
