import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import type { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { NfcInfo } from 'core/utils/nfc/NfcInfo';

/** Waits for the new tag of a checkpoint. */
@Component({
  selector: 'swap-checkpoint-dialog',
  imports: [IonContent, ModalHeader, NfcInfo],
  template: `
    <modal-header title="SWAP_CHECKPOINT" (close)="modal.close()" />
    <ion-content>
      <div class="screen">
        <h3>{{ modal.p.name }}</h3>
        <nfc-info class="card" label="SCAN_TAG_FOR_SWAP" />
      </div>
    </ion-content>
  `,
})
export class SwapCheckpointDialog {
  readonly modal = inject<ModalHandle<Tag>>(ModalHandle);
}
