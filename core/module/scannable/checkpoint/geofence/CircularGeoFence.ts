import { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A circle on the ground: who is inside has been there. */
export class CircularGeoFence extends CheckPoint {
  /** Of the centre, in degrees. */
  latitude?: number;
  longitude?: number;
  /** In metres. */
  radius?: number;
  /** From the user to the centre: "312.50 m", "1.20 km". */
  readableDistance?: string;

  constructor(parameters?: Partial<CircularGeoFence>, serialized?: boolean) {
    super(SerializerMapping.CircularGeoFence);
    this.construct(parameters, serialized);
  }
}
