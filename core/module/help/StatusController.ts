/*
 * Feeds the status page with the state of the network and of four facilities of the phone. Pinging
 * is tied to the visit: it starts on entering the screen and stops on leaving it.
 */
import { Component, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { NetworkService } from 'core/utils/network/NetworkService';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** What of the phone works right now. Support staff open it by its address. */
@Component({
  selector: 'status-view',
  imports: [HeaderTitleElement, IonContent, IonIcon, TranslatePipe],
  templateUrl: './StatusView.html',
})
export class StatusController {
  readonly network = inject(NetworkService);
  private readonly phone = inject(HardwareStatus);

  /**
   * As a getter it reads the current flags at every access; a plain field would keep those from
   * the creation of the component.
   */
  get facilities(): { label: string; works?: boolean }[] {
    const { nfc, location, bluetoothLE, notification } = this.phone;
    return [
      { label: 'NFC_SCAN', works: nfc.enabled },
      { label: 'TEST_GPS', works: location.ready },
      { label: 'BLUETOOTH_BEACONS', works: bluetoothLE.ready },
      { label: 'NOTIFICATIONS', works: notification.enabled },
    ];
  }

  /**
   * Pairs with beforeLeave; without that call the pinging would not be stopped here.
   */
  beforeEnter(): void {
    this.network.startPinging();
  }

  beforeLeave(): void {
    this.network.stopPinging();
  }
}
