import { Component, inject } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { refreshOutline } from 'ionicons/icons';
import { BluetoothAdvertisementService } from 'core/utils/bluetooth/BluetoothAdvertisementService';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ refreshOutline });

const PAUSE_MS = 1000;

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
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);

  async reload(): Promise<void> {
    this.disableReload = true;
    try {
      await Promise.resolve(this.advertisements.stopAdvertisementWatcher()).catch(() => undefined); // none was running
      await this.time.delay(PAUSE_MS);
      await this.advertisements.startAdvertisementWatcher();
      this.toasts.showShortToast('RESTARTED');
    } catch {
      this.toasts.showShortToast('UNEXPECTED_ERROR');
    } finally {
      this.disableReload = false;
    }
  }
}
