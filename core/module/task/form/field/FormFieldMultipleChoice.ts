/*
 * Stands for the server type "Checkbox"; the inherited options start empty until the constructor's
 * parameters are applied.
 */
import { FormFieldChoice } from 'core/module/task/form/field/FormFieldChoice';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

export class FormFieldMultipleChoice extends FormFieldChoice {
  constructor(parameters?: Partial<FormFieldMultipleChoice>, serialized?: boolean) {
    super(SerializerMapping.FormFieldMultipleChoice);
    this.construct(parameters, serialized);
  }
}
