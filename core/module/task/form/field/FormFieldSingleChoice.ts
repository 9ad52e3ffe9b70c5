/*
 * Stands for the server type "List"; only the class sets it apart from the multiple choice, whose
 * type is "Checkbox".
 */
import { FormFieldChoice } from 'core/module/task/form/field/FormFieldChoice';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

export class FormFieldSingleChoice extends FormFieldChoice {
  constructor(parameters?: Partial<FormFieldSingleChoice>, serialized?: boolean) {
    super(SerializerMapping.FormFieldSingleChoice);
    this.construct(parameters, serialized);
  }
}
