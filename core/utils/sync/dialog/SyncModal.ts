import { Injectable, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { checkmarkOutline, syncOutline } from 'ionicons/icons';
import { HeaderEntry, HeaderNotification } from 'core/module/header/HeaderEntry';
import { HeaderService } from 'core/module/header/HeaderService';
import { HookService } from 'core/utils/HookService';
import { ModalService } from 'core/utils/modal/ModalService';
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
    const { OFFLINE_REQUEST_ADDED, OFFLINE_REQUEST_SYNC, OFFLINE_REQUEST_SYNCED } = this.hooks.HOOK;
    this.header.add(this.entry);
    this.hooks.register(OFFLINE_REQUEST_ADDED, () => this.count(this.queue.oProgress.all.total));
    this.hooks.register(OFFLINE_REQUEST_SYNCED, () => this.count((this.badge.number ?? 0) - 1));
    this.hooks.register(OFFLINE_REQUEST_SYNC, () => this.flash());
  }

  private open(): void {
    void this.modals.create({ component: SyncDialog, name: 'SyncModal', backdropClickToClose: false });
  }

  private count(waiting: number): void {
    const isDone = !(waiting > 0);
    this.badge.number = isDone ? undefined : waiting;
    this.badge.icon = isDone ? 'checkmark-outline' : undefined;
    if (isDone) this.badge.flash = false;
    else this.flash();
  }

  /** Off and on again, so that the movement begins anew. */
  private flash(): void {
    if (!this.badge.flash) {
      this.badge.flash = true;
      return;
    }
    this.badge.flash = false;
    setTimeout(() => (this.badge.flash = !!this.badge.number));
  }
}

/** Start-up step. */
export function startSyncModal(): void {
  service(SyncModal).init();
}
