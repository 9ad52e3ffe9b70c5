import { FormField } from 'core/module/task/form/field/FormField';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A signature, as a picture in a data address. */
export class FormFieldSignature extends FormField {
  constructor(parameters?: Partial<FormFieldSignature>, serialized?: boolean) {
    super(SerializerMapping.FormFieldSignature);
    this.construct(parameters, serialized);
  }
}
