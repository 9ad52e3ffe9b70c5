/*
 * Shows a centred text below an icon, or below a spinner while the search is running. During the
 * search the host has the role `status`, so that screen readers announce the text; afterwards the
 * `null` removes the attribute. Icon and spinner are hidden from them, as the text says it all.
 */
import { Component, Input, booleanAttribute } from '@angular/core';
import { IonIcon, IonSpinner } from '@ionic/angular';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** Stands where a list has no entries, or none yet: `<empty-list icon="key-outline" text="NO_KEYS_FOUND" />`. */
@Component({
  selector: 'empty-list',
  imports: [IonIcon, IonSpinner, TranslatePipe],
  template: `
    @if (isSearching) {
      <ion-spinner aria-hidden="true" />
    } @else {
      <ion-icon [name]="icon" aria-hidden="true" />
    }
    <p>{{ text | translate }}</p>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: var(--qlm-gap);
      margin: auto;
      padding: calc(2 * var(--qlm-space)) var(--qlm-space);
      color: var(--qlm-muted);
      text-align: center;
    }

    ion-icon {
      font-size: 3rem;
    }
  `,
  host: { '[attr.role]': "isSearching ? 'status' : null" },
})
export class EmptyList {
  @Input() icon?: string;
  /**
   * Shown during a search too: who sets `isSearching` should pass a text that suits it.
   */
  @Input() text: KeyOrText = 'NO_ENTRIES_FOUND';
  /** The entries may still come. */
  @Input({ transform: booleanAttribute }) isSearching = false;
}
