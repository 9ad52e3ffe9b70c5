import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { cameraOutline, imagesOutline } from 'ionicons/icons';
import { PopupHandle } from 'core/utils/popup/PopupHandle';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

export type PictureSource = 'camera' | 'library';

addIcons({ cameraOutline, imagesOutline });

/** Where a picture comes from: the body of a popup, which closes with the answer. */
@Component({
  selector: 'camera-choice',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './CameraChoice.html',
  styleUrl: './CameraChoice.scss',
})
export class CameraChoice {
  private readonly popup = inject(PopupHandle);

  choose(source: PictureSource): void {
    this.popup.close(source);
  }
}
