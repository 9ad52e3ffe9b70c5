/*
 * Renders a group of entries as a list of buttons and hands the tapped entry back to the parent.
 * The entry passes through unchanged, so the parent decides in its `choose` handler what a tap
 * does. The component holds no state beyond its input.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

export interface MenuItem {
  /**
   * Also the key by which the template tracks its rows, so it has to differ between the entries of
   * one list.
   */
  label: KeyOrText;
  /** The drawing itself. */
  icon: string;
  /** How things stand. */
  note?: KeyOrText;
}

/** Where a menu leads: `<menu-list [entries]="group" (choose)="open($event)" />`. */
@Component({
  selector: 'menu-list',
  imports: [IonIcon, TranslatePipe],
  template: `
    <ul class="list">
      @for (entry of entries; track entry.label) {
        <li>
          <button type="button" class="row" (click)="choose.emit(entry)">
            <ion-icon [icon]="entry.icon" aria-hidden="true" />
            <span class="row-text">
              <span class="row-title">{{ entry.label | translate }}</span>
              @if (entry.note) {
                <span class="row-note">{{ entry.note | translate }}</span>
              }
            </span>
          </button>
        </li>
      }
    </ul>
  `,
})
export class MenuList<T extends MenuItem> {
  @Input({ required: true }) entries: readonly T[] = [];
  /**
   * Emits the same object that came in through `entries`, typed as `T`, so fields beyond
   * `MenuItem` reach the handler.
   */
  @Output() readonly choose = new EventEmitter<T>();
}
