import type { Form } from 'core/module/task/form/Form';
import type { FormFieldCase } from 'core/module/task/form/FormFieldCase';
import type { FormFieldOptionCase } from 'core/module/task/form/FormFieldOptionCase';
import type { User } from 'core/module/user/User';
import * as _ from 'core/utils/_';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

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

  constructor(parameters?: Partial<FormCase>, serialized?: boolean) {
    super(SerializerMapping.FormCase);
    this.construct(parameters, serialized);
  }

  createBackup(): void {
    for (const entry of this.entries()) entry.backupValue = entry.value;
  }

  clearBackup(): void {
    for (const entry of this.entries()) entry.backupValue = undefined;
  }

  restoreBackup(): void {
    for (const entry of this.entries()) entry.value = entry.backupValue;
  }

  /** Each chosen or written answer counts. */
  countEditedFields(): number {
    return this.entries().filter(({ value }) => _.isDefined(value)).length;
  }

  /** Whatever holds a value of its own: the fields, and the answers of a choice. */
  private entries(): { value?: unknown; backupValue?: unknown }[] {
    return (this.fieldCases ?? []).flatMap((one): (FormFieldCase | FormFieldOptionCase)[] =>
      Array.isArray(one.value) ? one.value : [one],
    );
  }
}
