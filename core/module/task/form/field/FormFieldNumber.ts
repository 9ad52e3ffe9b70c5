/*
 * Holds only the definition of the field; the number that is entered lives in a FormFieldCase
 * pointing here.
 */
import { FormField } from 'core/module/task/form/field/FormField';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A number. */
export class FormFieldNumber extends FormField {
  constructor(parameters?: Partial<FormFieldNumber>, serialized?: boolean) {
    super(SerializerMapping.FormFieldNumber);
    this.construct(parameters, serialized);
  }
}
