/*
 * Shows one field of a form and reports what the user enters in it. Plain values go through
 * answer, which hands them to the field case and then emits that case. Choices take another path:
 * ngOnInit builds one select entry per option, and choose later compares these entries with the
 * options, writes back what differs and emits each changed option. The entries are built once, so
 * they do not follow a field case that is replaced afterwards.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, EventEmitter, Input, OnInit, Output } from '@angular/core';
import { ControlContainer, FormsModule, NgForm } from '@angular/forms';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';
import { FormFieldOption } from 'core/module/task/form/field/FormFieldOption';
import { typeOfField } from 'core/module/task/form/field/fieldTypes';
import type { FormFieldCase, FormValue } from 'core/module/task/form/FormFieldCase';
import type { FormFieldOptionCase } from 'core/module/task/form/FormFieldOptionCase';
import { DatePickerField } from 'core/utils/dateUtils/DatePickerField';
import { TimePickerField } from 'core/utils/dateUtils/TimePickerField';
import { ImageField } from 'core/utils/forms/image/ImageField';
import { ValidNumber } from 'core/utils/forms/number/ValidNumber';
import { type AnyChoice, isChosen, isText } from 'core/utils/forms/select/choices';
import { MultipleChoice } from 'core/utils/forms/select/MultipleChoice';
import { SelectEntry } from 'core/utils/forms/select/SelectEntry';
import { SelectTextEntry } from 'core/utils/forms/select/SelectTextEntry';
import { SingleChoice } from 'core/utils/forms/select/SingleChoice';
import { SignatureField } from 'core/utils/forms/signature/SignatureField';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

addIcons({ createOutline });

/** Whoever types goes on typing. */
const TYPING_MS = 1000;
/** The icon would stand in the way of a longer text. */
const ICON_UP_TO = 30;

/** An entry that the user has changed, and how long to wait for his next keystroke before it is stored. */
export interface FormChange {
  entry: FormFieldCase | FormFieldOptionCase;
  delayMs?: number;
}

/** One field of a form with what belongs into it, inside the `form` of its screen. */
@Component({
  selector: 'form-entry',
  imports: [
    DatePickerField,
    FormsModule,
    ImageField,
    IonIcon,
    MultipleChoice,
    NgTemplateOutlet,
    SignatureField,
    SingleChoice,
    TextTruncate,
    TimePickerField,
    TranslatePipe,
    ValidNumber,
  ],
  viewProviders: [{ provide: ControlContainer, useExisting: NgForm }],
  templateUrl: './FormEntry.html',
  styleUrl: './FormEntry.scss',
})
export class FormEntry implements OnInit {
  @Input({ required: true }) fieldCase!: FormFieldCase;
  @Output() readonly changed = new EventEmitter<FormChange>();
  /**
   * A template reaches only members of its component, so the constant is repeated here.
   */
  readonly TYPING_MS = TYPING_MS;
  type?: string;
  /** Of a choice. */
  entries: AnyChoice[] = [];
  chosen?: AnyChoice | AnyChoice[];

  get field() {
    return this.fieldCase.field!;
  }

  get hasLongText(): boolean {
    const { value } = this.fieldCase;
    // Exactly 30 characters still leave room for the icon, 31 do not. Values that are not strings
    // never count as long.
    return typeof value === 'string' && value.length > ICON_UP_TO;
  }

  get canClear(): boolean {
    // A List is judged by its chosen entry, because its field value is the array of options, which
    // is truthy even with nothing chosen.
    if (this.type === 'List') return !!this.chosen;
    return (this.type === 'Date' || this.type === 'Time') && !!this.fieldCase.value;
  }

  ngOnInit(): void {
    this.type = typeOfField(this.field);
    // Keeps the order of the options, since choose pairs both by index. Only a stored true checks
    // an entry.
    this.entries = this.options.map(({ value, fieldOption: ref }) =>
      ref instanceof FormFieldOption
        ? new SelectEntry({ name: ref.name, ref, checked: value === true })
        : new SelectTextEntry({ ref, value: value ? String(value) : undefined }),
    );
    // One entry or undefined for a List; an array for other types, empty if nothing is chosen.
    this.chosen = this.type === 'List' ? this.entries.find(isChosen) : this.entries.filter(isChosen);
  }

  answer(value: FormValue | undefined, delayMs?: number): void {
    this.fieldCase.answer(value);
    this.changed.emit({ entry: this.fieldCase, delayMs });
  }

  clear(): void {
    // Other types hold their answer in the field case itself and take null, emitted without a
    // delay.
    if (this.type !== 'List') return this.answer(null);
    this.chosen = undefined;
    for (const entry of this.entries) {
      if (isText(entry)) entry.value = undefined;
      else entry.checked = false;
    }
    this.choose();
  }

  /** The entries carry the answer. The field also tells of the one with which it starts. */
  choose(): void {
    this.options.forEach((option, index) => {
      const entry = this.entries[index];
      const value = isText(entry) ? entry.value || undefined : !!entry.checked;
      // Undefined, false and empty text count as the same. An option never touched has undefined,
      // its unchecked entry gives false, and nothing is emitted; going from true to false is.
      if ((option.value || undefined) === (value || undefined)) return;
      option.value = value;
      this.changed.emit({ entry: option });
    });
  }

  private get options(): FormFieldOptionCase[] {
    const { value } = this.fieldCase;
    // A value that is no array yields no entries, and choose then does nothing.
    return Array.isArray(value) ? value : [];
  }
}
