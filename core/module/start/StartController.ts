/*
 * Shows the start screen: the menu entries the current user may open, and the logout. MENU
 * supplies the groups, and isOffered decides on each entry whenever the menu is read. The
 * navigation hooks frame a visit: beforeEnter puts the logout on the back button, afterEnter may
 * ask about an interrupted tour, and beforeLeave takes the back button handler off again.
 */
import { Component, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { logOutOutline, personCircleOutline } from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { MENU, MenuEntry } from 'core/module/start/menu';
import { UnfinishedTour } from 'core/module/start/UnfinishedTour';
import { TimeTrackPreview } from 'core/module/timetrack/preview/TimeTrackPreview';
import { UserDAO } from 'core/module/user/UserDAO';
import { Config } from 'core/utils/config/Config';
import { UserNameInformalPipe } from 'core/utils/filters/UserNameInformalPipe';
import { HookService } from 'core/utils/HookService';
import { MenuList } from 'core/utils/lists/MenuList';
import { Direction } from 'core/utils/navigation/ScreenState';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { Scroll } from 'core/utils/Scroll';
import { LogoutSyncPrompt } from 'core/utils/sync/dialog/LogoutSyncPrompt';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ logOutOutline, personCircleOutline });

/** The home of whoever is logged in: what he may do, and the way out. */
@Component({
  selector: 'start-view',
  imports: [HeaderTitleElement, IonContent, IonIcon, MenuList, TimeTrackPreview, TranslatePipe, UserNameInformalPipe],
  templateUrl: './StartView.html',
})
export class StartController {
  readonly user = inject(UserDAO).getCurrent();
  readonly timeTrackScreen = State.TIME_TRACK;
  private readonly config = inject(Config);
  private readonly hooks = inject(HookService);
  private readonly logoutPrompt = inject(LogoutSyncPrompt);
  private readonly popups = inject(PopupService);
  private readonly scroll = inject(Scroll);
  private readonly states = inject(StateService);
  private readonly unfinishedTour = inject(UnfinishedTour);
  /**
   * Set by beforeEnter and called by beforeLeave; undefined until the screen has been entered.
   */
  private deregister?: () => void;

  /** Looked at again all the time: a work time may begin while the screen is shown. */
  get menu(): MenuEntry[][] {
    // The second filter drops groups in which nothing is left. Without the roster module, for
    // example, the group of absences and shifts disappears instead of leaving an empty card.
    return MENU.map((group) => group.filter((entry) => this.isOffered(entry))).filter((group) => group.length);
  }

  beforeEnter(): void {
    // Back has no earlier screen to lead to here, so it asks for the logout just as the menu row
    // does.
    this.deregister = this.hooks.register(this.hooks.HOOK.BACK_BUTTON, () => this.logout());
  }

  afterEnter(direction: Direction): void {
    void this.scroll.up();
    // Asked on the way forward, not on coming back from another screen. It is not awaited, because
    // ask() can last as long as the question stays open.
    if (direction === 'forward') void this.unfinishedTour.ask();
  }

  beforeLeave(): void {
    this.deregister?.();
  }

  open({ screen }: MenuEntry): void {
    void this.states.go(screen);
  }

  async logout(): Promise<void> {
    const isConfirmed = await this.popups.confirm({ titleI18n: 'WARNING', templateI18n: 'YOU_WILL_BE_LOGGED_OUT' });
    if (isConfirmed) await this.logoutPrompt.logout();
  }

  private isOffered({ screen, isFor }: MenuEntry): boolean {
    // Without a user nothing is offered, not even the entries meant for everyone, and the menu is
    // an empty list.
    if (!this.user) return false;
    // This entry has no isFor in MENU and would otherwise be offered to everyone, so the test has
    // to come before the general rule.
    if (screen === State.STYLE_GUIDE) return this.config.stage.dev.enable.styleGuide;
    // An entry without isFor yields undefined and is offered. A false from isFor stays false with
    // ??, whereas || would turn it into true.
    return isFor?.(this.user) ?? true;
  }
}
