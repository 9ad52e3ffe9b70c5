/*
 * Shows the state of all groups of a watcher in a scrolling dialog, with no group filter and with
 * the text for resolved conditions switched on.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { BootstrapPlugin } from 'core/utils/bootstrap/setup/BootstrapPlugin';
import type { BootstrapPluginWatcher } from 'core/utils/bootstrap/setup/BootstrapPluginWatcher';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';

@Component({
  selector: 'setup-dialog',
  imports: [BootstrapPlugin, IonContent, ModalHeader],
  template: `
    <modal-header title="INSTALLATION" (close)="modal.close()" />
    <ion-content>
      <div class="screen"><bootstrap-plugin [dependencyWatcher]="modal.p" [showResolvedText]="true" /></div>
    </ion-content>
  `,
})
export class SetupDialog {
  /**
   * Here `p` is the watcher itself, not an object around it as in `SetupNotice`.
   */
  readonly modal = inject<ModalHandle<BootstrapPluginWatcher>>(ModalHandle);
}
