import { Component, EventEmitter, Input, Output, inject } from '@angular/core';
import { IonFooter, IonIcon } from '@ionic/angular';
import { Scroll } from 'core/utils/Scroll';
import { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

export interface Tab {
  title: KeyOrText;
  /** The outline of an icon, as `list-outline`; the tab that is shown has the filled one, `list`. */
  icon: string;
  /** A number, or the name of an icon. */
  badge?: number | string;
}

/** The tabs of a screen, below its content: `<tab-bar [tabs]="tabs" [(selected)]="tab" />`. */
@Component({
  selector: 'tab-bar',
  imports: [IonFooter, IonIcon, TranslatePipe],
  templateUrl: './TabBar.html',
  styleUrl: './TabBar.scss',
})
export class TabBar<T extends Tab> {
  @Input({ required: true }) tabs!: readonly T[];
  @Input({ required: true }) selected!: T;
  @Output() readonly selectedChange = new EventEmitter<T>();
  private readonly scroll = inject(Scroll);

  select(tab: T): void {
    this.selectedChange.emit(tab);
    void this.scroll.up(true);
  }

  isNumber(badge: number | string): badge is number {
    return typeof badge === 'number';
  }

  iconOf(tab: T): string {
    return tab === this.selected ? tab.icon.replace('-outline', '') : tab.icon;
  }
}
