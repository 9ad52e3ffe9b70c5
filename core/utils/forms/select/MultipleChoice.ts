/*
 * Answers a form field with the entries the user has checked or filled in with a text. The base
 * class takes `initial` as the starting answer and calls `ask` when the field is opened.
 */
import { Component, forwardRef } from '@angular/core';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { checkmarkOutline } from 'ionicons/icons';
import { FieldButton } from 'core/utils/forms/FieldButton';
import { ChoiceField } from 'core/utils/forms/select/ChoiceField';
import { AnyChoice, isChosen } from 'core/utils/forms/select/choices';

addIcons({ checkmarkOutline });

/** Several entries of a list: `<multiple-choice name="zones" [(ngModel)]="zones" [entries]="entries" required />`. */
@Component({
  selector: 'multiple-choice',
  imports: [FieldButton, IonIcon],
  templateUrl: './MultipleChoice.html',
  styleUrl: './ChoiceField.scss',
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => MultipleChoice), multi: true }],
})
export class MultipleChoice extends ChoiceField<AnyChoice[]> {
  /** The entries alone tell what is chosen; nothing when none is. */
  protected initial(): AnyChoice[] | undefined {
    const chosen = this.entries.filter(isChosen);
    // An empty array would count as a change from no answer and be reported at the start;
    // undefined does not.
    return chosen.length ? chosen : undefined;
  }

  protected ask(): Promise<AnyChoice[]> {
    // Resolves with copies of the chosen entries, or with an empty list when all were unchecked.
    return this.dialog.showMultipleChoiceDialog(this.modalTitle, this.entries, { fixedOrder: true });
  }
}
