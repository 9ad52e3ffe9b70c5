import { Component, Injectable, inject } from '@angular/core';
import { BeaconSettings } from 'core/module/scannable/checkpoint/beacon/ui/BeaconSettings';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { ModalService } from 'core/utils/modal/ModalService';

@Component({
  selector: 'beacon-settings-dialog',
  imports: [BeaconSettings, ModalHeader],
  template: `<modal-header title="SETTINGS" (close)="modal.close()" />
    <div class="screen"><beacon-settings /></div>`,
})
class BeaconSettingsDialog {
  readonly modal = inject(ModalHandle);
}

@Injectable({ providedIn: 'root' })
export class BeaconSettingsModal {
  private readonly modals = inject(ModalService);

  show(): void {
    void this.modals.create({
      component: BeaconSettingsDialog,
      name: 'BeaconSettingsModal',
      fitContent: true,
      backdropClickToClose: false,
    });
  }
}
