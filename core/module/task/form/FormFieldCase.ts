import type { FormField } from 'core/module/task/form/field/FormField';
import type { FormFieldOptionCase } from 'core/module/task/form/FormFieldOptionCase';
import type { Image } from 'core/utils/camera/Image';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** Null was cleared by the user; without a value nothing was entered. */
export type FormValue = string | number | Image | FormFieldOptionCase[] | null;

/** What was entered in one field. */
export class FormFieldCase extends Model {
  /** Set when the server has given it. */
  id?: number;
  timestamp!: string;
  /** Of the one that it was copied from. */
  templateId?: number;
  value?: FormValue;
  /** The session stores no null: without this the server would keep what the user has cleared. */
  isCleared?: boolean;
  field?: FormField;

  constructor(parameters?: Partial<FormFieldCase>, serialized?: boolean) {
    super(SerializerMapping.FormFieldCase);
    this.construct(parameters, serialized);
  }

  /** An answer of the user. A field that he has emptied hands over nothing, or an empty text. */
  answer(value: FormValue | undefined): void {
    this.isCleared = value === undefined || value === null || value === '';
    this.value = this.isCleared ? null : value;
  }

  protected override onReload(): void {
    if (this.isCleared) this.value = null;
  }
}
