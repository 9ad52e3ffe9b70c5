import { Component, EventEmitter, Input, Output, booleanAttribute } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { alertCircle, checkmarkCircle } from 'ionicons/icons';
import { TapRow } from 'core/utils/lists/TapRow';

addIcons({ alertCircle, checkmarkCircle });

const MARKS = {
  done: { icon: 'checkmark-circle', colour: 'balanced' },
  warning: { icon: 'alert-circle', colour: 'energized' },
};

/**
 * For entries with more to them than a row can show: a tap on the head unfolds the rest, and so can the screen.
 * In a long list the body stands in `@if (card.isOpen)`, so that only open cards cost time.
 *
 *     <fold-card #card icon="list-outline" [title]="job.name" mark="done" [(isOpen)]="isOpen">
 *       <div cardHead>notes and pills</div>
 *       <button cardButton class="link">…</button>
 *       body
 *     </fold-card>
 */
@Component({
  selector: 'fold-card',
  imports: [IonIcon, TapRow],
  templateUrl: './FoldCard.html',
  styleUrl: './FoldCard.scss',
  host: { '[class.marked]': 'isMarked' },
})
export class FoldCard {
  @Input({ required: true }) title = '';
  @Input() icon?: string;
  @Input() mark?: keyof typeof MARKS;
  @Input() isOpen = false;
  /** Has no body. */
  @Input({ transform: booleanAttribute }) isStill = false;
  @Input({ transform: booleanAttribute }) isMarked = false;
  /** After a tap on the head. A screen that refuses sets `card.isOpen` back to false. */
  @Output() readonly isOpenChange = new EventEmitter<boolean>();
  readonly MARKS = MARKS;

  toggle(): void {
    this.isOpen = !this.isOpen;
    this.isOpenChange.emit(this.isOpen);
  }
}
