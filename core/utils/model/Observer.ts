import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** Somebody who wants to hear of every step of the offline queue. */
export class Observer extends Model {
  notify?: () => void;

  constructor(parameters?: Partial<Observer>, serialized?: boolean) {
    super(SerializerMapping.Observer);
    this.construct(parameters, serialized);
  }
}
