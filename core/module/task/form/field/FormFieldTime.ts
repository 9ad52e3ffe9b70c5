/*
 * Stands for the server type "Time"; like the other plain fields it differs from FormField by
 * class and serializer key.
 */
import { FormField } from 'core/module/task/form/field/FormField';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A time of day: "22:15". */
export class FormFieldTime extends FormField {
  constructor(parameters?: Partial<FormFieldTime>, serialized?: boolean) {
    super(SerializerMapping.FormFieldTime);
    this.construct(parameters, serialized);
  }
}
