import { TaskCase } from 'core/module/task/TaskCase';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import type { Position } from 'core/utils/geolocation/Position';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** One stop of a walk. `editTimestamp` is the time of the visit. */
export class TourPointCase extends TaskCase {
  tourPoint?: TourPoint;
  visited = false;
  /** The order of the tour allows it now. */
  canBeVisited = false;
  /** Path of a photo that was taken in place of a scan. */
  scanReplacementImage?: string;
  /** Where its geofence counted as reached. */
  visitedPosition?: Position;
  /** It would be the last one, and the tour's minimum time is not over. */
  blockedByMinDuration?: boolean;

  constructor(parameters?: Partial<TourPointCase>, serialized?: boolean) {
    super(SerializerMapping.TourPointCase);
    this.construct(parameters, serialized);
  }
}
