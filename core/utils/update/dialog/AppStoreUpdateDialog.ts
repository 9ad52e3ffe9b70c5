/*
 * Opens the modal that points to the store. The needed version travels as plain text in
 * `scopeParams`, and ShowStoreUpdate reads it as `modal.p`.
 */
import { Injectable, inject } from '@angular/core';
import { ModalService } from 'core/utils/modal/ModalService';
import { ShowStoreUpdate } from 'core/utils/update/dialog/ShowStoreUpdate';
import { UserPresence } from 'core/utils/update/UserPresence';

@Injectable({ providedIn: 'root' })
export class AppStoreUpdateDialog {
  private readonly modals = inject(ModalService);
  private readonly presence = inject(UserPresence);

  /** Whoever works is left alone: a later check opens it. */
  open(version: string): void {
    // Nothing is remembered for later, so the caller has to ask again.
    if (this.presence.isWorking()) return;
    const name = 'AppStoreUpdateDialog';
    void this.modals.create({ component: ShowStoreUpdate, name, scopeParams: version, fitContent: true });
  }
}
