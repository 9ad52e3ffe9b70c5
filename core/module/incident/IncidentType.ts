import type { Form } from 'core/module/task/form/Form';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** What can happen at a site. */
export class IncidentType extends Model {
  id?: number;
  /** In the user's language. */
  name?: string;
  description?: string;
  /** Where no job of the site has it, only its id and name. */
  form?: Form;

  constructor(parameters?: Partial<IncidentType>, serialized?: boolean) {
    super(SerializerMapping.IncidentType);
    this.construct(parameters, serialized);
  }
}
