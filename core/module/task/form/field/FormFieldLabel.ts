/*
 * Tells `fieldBody` by its class to leave out the type, which the other fields are sent with.
 */
import { FormField } from 'core/module/task/form/field/FormField';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A heading; nothing is entered. */
export class FormFieldLabel extends FormField {
  constructor(parameters?: Partial<FormFieldLabel>, serialized?: boolean) {
    super(SerializerMapping.FormFieldLabel);
    this.construct(parameters, serialized);
  }
}
