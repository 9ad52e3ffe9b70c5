/*
 * Keeps one header entry in step with the cases and opens the dialog from it. `init` ties it to
 * three hooks: login adds the entry, an update of the cases recounts, and a reset of the app
 * removes it. The same entry object serves every login, so its state has to be cleared in between.
 */
import { Injectable, inject } from '@angular/core';
import { CaseDAO } from 'core/module/cases/CaseDAO';
import { CasesDialog } from 'core/module/cases/ui/modal/CasesDialog';
import { HeaderEntry } from 'core/module/header/HeaderEntry';
import { HeaderService } from 'core/module/header/HeaderService';
import { Status } from 'core/module/status/Status';
import { UserDAO } from 'core/module/user/UserDAO';
import { Color } from 'core/utils/Color';
import { HookService } from 'core/utils/HookService';
import { ModalService } from 'core/utils/modal/ModalService';
import { Priority } from 'core/utils/Priority';
import { service } from 'core/utils/service';

/** The entry of the bar that counts the open cases, tells of new ones and leads to them from every screen. */
@Injectable({ providedIn: 'root' })
export class CasesModal {
  private readonly cases = inject(CaseDAO);
  private readonly header = inject(HeaderService);
  private readonly hooks = inject(HookService);
  private readonly modals = inject(ModalService);
  private readonly users = inject(UserDAO);
  private readonly entry = new HeaderEntry({
    class: 'cases',
    icon: 'cube-outline',
    label: 'CASES',
    open: () => this.open(),
  });

  /**
   * Meant to run once, since each further call would register the handlers again.
   */
  init(): void {
    const { CASES_UPDATED, LOGIN_COMPLETE, RESET_APP } = this.hooks.HOOK;
    this.hooks.register(CASES_UPDATED, () => this.refresh());
    this.hooks.register(LOGIN_COMPLETE, () => this.addHeaderEntry());
    this.hooks.register(RESET_APP, () => this.removeHeaderEntry());
  }

  advertise(news: 'NEW_CASE' | 'NEW_JOB' | 'NEW_COMMENT'): void {
    this.header.advertise(this.entry, news);
  }

  /**
   * Of 5 cases with 2 finished, 3 are counted. With none open, or no list yet, the number
   * disappears. The priority is only raised here and goes back to low in `removeHeaderEntry`.
   */
  refresh(): void {
    const open = this.cases.getCases()?.filter(({ status }) => status !== Status.FINISHED).length;
    if (open) this.entry.priority = Priority.HIGH;
    this.entry.notification = open ? { number: open, color: Color.ENERGIZED } : undefined;
  }

  /**
   * Users whose modules don't include cases get no entry. The recount follows at once, because
   * cases may already be there before the next update.
   */
  private addHeaderEntry(): void {
    if (!this.users.getCurrent()?.modules.cases) return;
    this.header.add(this.entry);
    this.refresh();
  }

  /**
   * Clears the number, the advertisement and the priority, so that the next user doesn't start
   * with those of the last one.
   */
  private removeHeaderEntry(): void {
    this.header.remove(this.entry);
    Object.assign(this.entry, { priority: Priority.LOW, notification: undefined, advertisement: undefined });
  }

  private open(): void {
    this.refresh();
    // Opening the dialog answers the advertisement, so it is withdrawn.
    this.entry.advertisement = undefined;
    void this.modals.create({ component: CasesDialog, name: 'CasesModal' });
  }
}

/** Start-up step. */
export function startCasesModal(): void {
  service(CasesModal).init();
}
