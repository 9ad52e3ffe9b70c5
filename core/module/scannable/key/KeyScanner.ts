/*
 * Opens the dialog for one key and hands it the key, the user's id and the callbacks that hear of
 * a hand-over. It returns without waiting for what the dialog brings.
 */
import { Injectable, inject } from '@angular/core';
import type { OnHandOver } from 'core/module/scannable/key/KeyHandOver';
import type { KeyRecord } from 'core/module/scannable/key/KeyRecord';
import { AssignKeyModal, type KeyDialog } from 'core/module/scannable/key/ui/AssignKeyModal';
import { UserDAO } from 'core/module/user/UserDAO';
import { ModalService } from 'core/utils/modal/ModalService';

/** Asks what happens to a key that was scanned, or chosen in a list. */
@Injectable({ providedIn: 'root' })
export class KeyScanner {
  private readonly modals = inject(ModalService);
  private readonly users = inject(UserDAO);

  open(key: KeyRecord, callbacks?: OnHandOver[]): void {
    const user = this.users.getCurrent();
    // The dialog is given the user's id, so nothing opens without a user.
    if (!user) throw new Error('User is null');
    void this.modals.create<KeyDialog>({
      component: AssignKeyModal,
      name: 'AssignKeyModal',
      scopeParams: { key, userId: user.id, callbacks },
      backdropClickToClose: false,
    });
  }
}
