import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { radioOutline } from 'ionicons/icons';
import { AdminActions } from 'core/module/admin/AdminActions';
import type { SwapParams } from 'core/module/admin/tags/AdminSwapCheckPointsPreloader';
import { onTag } from 'core/module/admin/tags/onTag';
import { SwapCheckpointDialog } from 'core/module/admin/tags/SwapCheckpointDialog';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import type { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { TapRow } from 'core/utils/lists/TapRow';
import { ModalService } from 'core/utils/modal/ModalService';
import { StateService } from 'core/utils/navigation/StateService';
import { NFCService } from 'core/utils/nfc/NFCService';
import { Platform } from 'core/utils/platform/Platform';
import { ToastService } from 'core/utils/toast/ToastService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ radioOutline });

const DIALOG = 'SwapCheckpointDialog';

/** Gives a checkpoint a new tag, when the old one is broken or gone. */
@Component({
  selector: 'admin-swap-checkpoint-view',
  imports: [EmptyList, HeaderTitleElement, IonContent, LongList, TapRow, TranslatePipe],
  templateUrl: './AdminSwapCheckpointView.html',
})
export class AdminSwapCheckpointController {
  aCheckpoints: Tag[] = [];
  selectedCheckpoint?: Tag;
  private readonly actions = inject(AdminActions);
  private readonly checkpoints = inject(CheckPointDAO);
  private readonly isIOS = inject(Platform).isIOS;
  private readonly modals = inject(ModalService);
  private readonly nfc = inject(NFCService);
  private readonly states = inject(StateService);
  private readonly toasts = inject(ToastService);

  constructor() {
    onTag((tagId) => this.onTag(tagId));
  }

  beforeEnter(): void {
    this.aCheckpoints = this.states.getParams<SwapParams>().checkpoints ?? [];
  }

  /** An iPhone has a dialog of its own for tags. The choice stays there, so that a failed scan is just repeated. */
  selectCheckpoint(checkpoint: Tag): void {
    this.selectedCheckpoint = checkpoint;
    if (this.isIOS) return this.nfc.startSession();
    void this.modals.create({
      component: SwapCheckpointDialog,
      name: DIALOG,
      scopeParams: checkpoint,
      backdropClickToClose: false,
      preventCloseOnScan: true,
      fnOnClose: () => (this.selectedCheckpoint = undefined),
    });
  }

  async onTag(tagId: string): Promise<void> {
    const checkpoint = this.selectedCheckpoint;
    if (!checkpoint) return this.toasts.showLongToast('SELECT_NFC_TAG_FIRST');
    if (!(await this.actions.change((canceller) => this.checkpoints.swap(checkpoint, tagId, canceller)))) return;
    this.toasts.showLongToast('TAG_WAS_SWAPPED_SUCCESSFULLY');
    this.modals.close({ name: DIALOG });
  }
}
