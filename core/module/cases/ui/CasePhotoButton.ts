/*
 * Renders a button that opens the camera dialog and passes the image selected there to `CaseDAO`,
 * as an upload for the case or job bound to `place`. The upload is started without being awaited,
 * so the button itself holds no progress, result or error.
 */
import { Component, Input, inject } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { cameraOutline } from 'ionicons/icons';
import { CaseDAO, type CaseOrJob } from 'core/module/cases/CaseDAO';
import { CameraDialog } from 'core/utils/camera/CameraDialog';
import type { Image } from 'core/utils/camera/Image';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ cameraOutline });

/** Adds a photo to the files of a case or job. */
@Component({
  selector: 'case-photo-button',
  imports: [CameraDialog, IonButton, IonIcon, TranslatePipe],
  template: `
    <ion-button class="full" camera-dialog (selected)="add($event)">
      <ion-icon slot="start" name="camera-outline" aria-hidden="true" />
      {{ 'ATTACH_PHOTO' | translate }}
    </ion-button>
  `,
  styles: ':host { display: block; }',
})
export class CasePhotoButton {
  @Input({ required: true }) place!: CaseOrJob;
  private readonly cases = inject(CaseDAO);

  /**
   * `place` is read at the moment of selection, so a photo goes to the case or job that is bound
   * then.
   */
  add(photo: Image): void {
    void this.cases.uploadImage(this.place, photo);
  }
}
