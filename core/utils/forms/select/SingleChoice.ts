import { Component, Input, forwardRef } from '@angular/core';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import { IonIcon } from '@ionic/angular';
import { FieldButton } from 'core/utils/forms/FieldButton';
import { ChoiceField } from 'core/utils/forms/select/ChoiceField';
import { AnyChoice, isChosen, isText } from 'core/utils/forms/select/choices';

/** One entry of a list: `<single-choice name="type" [(ngModel)]="type" [entries]="types" modalTitle="TYPE" required />`. */
@Component({
  selector: 'single-choice',
  imports: [FieldButton, IonIcon],
  templateUrl: './SingleChoice.html',
  styleUrl: './ChoiceField.scss',
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => SingleChoice), multi: true }],
})
export class SingleChoice extends ChoiceField<AnyChoice> {
  @Input() fixedOrder = false;
  /** Loads the entries each time before the dialog opens. When it fails, the dialog stays closed. */
  @Input() preload?: () => PromiseLike<AnyChoice[] | null | undefined>;
  isLoading = false;

  /** A value from outside stays; an empty field finds what is chosen already. */
  protected initial(): AnyChoice | undefined {
    return this.value ?? this.entries.find(isChosen);
  }

  protected async ask(): Promise<AnyChoice> {
    await this.load();
    return this.dialog.showDialog(this.modalTitle, this.entries, { fixedOrder: this.fixedOrder });
  }

  /** A field that was emptied from outside leaves nothing chosen in its entries. */
  protected override valueChanged(before?: AnyChoice | null): void {
    if (!this.value && before) {
      for (const entry of this.entries) {
        if (isText(entry)) entry.value = undefined;
        else entry.checked = undefined;
      }
    }
    super.valueChanged(before);
  }

  private async load(): Promise<void> {
    if (!this.preload) return;
    this.isLoading = true;
    try {
      this.entries = (await this.preload()) ?? this.entries;
    } finally {
      this.isLoading = false;
    }
  }
}
