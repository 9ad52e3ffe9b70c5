import type { MapCircle, MapMarker } from 'core/utils/map/NativeMapPlugin';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** What is drawn for one place: the circle follows the marker. */
export class NativeMapPOI extends Model {
  marker?: MapMarker;
  circle?: MapCircle;

  constructor(parameters?: Partial<NativeMapPOI>, serialized?: boolean) {
    super(SerializerMapping.NativeMapPOI);
    this.construct(parameters, serialized);
  }
}
