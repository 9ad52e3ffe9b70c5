/*
 * Hands the template of the prompt what it draws from: the view that came with the popup handle,
 * the state of the connection, and the queue. The class has no methods of its own; progress and
 * allDone are changed on the view by whoever holds it.
 */
import { Component, inject } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { cloudDoneOutline, cloudUploadOutline } from 'ionicons/icons';
import { PopupHandle } from 'core/utils/popup/PopupHandle';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { SyncPromptView } from 'core/utils/sync/dialog/SyncPromptView';
import { SyncService } from 'core/utils/sync/SyncService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ cloudDoneOutline, cloudUploadOutline });

/** Shows at the logout what still has to reach the server. */
@Component({
  selector: 'sync-prompt',
  imports: [IonButton, IonIcon, TranslatePipe],
  templateUrl: './SyncPrompt.html',
  styleUrl: './SyncPrompt.scss',
})
export class SyncPrompt {
  readonly popup = inject<PopupHandle<SyncPromptView>>(PopupHandle);
  /**
   * Fields are set from top to bottom, so popup has to stay above this one.
   */
  readonly view = this.popup.p;
  readonly connection = inject(HardwareStatus).connection;
  readonly queue = inject(SyncService);
}
