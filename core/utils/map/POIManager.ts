import type { PointOfInterest } from 'core/utils/map/PointOfInterest';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/**
 * The places that a screen hands to a map. To tick one off, set its `checked` and call `markAsVisited`, if the map has
 * drawn them already.
 */
export class POIManager extends Model {
  POIs: PointOfInterest[] = [];
  overview = false;
  controls: { markAsVisited?: (point: PointOfInterest) => void } = { markAsVisited: undefined };

  constructor(parameters?: Partial<POIManager>, serialized?: boolean) {
    super(SerializerMapping.POIManager);
    this.construct(parameters, serialized);
  }
}
