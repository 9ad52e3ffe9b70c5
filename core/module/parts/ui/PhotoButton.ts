/*
 * A button opens the camera dialog and passes the chosen photo to the DAO of the record, which
 * lists it and queues the upload. The dialog is tagged with the record's route, the same key by
 * which `PartsDAO.findAt` finds an owner again.
 */
import { Component, Input } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { cameraOutline } from 'ionicons/icons';
import type { PartOwner, PartsDAO } from 'core/module/parts/PartsDAO';
import { CameraDialog } from 'core/utils/camera/CameraDialog';
import type { Image } from 'core/utils/camera/Image';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ cameraOutline });

/** Adds a photo to the files of a record: `<photo-button [dao]="cases" [owner]="case" />`. */
@Component({
  selector: 'photo-button',
  imports: [CameraDialog, IonButton, IonIcon, TranslatePipe],
  template: `
    <ion-button class="full" camera-dialog [pictureTag]="dao.threadOf(owner).route" (selected)="add($event)">
      <ion-icon slot="start" name="camera-outline" aria-hidden="true" />
      {{ 'ATTACH_PHOTO' | translate }}
    </ion-button>
  `,
  styles: ':host { display: block; }',
})
export class PhotoButton<T extends PartOwner> {
  /**
   * Just the two methods used here are demanded, so the DAO's type of parts does not matter.
   */
  @Input({ required: true }) dao!: Pick<PartsDAO<T>, 'threadOf' | 'uploadImage'>;
  @Input({ required: true }) owner!: T;

  add(photo: Image): void {
    void this.dao.uploadImage(this.owner, photo);
  }
}
