/*
 * Opens the modal that offers a downloaded package. The caller's `scopeParams` reach InstallUpdate
 * as `modal.p`, so its `install` must still work when the button is tapped much later.
 */
import { Injectable, inject } from '@angular/core';
import { ModalService } from 'core/utils/modal/ModalService';
import { type DownloadedPackage, InstallUpdate } from 'core/utils/update/dialog/InstallUpdate';
import { UserPresence } from 'core/utils/update/UserPresence';

@Injectable({ providedIn: 'root' })
export class ApkUpdateDialog {
  private readonly modals = inject(ModalService);
  private readonly presence = inject(UserPresence);

  /** Whoever works is left alone: a later check opens it. */
  open(scopeParams: DownloadedPackage): void {
    // The request is dropped, not queued, and the caller is not told.
    if (this.presence.isWorking()) return;
    void this.modals.create({ component: InstallUpdate, name: 'ApkUpdateDialog', scopeParams, fitContent: true });
  }
}
