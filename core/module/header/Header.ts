import { AfterViewChecked, Component, DestroyRef, ElementRef, NgZone, ViewChild, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular';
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
import { translate } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** The bar at the top of every screen but the first: back button, title, and the features' entries after login. */
@Component({
  selector: 'app-header',
  imports: [HeaderBadge, IonIcon, TranslatePipe],
  templateUrl: './Header.html',
  styleUrl: './Header.scss',
  host: { '(keydown.escape)': 'submenuOpened = false' },
})
export class Header implements AfterViewChecked {
  readonly title = HeaderTitle;
  /** The login screen stands at the top: there is nothing to go back to. The time clock hangs on a wall. */
  visible = false;
  /** From the start screen only the logout leads on, and that stands in its menu. */
  hasBackButton = true;
  loggedIn = false;
  /** How many entries the bar has room for. */
  fitting = entriesThatFit(undefined, []);
  @ViewChild('entries') private readonly bar?: ElementRef<HTMLElement>;
  private menuOpened = false;
  /** What stood in the bar when its room was measured. */
  private measured = '';
  private readonly service = inject(HeaderService);
  private readonly states = inject(StateService);
  private readonly backButton = inject(BackButtonService);
  private readonly closeMenu = () => (this.submenuOpened = false);

  constructor() {
    inject(Screens)
      .viewEvents.pipe(takeUntilDestroyed())
      .subscribe(({ name, view }) => {
        if (name === 'beforeEnter') this.onScreen(view);
      });
    // Also when the phone is turned, or shows its texts larger. On the next frame: the bar itself may change its size.
    const zone = inject(NgZone);
    const size = new ResizeObserver(() => requestAnimationFrame(() => zone.run(() => this.measure())));
    size.observe(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
    inject(DestroyRef).onDestroy(() => size.disconnect());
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

  /** The others always stand in the menu. */
  get candidates(): HeaderEntry[] {
    return this.ordered().filter(({ priority }) => priority > Priority.VERY_LOW);
  }

  get menuEntries(): HeaderEntry[] {
    const inBar = this.candidates.slice(0, this.fitting);
    return this.ordered().filter((entry) => !inBar.includes(entry));
  }

  /** A count-down needs the same room every second. */
  ngAfterViewChecked(): void {
    const words = this.candidates.map(({ pill, label = '' }) => (pill || translate(label)).replace(/\d/g, '0'));
    const drawn = [this.loggedIn, this.hasBackButton, ...words].join('|');
    if (drawn === this.measured) return;
    this.measured = drawn;
    requestAnimationFrame(() => this.measure());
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

  private onScreen({ state }: ScreenView): void {
    this.visible = state.level > 0 && state.name !== State.TIME_CLOCK;
    this.hasBackButton = state.name !== State.START;
    this.loggedIn = this.states.isLoggedIn(state.name);
    this.submenuOpened = false;
  }

  private measure(): void {
    const bar = this.bar?.nativeElement;
    const widths = [...(bar?.children ?? [])].map((place) => place.getBoundingClientRect().width);
    this.fitting = entriesThatFit(bar?.clientWidth, widths);
  }
}
