/*
 * Stands for the server type "String"; the text entered is sent unchanged as the `value` of the
 * field's body.
 */
import { FormField } from 'core/module/task/form/field/FormField';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A text of any length. */
export class FormFieldString extends FormField {
  constructor(parameters?: Partial<FormFieldString>, serialized?: boolean) {
    super(SerializerMapping.FormFieldString);
    this.construct(parameters, serialized);
  }
}
