/*
 * Shows a fixed title and text in a modal. The close event of the header calls close on the
 * injected ModalHandle, with no result.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';

@Component({
  selector: 'simple-modal-view',
  imports: [IonContent, ModalHeader],
  template: `
    <modal-header title="Titel" (close)="modal.close()" />
    <ion-content><div class="screen">Inhalt</div></ion-content>
  `,
})
export class SimpleModalView {
  readonly modal = inject(ModalHandle);
}
