import { Choice } from 'core/utils/forms/select/Choice';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A choice in the user's own words. */
export class SelectTextEntry extends Choice {
  /** Without blanks around it. An entry with a text is chosen. */
  value: string | undefined;

  constructor(parameters?: Partial<SelectTextEntry>, serialized?: boolean) {
    super(SerializerMapping.SelectTextEntry);
    this.construct(parameters, serialized);
  }
}
