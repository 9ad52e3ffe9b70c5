/*
 * Draws the optional parts of a header entry from its fields alone: without an icon name there is
 * no picture, without a notification no badge. A badge with an icon of its own shows that instead
 * of its number and gets the class plain.
 */
import { Component, Input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { HeaderEntry } from 'core/module/header/HeaderEntry';

/** The icon of an entry, with its badge over it. */
@Component({
  selector: 'header-badge',
  imports: [IonIcon],
  template: `
    @if (entry.icon) {
      <ion-icon [name]="entry.icon" aria-hidden="true" />
    }
    @if (entry.notification; as badge) {
      <span
        class="badge"
        [class]="badge.color"
        [class.flash]="badge.flash"
        [class.infinite]="badge.flashInfinite"
        [class.plain]="badge.icon"
      >
        @if (badge.icon) {
          <ion-icon [name]="badge.icon" aria-hidden="true" />
        } @else {
          {{ badge.number }}
        }
      </span>
    }
  `,
  styleUrl: './HeaderBadge.scss',
})
export class HeaderBadge {
  @Input({ required: true }) entry!: HeaderEntry;
}
