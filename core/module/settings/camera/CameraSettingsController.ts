/*
 * Lets the user edit a working copy of the camera settings, which is stored only by apply. A
 * second copy holds what was last loaded or saved, and comparing the two by value tells whether
 * there is something to apply.
 */
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonFooter } from '@ionic/angular';
import { isEqual } from 'es-toolkit';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { CameraSettingsDAO } from 'core/module/settings/CameraSettingsDAO';
import { NumberStepper } from 'core/utils/forms/number/NumberStepper';
import { ToastService } from 'core/utils/toast/ToastService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** How the pictures of this user are taken. */
@Component({
  selector: 'camera-settings-view',
  imports: [FormsModule, HeaderTitleElement, IonButton, IonContent, IonFooter, NumberStepper, TranslatePipe],
  templateUrl: './CameraSettingsView.html',
  // Its text begins where the others do.
  styles: '.link { margin: 0 -12px; }',
})
export class CameraSettingsController {
  private readonly dao = inject(CameraSettingsDAO);
  private readonly toasts = inject(ToastService);
  settings = this.dao.load();
  /**
   * Must be an object of its own: edits change settings in place, and with a shared object
   * isChanged would stay false.
   */
  private applied = { ...this.settings };

  get canEditPictures(): boolean {
    return this.dao.canEditPictures;
  }

  get isChanged(): boolean {
    return !isEqual(this.settings, this.applied);
  }

  /** What was not applied is forgotten. */
  beforeEnter(): void {
    this.settings = this.dao.load();
    this.applied = { ...this.settings };
  }

  showDefaults(): void {
    // The second copy stays as it is, so defaults that differ from the stored settings count as a
    // change and still need apply.
    this.settings = this.dao.getDefaultSettings();
  }

  apply(): void {
    this.dao.save(this.settings);
    this.applied = { ...this.settings };
    this.toasts.showLongToast('SETTINGS_SAVED');
  }
}
