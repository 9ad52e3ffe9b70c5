/*
 * Holds the state of the signing dialog and hands its result to the modal: clearing empties the
 * drawing, saving closes the dialog with the picture.
 */
import { Component, inject } from '@angular/core';
import { IonButton, IonFooter } from '@ionic/angular';
import type Pad from 'signature_pad';
import { SignaturePad } from 'core/utils/forms/signature/SignaturePad';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** The dialog in which a person signs. */
@Component({
  selector: 'signature-pad-view',
  imports: [IonButton, IonFooter, ModalHeader, SignaturePad, TranslatePipe],
  templateUrl: './SignaturePadView.html',
  styleUrl: './SignaturePadView.scss',
})
export class SignaturePadView {
  readonly modal = inject<ModalHandle<{ modalTitle?: KeyOrText }, string>>(ModalHandle);
  pad?: Pad;
  isEmpty = true;

  clear(): void {
    this.pad?.clear();
    // Clearing by code ends no stroke, so no stroke event follows and the flag has to be set here.
    this.isEmpty = true;
  }

  save(): void {
    // toDataURL gives a PNG unless told otherwise; without a pad the result is undefined.
    this.modal.close(this.pad?.toDataURL());
  }
}
