/*
 * Holds the attached photos as the answer of a form field, either one photo or an array, depending
 * on `allowMultiple`. Reading goes through `images`, which turns both forms and an empty field
 * into a list. New photos come in through `add`, deletions through the outcome of `preview`, and
 * both end in `answer`.
 */
import { Component, Input, booleanAttribute, forwardRef, inject } from '@angular/core';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { cameraOutline, imageOutline } from 'ionicons/icons';
import { CameraDialog } from 'core/utils/camera/CameraDialog';
import { Image, addressOf } from 'core/utils/camera/Image';
import { PictureService } from 'core/utils/camera/PictureService';
import { webviewPath } from 'core/utils/filters/WebviewPathPipe';
import { BoundField } from 'core/utils/forms/BoundField';
import { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ cameraOutline, imageOutline });

/** Takes one photo, or a list of them that keeps its identity: `<image-field allowMultiple [(ngModel)]="photos" />`. */
@Component({
  selector: 'image-field',
  imports: [CameraDialog, IonIcon, TranslatePipe],
  templateUrl: './ImageField.html',
  styleUrl: './ImageField.scss',
  host: { '[class.required]': 'required && !images.length' },
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => ImageField), multi: true }],
})
export class ImageField extends BoundField<Image | Image[]> {
  @Input({ transform: booleanAttribute }) allowMultiple = false;
  /** Label of a field that is a single line as long as it is empty. */
  @Input() oneLine?: KeyOrText;
  @Input() modalTitle?: KeyOrText;
  /** See `camera-dialog`. */
  @Input() pictureTag?: unknown;
  private readonly pictures = inject(PictureService);

  get images(): Image[] {
    // `flat` makes a new array, so changing the result leaves the answer as it is: one photo gives
    // a list of one, nothing gives an empty list.
    return this.value ? [this.value].flat() : [];
  }

  get thumbnail(): string | undefined {
    const newest = this.images.at(-1);
    return newest && webviewPath(addressOf(newest));
  }

  add(image: Image): void {
    if (!this.allowMultiple) return this.answer(image);
    // The bound array itself is extended. Without one, a new list starts with the single photo
    // held so far, if there is one.
    const list = Array.isArray(this.value) ? this.value : this.images;
    list.push(image);
    this.answer(list);
  }

  async preview(startIndex = 0): Promise<void> {
    // Kept across the wait, since the index that comes back counts in this list. A photo without
    // an address is passed as an empty text to keep the places aligned.
    const shown = this.images;
    const outcome = await this.pictures.preview(
      shown.map((image) => addressOf(image) ?? ''),
      {
        title: this.modalTitle || 'ATTACHED_PHOTO',
        startIndex,
        showDeleteControls: !this.isDisabled,
      },
    );
    // Compared with undefined because 0 is the first photo.
    if (outcome?.deleted !== undefined) this.remove(shown[outcome.deleted]);
  }

  private remove(image: Image): void {
    if (!Array.isArray(this.value)) return this.answer(undefined);
    this.value.splice(this.value.indexOf(image), 1);
    // An emptied list stays an empty array and does not turn into undefined.
    this.answer(this.value);
  }
}
