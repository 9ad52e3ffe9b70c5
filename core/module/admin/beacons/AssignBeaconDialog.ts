/*
 * Lets the supervisor enter name and description of a beacon and hands them back in the beacon
 * itself. The inputs work on fields of the dialog; the beacon changes only in save, so closing the
 * dialog in another way leaves it as it was.
 */
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonFooter } from '@ionic/angular';
import type { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import * as _ from 'core/utils/_';
import { Config } from 'core/utils/config/Config';
import { fact, FactList } from 'core/utils/lists/FactList';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** Names a beacon that gets a site. Closes with true when it is to be saved. */
@Component({
  selector: 'assign-beacon-dialog',
  imports: [FactList, FormsModule, IonButton, IonContent, IonFooter, ModalHeader, TranslatePipe],
  templateUrl: './AssignBeaconDialog.html',
})
export class AssignBeaconDialog {
  readonly modal = inject<ModalHandle<Beacon, true>>(ModalHandle);
  readonly beacon = this.modal.p;
  readonly facts = [fact('TAG_ID', this.beacon.classifier)];
  /**
   * With autofill switched on in the configuration a random name is proposed, even if the beacon
   * has one already; otherwise its own name or an empty text.
   */
  name = inject(Config).stage.dev.autofill.beaconInfo
    ? `${_.randomString()} - automatisch gesetzter Name.`
    : (this.beacon.name ?? '');
  description = this.beacon.description ?? '';

  save(): void {
    const { name, description } = this;
    // Written before closing, because the caller goes on with this same object as soon as the
    // dialog is closed.
    Object.assign(this.beacon, { name, description });
    this.modal.close(true);
  }
}
