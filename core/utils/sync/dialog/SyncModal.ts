/*
 * Keeps an entry in the header in step with the number of requests in the sync queue, and opens
 * the dialog from it. After init, each finished login puts the observer on the queue again and
 * counts at once; later notices of the queue lead to count as well. Both count and flash change
 * the one badge object that the entry was built with, so it has to be changed in place and not
 * replaced.
 */
import { Injectable, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { checkmarkOutline, syncOutline } from 'ionicons/icons';
import { HeaderEntry, HeaderNotification } from 'core/module/header/HeaderEntry';
import { HeaderService } from 'core/module/header/HeaderService';
import { HookService } from 'core/utils/HookService';
import { ModalService } from 'core/utils/modal/ModalService';
import { Observer } from 'core/utils/model/Observer';
import { service } from 'core/utils/service';
import { SyncDialog } from 'core/utils/sync/dialog/SyncDialog';
import { SyncService } from 'core/utils/sync/SyncService';

addIcons({ checkmarkOutline, syncOutline });

/** The entry of the bar that counts what waits for the server, and leads to the list. */
@Injectable({ providedIn: 'root' })
export class SyncModal {
  private readonly header = inject(HeaderService);
  private readonly hooks = inject(HookService);
  private readonly modals = inject(ModalService);
  private readonly queue = inject(SyncService);
  private readonly badge: HeaderNotification = { icon: 'checkmark-outline', color: 'balanced', flash: false };
  private readonly entry = new HeaderEntry({
    icon: 'sync-outline',
    label: 'Sync',
    notification: this.badge,
    open: () => this.open(),
  });

  init(): void {
    const { LOGIN_COMPLETE, OFFLINE_REQUEST_SYNC } = this.hooks.HOOK;
    const observer = new Observer({ notify: () => this.count() });
    this.header.add(this.entry);
    // The queue forgets its observers at the end of a login.
    this.hooks.register(LOGIN_COMPLETE, () => {
      this.queue.addObserver(observer);
      this.count();
    });
    this.hooks.register(OFFLINE_REQUEST_SYNC, () => this.flash());
  }

  private open(): void {
    void this.modals.create({ component: SyncDialog, name: 'SyncModal', backdropClickToClose: false });
  }

  private count(): void {
    // Zero becomes undefined, which is also what the badge starts with. A first count of 0
    // therefore ends at the next line and leaves the checkmark, while 3 sets the number and takes
    // the icon away.
    const waiting = this.queue.countWaiting() || undefined;
    if (waiting === this.badge.number) return;
    this.badge.number = waiting;
    this.badge.icon = waiting ? undefined : 'checkmark-outline';
    if (waiting) this.flash();
    else this.badge.flash = false;
  }

  /** Off and on again, so that the movement begins anew. */
  private flash(): void {
    if (!this.badge.flash) {
      this.badge.flash = true;
      return;
    }
    this.badge.flash = false;
    // Waits for a later turn, as off and on within one turn would show no change. The queue may
    // have emptied by then, so the number decides whether the flash comes back.
    setTimeout(() => (this.badge.flash = !!this.badge.number));
  }
}

/** Start-up step. */
export function startSyncModal(): void {
  service(SyncModal).init();
}
