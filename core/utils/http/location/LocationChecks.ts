/*
 * Shows the setup steps for the phone's location in a modal, built from the texts that the opener
 * passes as its parameters. It closes with true once all steps pass, while the button in the
 * header closes it without a value.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { BootstrapPlugin } from 'core/utils/bootstrap/setup/BootstrapPlugin';
import { LocationSetup, type LocationTexts } from 'core/utils/geolocation/LocationSetup';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';

/** What stands between the app and the phone's location. Closes by itself when nothing does any more. */
@Component({
  selector: 'location-checks',
  imports: [BootstrapPlugin, IonContent, ModalHeader],
  template: `
    <modal-header title="INSTALLATION" (close)="modal.close()" />
    <ion-content>
      <div class="screen"><bootstrap-plugin [dependencyGroups]="groups" [onChange]="onChange" /></div>
    </ion-content>
  `,
})
export class LocationChecks {
  readonly modal = inject<ModalHandle<LocationTexts, boolean>>(ModalHandle);
  /**
   * Reads `modal`, so it must stay below it: fields are initialised in order.
   */
  readonly groups = inject(LocationSetup).getDependencies(this.modal.p);
  /**
   * An arrow function, because the template hands it on without its object.
   */
  readonly onChange = (allPass: boolean) => void (allPass && this.modal.close(true));
}
