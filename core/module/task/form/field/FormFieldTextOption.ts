/*
 * Has an id but no name, because the text belongs to the answer and is kept in its
 * FormFieldOptionCase.
 */
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** An answer in the user's own words. */
export class FormFieldTextOption extends Model {
  id?: string;

  constructor(parameters?: Partial<FormFieldTextOption>, serialized?: boolean) {
    super(SerializerMapping.FormFieldTextOption);
    this.construct(parameters, serialized);
  }
}
