import { Task } from 'core/module/task/Task';
import { TourCase } from 'core/module/task/tour/TourCase';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** How long a walk may take. A flag never stands without its time. */
interface TargetTime {
  min: {
    /** In seconds. */
    sec?: number;
    /** The last point cannot be visited earlier. */
    forceUser?: boolean;
    /** Who walks too fast is told. */
    informUser?: boolean;
  };
  max: { sec?: number; informUser?: boolean };
}

/** A walk from checkpoint to checkpoint. */
export class Tour extends Task {
  /** In the order of the server, which is that of the tour. */
  tourpoints: TourPoint[] = [];
  /** As the server counts them. */
  amountTourPoints?: number;
  targetTime: TargetTime = {
    min: { sec: undefined, forceUser: undefined, informUser: undefined },
    max: { sec: undefined, informUser: undefined },
  };
  /** Flexible points, too, must be visited before the next fixed one. */
  requiredFlexibleOrder?: boolean;

  constructor(parameters?: Partial<Tour>, serialized?: boolean) {
    super(SerializerMapping.Tour);
    this.construct(parameters, serialized);
  }

  override newCase(fields?: Partial<TourCase>): TourCase {
    return new TourCase(fields);
  }
}
