import { Component, DoCheck, EventEmitter, Input, Output, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { Scroll } from 'core/utils/Scroll';
import { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

export interface Tab {
  title: KeyOrText;
  /** The outline of an icon, as `list-outline`; the tab that is shown has the filled one, `list`. */
  icon: string;
  /** A number, or the name of an icon. */
  badge?: number | string;
  /** For a tab that only some users have. It may come and go while the screen is shown. */
  isHidden?: boolean;
  /** Draws the eye when it comes. */
  flashes?: boolean;
  /** Comments are read from the end. */
  opensAt?: 'top' | 'end';
}

const MOST_TITLES = 4;
/** Lets the content of the new tab be drawn. */
const END_MS = 150;

/** The tabs of a screen, the last thing in its template, below a footer too: `<tab-bar [tabs]="tabs" [(selected)]="tab" />`. */
@Component({
  selector: 'tab-bar',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './TabBar.html',
  styleUrl: './TabBar.scss',
})
export class TabBar<T extends Tab> implements DoCheck {
  @Input({ required: true }) tabs!: readonly T[];
  @Input({ required: true }) selected!: T;
  @Output() readonly selectedChange = new EventEmitter<T>();
  private readonly scroll = inject(Scroll);

  get shown(): T[] {
    return this.tabs.filter(({ isHidden }) => !isHidden);
  }

  /** Only the tab that is shown has room for its title; a screen reader says the others. */
  get isCrowded(): boolean {
    return this.shown.length > MOST_TITLES;
  }

  /** Nobody stays on a tab that he has no longer. */
  ngDoCheck(): void {
    if (!this.selected.isHidden) return;
    const [first] = this.shown;
    // The screen around it is being refreshed.
    if (first) queueMicrotask(() => this.selected.isHidden && this.select(first));
  }

  select(tab: T): void {
    this.selectedChange.emit(tab);
    if (tab.opensAt === 'end') void this.scroll.down(true, END_MS);
    else void this.scroll.up(true);
  }

  isNumber(badge: number | string): badge is number {
    return typeof badge === 'number';
  }

  iconOf(tab: T): string {
    return tab === this.selected ? tab.icon.replace('-outline', '') : tab.icon;
  }
}
