import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** One value before and after a change. */
export class ChangeEntry extends Model {
  /** "status", "title" and the like. */
  attribute?: string;
  prev?: unknown;
  new?: unknown;

  constructor(parameters?: Partial<ChangeEntry>, serialized?: boolean) {
    super(SerializerMapping.ChangeEntry);
    this.construct(parameters, serialized);
  }
}
