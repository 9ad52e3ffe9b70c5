import { Component, inject } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { PopupHandle } from 'core/utils/popup/PopupHandle';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

export interface OfflineModePopupParams {
  connectionFailed?: boolean;
  maintenance?: boolean;
  /** Of any other failure, for the support. */
  errorText?: string;
  /** Without it there are no buttons. */
  tryAgain?: () => void;
  /** Offered beside the other. */
  workOffline?: () => void;
}

/** Why there is no login right now, and what the user can do about it. */
@Component({
  selector: 'offline-mode-popup',
  imports: [IonButton, IonIcon, TranslatePipe],
  templateUrl: './OfflineModePopup.html',
  styleUrl: './OfflineModePopup.scss',
})
export class OfflineModePopup {
  private readonly popup = inject<PopupHandle<OfflineModePopupParams>>(PopupHandle);
  readonly p = this.popup.p;

  close(next?: () => void): void {
    this.popup.close();
    next?.();
  }
}
