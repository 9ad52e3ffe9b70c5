import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** How many of the counted items are finished. */
export class Progress extends Model {
  total = 0;
  done = 0;

  constructor(parameters?: Partial<Progress>, serialized?: boolean) {
    super(SerializerMapping.Progress);
    this.construct(parameters, serialized);
  }
}
