import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A screen the user has entered: with what, and when. */
export class StateParams extends Model {
  name = '';
  /** Missing for the screens of a zone: the zone keeps theirs. */
  params?: Record<string, unknown> = undefined;
  timestamp = '';

  constructor(parameters?: Partial<StateParams>, serialized?: boolean) {
    super(SerializerMapping.StateParams);
    this.construct(parameters, serialized);
  }
}
