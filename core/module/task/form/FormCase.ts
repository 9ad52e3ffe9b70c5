import type { Form } from 'core/module/task/form/Form';
import { FormFieldCase, type FormValue } from 'core/module/task/form/FormFieldCase';
import type { FormFieldOptionCase } from 'core/module/task/form/FormFieldOptionCase';
import type { User } from 'core/module/user/User';
import * as _ from 'core/utils/_';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

type Entry = FormFieldCase | FormFieldOptionCase;

/** By the place of the entry. Null was cleared. */
export type FormEdits = Record<number, FormValue | boolean>;

/** A form that somebody fills in. */
export class FormCase extends Model {
  /** Set when the server has given it. */
  id?: number;
  timestamp!: string;
  /** Of the job case that it was begun from. */
  templateId?: number;
  form?: Form;
  /** One for each field, in their order. */
  fieldCases?: FormFieldCase[];
  created?: string;
  user?: User;
  /**
   * What the entries held when the form was opened, by their place: a stored list would close its gaps. To store it
   * takes one write, however long the form.
   */
  backup?: Record<number, unknown>;

  constructor(parameters?: Partial<FormCase>, serialized?: boolean) {
    super(SerializerMapping.FormCase);
    this.construct(parameters, serialized);
  }

  createBackup(): void {
    this.backup = { ...this.entries().map(({ value }) => value) };
  }

  clearBackup(): void {
    this.backup = undefined;
  }

  /** Gives the entries that it has changed: each is stored on its own. */
  restoreBackup(): Entry[] {
    const { backup = {} } = this;
    const changed = this.entries().filter((entry, index) => isChanged(entry.value, backup[index]));
    this.entries().forEach((entry, index) => {
      if (!changed.includes(entry)) return; // a field that was emptied before stays emptied
      entry.value = (backup[index] ?? undefined) as never;
      if (entry instanceof FormFieldCase) entry.isCleared = undefined;
    });
    return changed;
  }

  /** Since the backup was made. */
  isEdited(): boolean {
    return Object.keys(this.edits()).length > 0;
  }

  edits(): FormEdits {
    const edits: FormEdits = {};
    this.entries().forEach(({ value }, index) => {
      if (isChanged(value, this.backup?.[index])) edits[index] = value ?? null;
    });
    return edits;
  }

  /**
   * Enters again what was entered in a form of the same layout, and not saved. `before` is its backup: the form may show
   * the entries already. Gives the changed ones: each is stored on its own.
   */
  enter(edits: FormEdits, before: FormCase['backup'] = {}): Entry[] {
    return this.entries().filter((entry, index) => {
      if (!(index in edits)) return false;
      if (this.backup && !isChanged(entry.value, edits[index])) this.backup[index] = before[index];
      if (entry instanceof FormFieldCase) entry.answer(edits[index] as FormValue);
      else entry.value = (edits[index] ?? undefined) as FormFieldOptionCase['value'];
      return true;
    });
  }

  /** The same for two forms whose entries have the same places. */
  get layout(): string {
    const fields = this.fieldCases ?? [];
    return fields.map(({ field, value }) => (Array.isArray(value) ? `${field?.id}*${value.length}` : field?.id)).join();
  }

  /** Each chosen or written answer counts. */
  countEditedFields(): number {
    return this.entries().filter(({ value }) => _.isDefined(value)).length;
  }

  /** Whatever holds a value of its own: the fields, and the answers of a choice. */
  private entries(): Entry[] {
    return (this.fieldCases ?? []).flatMap((one): Entry[] => (Array.isArray(one.value) ? one.value : [one]));
  }
}

/** A backup that was stored has lost the difference between cleared and never entered. */
function isChanged(value: FormValue | boolean | undefined, before: unknown): boolean {
  return (value ?? undefined) !== (before ?? undefined);
}
