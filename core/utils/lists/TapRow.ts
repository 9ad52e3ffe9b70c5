import { Component, EventEmitter, Input, Output, booleanAttribute } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { StringContains } from 'core/utils/search/StringContains';

/**
 * For a row that reacts to a tap anywhere and still has buttons or links of its own. One without them is a `button.row`.
 *
 *     <tap-row icon="key-outline" [title]="key.name" (tap)="open(key)">notes <button rowEnd class="link">…</button></tap-row>
 */
@Component({
  selector: 'tap-row',
  imports: [IonIcon, StringContains],
  templateUrl: './TapRow.html',
  styleUrl: './TapRow.scss',
  host: { class: 'row', '[class.marked]': 'isMarked', '[class.tappable]': '!isStill' },
})
export class TapRow {
  @Input({ required: true }) title = '';
  @Input() icon?: string;
  /** Is marked in the title. */
  @Input() search?: string;
  /** Tells where a tap leads; none with an empty text. */
  @Input() endIcon = 'chevron-forward';
  /** Stands out from the others: what was chosen, or searched for. */
  @Input({ transform: booleanAttribute }) isMarked = false;
  /** Nothing to tap on, at the moment. */
  @Input({ transform: booleanAttribute }) isStill = false;
  /** For a row that unfolds something. */
  @Input() isOpen?: boolean;
  @Output() readonly tap = new EventEmitter<void>();
}
