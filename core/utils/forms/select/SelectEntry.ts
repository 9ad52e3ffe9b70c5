import { Choice } from 'core/utils/forms/select/Choice';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A fixed choice. */
export class SelectEntry extends Choice {
  /** That of the record it stands for. */
  id?: number | string;
  checked: boolean | undefined = false;

  constructor(parameters?: Partial<SelectEntry>, serialized?: boolean) {
    super(SerializerMapping.SelectEntry);
    this.construct(parameters, serialized);
  }
}
