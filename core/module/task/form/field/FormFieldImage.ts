/*
 * The class itself matters here: FormCaseDAO uploads pictures only for fields that are instances
 * of it.
 */
import { FormField } from 'core/module/task/form/field/FormField';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** One photo. */
export class FormFieldImage extends FormField {
  constructor(parameters?: Partial<FormFieldImage>, serialized?: boolean) {
    super(SerializerMapping.FormFieldImage);
    this.construct(parameters, serialized);
  }
}
