/*
 * Its name goes back to the server as the answer's value, and its class marks the answer "simple".
 */
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A fixed answer. */
export class FormFieldOption extends Model {
  id?: string;
  name?: string;

  constructor(parameters?: Partial<FormFieldOption>, serialized?: boolean) {
    super(SerializerMapping.FormFieldOption);
    this.construct(parameters, serialized);
  }
}
