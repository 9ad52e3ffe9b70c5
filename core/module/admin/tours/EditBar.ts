/*
 * Shows a delete and an edit button and reports the clicks: each emits an event without a value,
 * and the parent that holds the record decides what follows. Nothing is asked or removed here, so
 * a question before deleting belongs to the parent.
 */
import { Component, EventEmitter, Output } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { trashOutline } from 'ionicons/icons';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ trashOutline });

/** What can be done with a record that a screen shows. Stands in the screen's footer. */
@Component({
  selector: 'edit-bar',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    <ion-button class="danger" [attr.aria-label]="'DELETE' | translate" (click)="delete.emit()">
      <ion-icon slot="icon-only" name="trash-outline" aria-hidden="true" />
    </ion-button>
    <ion-button (click)="edit.emit()">{{ 'EDIT' | translate }}</ion-button>
  `,
  styles: '.danger { flex: none; }',
  host: { class: 'buttons' },
})
export class EditBar {
  @Output() readonly delete = new EventEmitter<void>();
  @Output() readonly edit = new EventEmitter<void>();
}
