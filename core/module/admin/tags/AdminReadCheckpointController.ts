import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { AdminActions, nothingIfUnknown } from 'core/module/admin/AdminActions';
import { CheckPointInfoModal, userOf } from 'core/module/admin/tags/CheckPointInfoModal';
import { onTag } from 'core/module/admin/tags/onTag';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { ScannableDAO } from 'core/module/scannable/ScannableDAO';
import { NfcInfo } from 'core/utils/nfc/NfcInfo';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** Tells what a tag belongs to. */
@Component({
  selector: 'admin-read-checkpoint-view',
  imports: [HeaderTitleElement, IonContent, NfcInfo, TranslatePipe],
  template: `
    <header-title [main]="'READ_CHECKPOINT_TITLE' | translate" />
    <ion-content>
      <div class="screen"><nfc-info class="card" label="SCAN_TAG_OR_PASS_READ" /></div>
    </ion-content>
  `,
})
export class AdminReadCheckpointController {
  private readonly actions = inject(AdminActions);
  private readonly info = inject(CheckPointInfoModal);
  private readonly scannables = inject(ScannableDAO);
  /** The one scanned last; none when the screen was left. */
  private tag?: Tag;

  constructor() {
    onTag((tagId) => this.onTag(tagId));
  }

  beforeLeave(): void {
    this.tag = undefined;
  }

  async onTag(classifier: string): Promise<void> {
    const tag = (this.tag = new Tag({ classifier }));
    // Without an answer nobody can say that the tag belongs to nothing.
    let hasAnswer = true;
    const known = await this.actions
      .ask((canceller) => this.scannables.get(classifier, canceller).catch(nothingIfUnknown))
      .catch(() => void (hasAnswer = false));
    if (this.tag !== tag) return;
    const shown = known ?? tag;
    const isStray = hasAnswer && !shown.name && !userOf(shown);
    this.info.show(shown, isStray ? 'TAG_HAS_NO_PARENT_OBJECT_OR_USER' : undefined);
  }
}
