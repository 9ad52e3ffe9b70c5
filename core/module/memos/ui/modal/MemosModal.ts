import { Injectable, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { mailOutline } from 'ionicons/icons';
import { HeaderEntry } from 'core/module/header/HeaderEntry';
import { HeaderService } from 'core/module/header/HeaderService';
import type { Memo } from 'core/module/memos/Memo';
import { MemoDAO } from 'core/module/memos/MemoDAO';
import { MemosDialog } from 'core/module/memos/ui/modal/MemosDialog';
import { UserDAO } from 'core/module/user/UserDAO';
import { Color } from 'core/utils/Color';
import { HookService } from 'core/utils/HookService';
import { ModalService } from 'core/utils/modal/ModalService';
import { Priority } from 'core/utils/Priority';

addIcons({ mailOutline });

/** The entry of the bar that counts the memos to be read, and leads to them from every screen. */
@Injectable({ providedIn: 'root' })
export class MemosModal {
  private readonly header = inject(HeaderService);
  private readonly hooks = inject(HookService);
  private readonly memos = inject(MemoDAO);
  private readonly modals = inject(ModalService);
  private readonly users = inject(UserDAO);
  private readonly entry = new HeaderEntry({
    class: 'memos',
    icon: 'mail-outline',
    label: 'MEMOS',
    open: () => this.open(),
  });

  init(): void {
    const { LOGIN_COMPLETE, MEMOS_UPDATED, RESET_APP } = this.hooks.HOOK;
    this.hooks.register(LOGIN_COMPLETE, () => this.addHeaderEntry());
    this.hooks.register(MEMOS_UPDATED, () => this.refresh());
    this.hooks.register(RESET_APP, () => this.header.remove(this.entry));
  }

  advertise(news: 'NEW_MEMO' | 'NEW_COMMENT'): void {
    this.header.advertise(this.entry, news);
  }

  /** The list, or one memo of it. */
  open(memo?: Memo): void {
    if (!this.header.exists(this.entry)) return; // His session is over.
    this.entry.advertisement = undefined;
    void this.modals.create({
      component: MemosDialog,
      name: 'MemosModal',
      scopeParams: memo,
      backdropClickToClose: false,
    });
  }

  private addHeaderEntry(): void {
    if (!this.users.getCurrent()?.permissions?.memos) return;
    this.entry.advertisement = undefined;
    this.refresh();
    this.header.add(this.entry);
  }

  private refresh(): void {
    const number = this.memos.getMemos()?.countRelevant();
    this.entry.priority = number ? Priority.HIGH : Priority.LOW;
    this.entry.notification = number ? { number, color: Color.ENERGIZED, flash: true } : undefined;
  }
}
