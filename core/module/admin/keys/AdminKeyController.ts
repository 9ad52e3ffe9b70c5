import { Component, inject } from '@angular/core';
import { IonButton, IonContent } from '@ionic/angular';
import { AdminActions } from 'core/module/admin/AdminActions';
import { onTag } from 'core/module/admin/tags/onTag';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import type { KeyRecord } from 'core/module/scannable/key/KeyRecord';
import { StateService } from 'core/utils/navigation/StateService';
import { NfcInfo } from 'core/utils/nfc/NfcInfo';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** Waits for the tag that is fixed to a key, or takes it off. */
@Component({
  selector: 'admin-key-view',
  imports: [HeaderTitleElement, IonButton, IonContent, NfcInfo, TranslatePipe],
  template: `
    <header-title [main]="'ADMIN_ADD_KEY' | translate" />
    <ion-content>
      <div class="screen">
        <h2>{{ oKey?.name }}</h2>
        <nfc-info class="card" label="SCAN_KEY_NFC_HINT" />
        @if (oKey?.identifier && !bSaving) {
          <ion-button class="full danger" (click)="deleteAssociation()">
            {{ 'ID_CARD_DELETE_ASSOCIATION' | translate }}
          </ion-button>
        }
      </div>
    </ion-content>
  `,
})
export class AdminKeyController {
  oKey?: KeyRecord;
  bSaving = false;
  private readonly actions = inject(AdminActions);
  private readonly keys = inject(KeyDAO);
  private readonly states = inject(StateService);

  constructor() {
    onTag((tagId) => this.save(tagId, 'ADMIN_KEY_ASSIGNED'));
  }

  beforeEnter(): void {
    this.oKey = this.states.getParams<{ key?: KeyRecord }>().key;
  }

  deleteAssociation(): Promise<void> {
    return this.save('', 'ADMIN_KEY_DELETED');
  }

  private async save(tagId: string, success: KeyOrText): Promise<void> {
    const key = this.oKey;
    if (!key || this.bSaving) return;
    this.bSaving = true;
    try {
      const isSaved = await this.actions.change((canceller) =>
        tagId ? this.keys.editIdentifier(key, tagId, canceller) : this.keys.removeIdentifier(key, canceller),
      );
      if (!isSaved) return;
      key.identifier = tagId;
      this.keys.updateKey(key);
      await this.actions.finish(success);
    } finally {
      this.bSaving = false;
    }
  }
}
