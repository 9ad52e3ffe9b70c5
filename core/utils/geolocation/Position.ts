import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** Where the phone was. Lengths in metres. */
export class Position extends Model {
  timestamp!: string;
  /** When the fix was taken, in ms since 1970. */
  recordedTimestamp?: number;
  latitude?: number;
  longitude?: number;
  altitude?: number | null;
  accuracy?: number;
  heading?: number | null;
  speed?: number | null;

  constructor(parameters?: object, serialized?: boolean) {
    super(SerializerMapping.Position);
    this.construct(parameters, serialized);
  }
}
