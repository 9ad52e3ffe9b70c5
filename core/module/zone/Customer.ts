/*
 * A small model that names the customer of a site.
 */
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** Whose sites are guarded. */
export class Customer extends Model {
  id?: number;
  name?: string;

  constructor(parameters?: Partial<Customer>, serialized?: boolean) {
    super(SerializerMapping.Customer);
    // Must follow super: field initialisers run right after it and could overwrite the values.
    this.construct(parameters, serialized);
  }
}
