/*
 * Stands for the server type "Date" and adds nothing to FormField but its own serializer key.
 */
import { FormField } from 'core/module/task/form/field/FormField';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A day: "2024-05-06". */
export class FormFieldDate extends FormField {
  constructor(parameters?: Partial<FormFieldDate>, serialized?: boolean) {
    super(SerializerMapping.FormFieldDate);
    this.construct(parameters, serialized);
  }
}
