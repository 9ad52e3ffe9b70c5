import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** The reminder of a window. */
export class OccurrenceNotification extends Model {
  id?: number;
  /** In ms from the reply that brought it. */
  start?: number;

  constructor(parameters?: Partial<OccurrenceNotification>, serialized?: boolean) {
    super(SerializerMapping.OccurrenceNotification);
    this.construct(parameters, serialized);
  }
}
