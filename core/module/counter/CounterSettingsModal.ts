import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonFooter } from '@ionic/angular';
import { isEqual } from 'es-toolkit';
import type { CounterSettings } from 'core/module/counter/CounterSettings';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { Platform } from 'core/utils/platform/Platform';
import { PopupService } from 'core/utils/popup/PopupService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { ApkUpdateLoader } from 'core/utils/update/ApkUpdateLoader';
import { VersionService } from 'core/utils/update/VersionService';

/** What is in force, and what the user has made of it. */
export interface CounterDialog {
  count: number;
  settings: Partial<CounterSettings>;
}

const MOST = 1_000_000;
const USUAL_LIMIT = 100;
/** Older packages come without these sounds. */
const WITH_SOUNDS = '8.4.0';

@Component({
  selector: 'counter-settings-modal',
  imports: [FormsModule, IonButton, IonContent, IonFooter, ModalHeader, TranslatePipe],
  templateUrl: './CounterSettingsModal.html',
  // The button goes below the field when the text is large.
  styles: `
    .field-with-button {
      flex-wrap: wrap;

      > .field {
        min-width: 8em;
      }

      > .link {
        font-size: inherit;
      }
    }
  `,
})
export class CounterSettingsModal {
  readonly modal = inject<ModalHandle<CounterDialog, CounterDialog>>(ModalHandle);
  readonly most = MOST;
  readonly hasSounds = !inject(Platform).isIOS;
  /** Null while its field is empty. */
  count: number | null = null;
  settings: CounterDialog['settings'] = {};
  private readonly packages = inject(ApkUpdateLoader);
  private readonly platform = inject(Platform);
  private readonly popups = inject(PopupService);
  private readonly versions = inject(VersionService);

  constructor() {
    this.reset();
  }

  get isChanged(): boolean {
    const { count, settings } = this;
    return !isEqual({ count, settings }, this.modal.p);
  }

  reset(): void {
    this.count = this.modal.p.count;
    this.settings = { ...this.modal.p.settings };
  }

  apply(): void {
    const { count, settings } = this;
    const threshold = this.isValid(settings.threshold) ? settings.threshold : USUAL_LIMIT;
    this.modal.close({ count: this.isValid(count) ? count : 0, settings: { ...settings, threshold } });
  }

  isValid(value: number | null | undefined): value is number {
    return Number.isInteger(value) && Math.abs(value!) <= MOST;
  }

  async checkSound(): Promise<void> {
    if (!this.settings.sound || !this.platform.isDevice || this.versions.isBaseVersionAtLeast(WITH_SOUNDS)) return;
    // The switch has still to take over the tap.
    await Promise.resolve();
    this.settings.sound = false;
    const isConfirmed = await this.popups.confirm({
      titleI18n: 'SOUND_FOR_VISITOR_COUNTER',
      templateI18n: 'FUNCTION_LOCKED_BEHIND_APK_UPDATE',
    });
    if (isConfirmed) this.packages.download();
  }
}
