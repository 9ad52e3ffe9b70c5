import { Component, inject } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { refreshOutline } from 'ionicons/icons';
import { BluetoothAdvertisementService } from 'core/utils/bluetooth/BluetoothAdvertisementService';
import { ToastService } from 'core/utils/toast/ToastService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ refreshOutline });

/** Helps a phone whose Bluetooth has gone deaf. */
@Component({
  selector: 'beacon-settings',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `<ion-button class="full quiet" [disabled]="disableReload" (click)="reload()">
    <ion-icon slot="start" name="refresh-outline" aria-hidden="true" />
    {{ 'RESTART_BEACON_SEARCH' | translate }}
  </ion-button>`,
})
export class BeaconSettings {
  disableReload = false;
  private readonly advertisements = inject(BluetoothAdvertisementService);
  private readonly toasts = inject(ToastService);

  async reload(): Promise<void> {
    this.disableReload = true;
    try {
      if (await this.advertisements.restartAdvertisementWatcher()) this.toasts.showShortToast('RESTARTED');
    } catch {
      this.toasts.showShortToast('UNEXPECTED_ERROR');
    } finally {
      this.disableReload = false;
    }
  }
}
