import type { FormFieldOption } from 'core/module/task/form/field/FormFieldOption';
import type { FormFieldTextOption } from 'core/module/task/form/field/FormFieldTextOption';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** Whether a fixed answer was chosen, or what was written in place of one. */
export class FormFieldOptionCase extends Model {
  timestamp!: string;
  value?: boolean | string;
  fieldOption?: FormFieldOption | FormFieldTextOption;

  constructor(parameters?: Partial<FormFieldOptionCase>, serialized?: boolean) {
    super(SerializerMapping.FormFieldOptionCase);
    this.construct(parameters, serialized);
  }
}
