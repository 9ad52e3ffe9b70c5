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
  backupValue?: FormValue;
  field?: FormField;

  constructor(parameters?: Partial<FormFieldCase>, serialized?: boolean) {
    super(SerializerMapping.FormFieldCase);
    this.construct(parameters, serialized);
  }
}
