import { Component, ElementRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular';
import { fromEvent } from 'rxjs';
import { HeaderBadge } from 'core/module/header/HeaderBadge';
import { HeaderEntry } from 'core/module/header/HeaderEntry';
import { HeaderService } from 'core/module/header/HeaderService';
import { HeaderTitle } from 'core/module/header/HeaderTitle';
import { entriesThatFit } from 'core/module/header/entriesThatFit';
import * as _ from 'core/utils/_';
import { BackButtonService } from 'core/utils/BackButtonService';
import { Screens } from 'core/utils/navigation/Screens';
import { ScreenView } from 'core/utils/navigation/ScreenView';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { Priority } from 'core/utils/Priority';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** The bar at the top of every screen but the first: back button, title, and the features' entries after login. */
@Component({
  selector: 'app-header',
  imports: [HeaderBadge, IonIcon, TranslatePipe],
  templateUrl: './Header.html',
  styleUrl: './Header.scss',
  host: { '(keydown.escape)': 'submenuOpened = false' },
})
export class Header {
  readonly title = HeaderTitle;
  /** The login screen stands at the top: there is nothing to go back to. */
  visible = false;
  /** From the start screen only the logout leads on, and that stands in its menu. */
  hasBackButton = true;
  loggedIn = false;
  private menuOpened = false;
  private fitting = entriesThatFit(undefined, []);
  private readonly service = inject(HeaderService);
  private readonly states = inject(StateService);
  private readonly backButton = inject(BackButtonService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly closeMenu = () => (this.submenuOpened = false);

  constructor() {
    inject(Screens)
      .viewEvents.pipe(takeUntilDestroyed())
      .subscribe(({ name, view }) => {
        if (name === 'beforeEnter') this.onScreen(view);
      });
    fromEvent(window, 'resize')
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.measure());
  }

  get submenuOpened(): boolean {
    return this.menuOpened;
  }

  /** While it is open, the phone's back button closes the menu and not the screen. */
  set submenuOpened(isOpen: boolean) {
    if (isOpen === this.menuOpened) return;
    this.menuOpened = isOpen;
    if (isOpen) this.backButton.setTemporaryListener(this.closeMenu);
    else this.backButton.unSetTemporaryListener(this.closeMenu);
  }

  get barEntries(): HeaderEntry[] {
    return this.ordered().filter((entry, position) => this.isInBar(entry, position));
  }

  get menuEntries(): HeaderEntry[] {
    return this.ordered().filter((entry, position) => !this.isInBar(entry, position));
  }

  back(): void {
    this.backButton.back();
  }

  open(entry: HeaderEntry): void {
    this.submenuOpened = false;
    entry.open?.();
  }

  private ordered(): HeaderEntry[] {
    return _.orderBy(this.service.entries, ['priority'], ['desc']);
  }

  private isInBar({ priority }: HeaderEntry, position: number): boolean {
    return priority > Priority.VERY_LOW && position < this.fitting;
  }

  private onScreen({ state }: ScreenView): void {
    this.visible = state.level > 0;
    this.hasBackButton = state.name !== State.START;
    this.loggedIn = this.states.isLoggedIn(state.name);
    this.submenuOpened = false;
    requestAnimationFrame(() => this.measure()); // once the bar is drawn
  }

  private measure(): void {
    const buttons = [...this.element.querySelectorAll<HTMLElement>('.entry')];
    const textSize = parseFloat(getComputedStyle(document.documentElement).fontSize) || undefined;
    const widths = buttons.map(({ offsetWidth }) => offsetWidth);
    this.fitting = entriesThatFit(this.element.parentElement?.offsetWidth, widths, textSize);
  }
}
