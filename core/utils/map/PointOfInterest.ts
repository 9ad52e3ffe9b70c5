import type { NativeMapPOI } from 'core/utils/map/NativeMapPOI';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A place to be shown on a map, in a circle. */
export class PointOfInterest extends Model {
  latitude?: number;
  longitude?: number;
  /** Metres. */
  radius?: number;
  /** Title and text of the marker: translation keys, or as they are. */
  label?: string;
  description?: string;
  /** One of `ICON` of `MapIcons`. */
  icon?: string;
  /** It has been visited. */
  checked?: boolean;
  draggable?: boolean;
  /** Set once it is drawn. */
  POI?: NativeMapPOI;

  constructor(parameters?: Partial<PointOfInterest>, serialized?: boolean) {
    super(SerializerMapping.PointOfInterest);
    this.construct(parameters, serialized);
  }
}
