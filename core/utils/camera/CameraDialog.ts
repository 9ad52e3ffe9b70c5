import { Directive, EventEmitter, Input, Output, inject } from '@angular/core';
import { CameraChoice, PictureSource } from 'core/utils/camera/CameraChoice';
import { Image } from 'core/utils/camera/Image';
import { PictureService } from 'core/utils/camera/PictureService';
import { tellCameraFailure } from 'core/utils/camera/tellCameraFailure';
import { UserCanceledException } from 'core/utils/errors/$error';
import { PopupService } from 'core/utils/popup/PopupService';
import { translate } from 'core/utils/translation/translate';

/** Some phones take seconds to show their camera, and would open it again at a second tap. */
const CAMERA_PAUSE_MS = 2000;

/** A tap on the element asks for a picture: `<button type="button" camera-dialog (selected)="add($event)">`. */
@Directive({ selector: '[camera-dialog]', host: { '(click)': 'open()' } })
export class CameraDialog {
  /** Finds the picture's place when Android has ended the app meanwhile, see `getCachedImage` of `PictureService`. */
  @Input() pictureTag?: unknown;
  @Output() readonly selected = new EventEmitter<Image>();
  private readonly pictures = inject(PictureService);
  private readonly popups = inject(PopupService);
  private isPausing = false;

  async open(): Promise<void> {
    const answer = await this.popups.create({
      titleI18n: 'CAMERA',
      cssClass: 'camera-dialog-popup',
      closeWithBackButton: true,
      component: CameraChoice,
      buttons: [{ text: translate('ABORT_FORM') }],
    });
    const source = answer?.confirmed as PictureSource | undefined;
    if (!source) return;
    try {
      const path = await (source === 'camera' ? this.take() : this.pictures.select(this.pictureTag));
      this.selected.emit(new Image({ path }));
    } catch (failure) {
      tellCameraFailure(failure);
    }
  }

  private take(): Promise<string> {
    if (this.isPausing) return Promise.reject(new UserCanceledException('Temporarily disabled'));
    this.isPausing = true;
    setTimeout(() => (this.isPausing = false), CAMERA_PAUSE_MS);
    return this.pictures.take(this.pictureTag);
  }
}
