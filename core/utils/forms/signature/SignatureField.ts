/*
 * Offers a form field whose value is a picture of a signature. Signing opens the pad and passes
 * what comes back to the inherited answer; the preview shows the stored picture and passes
 * undefined when the picture is to go. Both use the same input as their title.
 */
import { Component, Input, forwardRef, inject } from '@angular/core';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';
import { PictureService } from 'core/utils/camera/PictureService';
import { webviewPath } from 'core/utils/filters/WebviewPathPipe';
import { BoundField } from 'core/utils/forms/BoundField';
import { SignaturePadModal } from 'core/utils/forms/signature/SignaturePadModal';
import { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ createOutline });

/** A handwritten signature, as a picture in a data address: `<signature-field required [(ngModel)]="signature" />`. */
@Component({
  selector: 'signature-field',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './SignatureField.html',
  styleUrl: './SignatureField.scss',
  host: { '[class.required]': 'required && !value' },
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => SignatureField), multi: true }],
})
export class SignatureField extends BoundField<string> {
  @Input() modalTitle?: KeyOrText;
  private readonly pad = inject(SignaturePadModal);
  private readonly pictures = inject(PictureService);

  get picture(): string | undefined {
    return this.value ? webviewPath(this.value) : undefined;
  }

  /**
   * A pad closed without saving and one that cannot be opened both come back as undefined, so
   * neither throws here.
   */
  async sign(): Promise<void> {
    this.answer(await this.pad.open({ modalTitle: this.modalTitle }));
  }

  /** A signature is never changed, only deleted and written anew. */
  async preview(): Promise<void> {
    // Needs a value, so call it only while there is a picture. A disabled field still shows it,
    // but without the controls for deletion.
    const outcome = await this.pictures.preview(this.value!, {
      title: this.modalTitle || 'SIGNATURE',
      description: 'SIGNATURE_READ_ONLY',
      showDeleteControls: !this.isDisabled,
    });
    if (outcome) this.answer(undefined);
  }
}
