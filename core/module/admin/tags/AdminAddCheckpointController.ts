import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { AdminActions, nothingIfUnknown } from 'core/module/admin/AdminActions';
import { AddCheckpointDialog } from 'core/module/admin/tags/AddCheckpointDialog';
import { CheckPointInfoModal } from 'core/module/admin/tags/CheckPointInfoModal';
import { onTag } from 'core/module/admin/tags/onTag';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { ScannableDAO } from 'core/module/scannable/ScannableDAO';
import type { Zone } from 'core/module/zone/Zone';
import { ModalService } from 'core/utils/modal/ModalService';
import { StateService } from 'core/utils/navigation/StateService';
import { NfcInfo } from 'core/utils/nfc/NfcInfo';
import { Time } from 'core/utils/time/Time';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

const DIALOG = 'AddCheckpointDialog';

/** One tag after the other becomes a checkpoint of the site. */
@Component({
  selector: 'admin-add-checkpoint-view',
  imports: [HeaderTitleElement, IonContent, NfcInfo, TranslatePipe],
  template: `
    <header-title [main]="'ADD_CHECKPOINT_TITLE' | translate" />
    <ion-content>
      <div class="screen">
        <h2>{{ oZone?.name }}{{ oZone?.city ? ', ' + oZone?.city : '' }}</h2>
        <nfc-info class="card" label="SCAN_TAG_OR_PASS" />
      </div>
    </ion-content>
  `,
})
export class AdminAddCheckpointController {
  oZone?: Zone;
  /** The one scanned last; none when the screen was left. */
  oTag?: Tag;
  private readonly actions = inject(AdminActions);
  private readonly checkpoints = inject(CheckPointDAO);
  private readonly info = inject(CheckPointInfoModal);
  private readonly modals = inject(ModalService);
  private readonly scannables = inject(ScannableDAO);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);

  constructor() {
    onTag((tagId) => this.onTag(tagId));
  }

  beforeEnter(): void {
    this.oZone = this.states.getParams<{ zone?: Zone }>().zone;
  }

  beforeLeave(): void {
    this.oTag = undefined;
  }

  async onTag(classifier: string): Promise<void> {
    const tag = (this.oTag = new Tag({ classifier, parent: this.oZone }));
    const answer = await this.actions.send(async (canceller) => {
      return { known: await this.scannables.get(classifier, canceller).catch(nothingIfUnknown) };
    });
    if (!answer || this.oTag !== tag) return;
    if (answer.known instanceof Tag) this.info.show(answer.known, 'TAG_ALREADY_IN_USE');
    else this.askForName();
  }

  /** The dialog stays open, with what was typed, until the server has the checkpoint. */
  async saveTagInfo(): Promise<void> {
    const { oTag: tag } = this;
    if (!tag || this.time.tempLock()) return;
    if (!(await this.actions.change((canceller) => this.checkpoints.register(tag, canceller)))) return;
    this.actions.tellSuccess('TAG_REGISTERED');
    this.modals.close({ name: DIALOG });
  }

  private askForName(): void {
    void this.modals.create<AdminAddCheckpointController>({
      component: AddCheckpointDialog,
      name: DIALOG,
      scopeParams: this,
      backdropClickToClose: false,
    });
  }
}
