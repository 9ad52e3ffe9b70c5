import { Component, inject } from '@angular/core';
import { IonButton, IonFooter, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { trashOutline } from 'ionicons/icons';
import { ZoomArea } from 'core/utils/camera/ZoomArea';
import { webviewPath } from 'core/utils/filters/WebviewPathPipe';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

export interface PreviewOptions {
  title?: KeyOrText;
  /** Position of the picture that is shown first. */
  startIndex?: number;
  showApplyControls?: boolean;
  showDeleteControls?: boolean;
  /** Shown under the picture. */
  description?: KeyOrText;
}

addIcons({ trashOutline });

/** Shows pictures full screen. Closes with true for an accepted picture, and with its position for a deleted one. */
@Component({
  selector: 'preview-image-modal',
  imports: [IonButton, IonFooter, IonIcon, ModalHeader, TranslatePipe, ZoomArea],
  templateUrl: './PreviewImageModal.html',
  styleUrl: './PreviewImageModal.scss',
})
export class PreviewImageModal {
  readonly modal = inject<ModalHandle<{ paths: string[]; options: PreviewOptions }, true | number>>(ModalHandle);
  readonly options = this.modal.p.options;
  readonly paths = this.modal.p.paths.map(webviewPath);
  index = this.options.startIndex ?? 0;
}
