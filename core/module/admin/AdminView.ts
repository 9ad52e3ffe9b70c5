/*
 * Shows the administration menu, adds an entry for the time clock to it and decides what a tap on
 * an entry does. Most entries simply lead to their screen; tours need a right of their own, and
 * the time clock entry starts a dialogue instead. That dialogue changes the stored switch and the
 * view's copy together, and the menu is built from the copy, so its text follows at once.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { timeOutline } from 'ionicons/icons';
import { ADMIN_MENU } from 'core/module/admin/menu';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import type { MenuEntry } from 'core/module/start/menu';
import { TimeClockStorage } from 'core/module/timeclock/TimeClockStorage';
import { UserDAO } from 'core/module/user/UserDAO';
import { MenuList } from 'core/utils/lists/MenuList';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { LogoutSyncPrompt } from 'core/utils/sync/dialog/LogoutSyncPrompt';
import { ToastService } from 'core/utils/toast/ToastService';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** What supervisors set up on site, and the switch that makes a time clock of the phone. */
@Component({
  selector: 'admin-view',
  imports: [HeaderTitleElement, IonContent, MenuList, TranslatePipe],
  templateUrl: './AdminView.html',
})
export class AdminView {
  readonly oUser = inject(UserDAO).getCurrent();
  /**
   * Without a user or without permissions this is false, not an error.
   */
  readonly isAdmin = !!this.oUser?.permissions?.admin;
  private readonly logoutPrompt = inject(LogoutSyncPrompt);
  private readonly popups = inject(PopupService);
  private readonly states = inject(StateService);
  private readonly timeClock = inject(TimeClockStorage);
  private readonly toasts = inject(ToastService);
  /**
   * The menu reads this copy, not the storage; change it through switchTimeClock, or the two drift
   * apart.
   */
  timeClockEnabled = this.timeClock.isEnabled();

  /**
   * Built anew on each read. The label names what a tap will do and the note what is the case now:
   * while the clock is on, DEACTIVATE_TIME_CLOCK stands beside ACTIVATED.
   */
  get menu(): MenuEntry[] {
    const timeClock = this.timeClockEnabled
      ? ({ label: 'DEACTIVATE_TIME_CLOCK', note: 'ACTIVATED' } as const)
      : ({ label: 'ACTIVATE_TIME_CLOCK', note: 'DEACTIVATED' } as const);
    return [...ADMIN_MENU, { ...timeClock, screen: State.TIME_CLOCK, icon: timeOutline }];
  }

  open({ screen }: MenuEntry): void {
    // Here the screen of the entry serves as a mark: a tap asks about the switch and does not go
    // there directly.
    if (screen === State.TIME_CLOCK) void this.openTimeClock();
    else if (screen === State.ADMIN_TOURS_ZONES) this.openTourEdit();
    else void this.states.go(screen);
  }

  openTourEdit(): void {
    // A missing user or missing permissions count as a missing right and lead to the alert.
    if (this.oUser?.permissions?.adminEditTours) void this.states.go(State.ADMIN_TOURS_ZONES);
    else void this.popups.create({ isAlert: true, titleI18n: 'TOUR_EDIT_PERMISSIONS_MISSING' });
  }

  /**
   * Switching off takes one yes. Switching on takes one yes for the switch and a second one for
   * the logout.
   */
  async openTimeClock(): Promise<void> {
    if (this.timeClockEnabled) {
      if (!(await this.ask('DEACTIVATE_TIME_CLOCK', 'DEACTIVATE_TIME_CLOCK_PROMPT'))) return;
      this.switchTimeClock(false);
      this.toasts.showShortToast('DEACTIVATED');
      return;
    }
    if (!(await this.ask('ACTIVATE_TIME_CLOCK', 'ACTIVATE_TIME_CLOCK_PROMPT'))) return;
    // Switched before the second question, so a no to that one leaves the time clock on and the
    // supervisor logged in.
    this.switchTimeClock(true);
    if (!(await this.ask('ACTIVATED', 'ASK_FOR_SWITCH_TO_TIME_CLOCK'))) return;
    await this.logoutPrompt.logout({ stateToGoTo: State.TIME_CLOCK });
  }

  private switchTimeClock(isEnabled: boolean): void {
    this.timeClock.set(isEnabled);
    this.timeClockEnabled = isEnabled;
  }

  private ask(titleI18n: KeyOrText, templateI18n: KeyOrText): Promise<boolean> {
    return this.popups.confirm({ titleI18n, templateI18n });
  }
}
