import { Injectable } from '@angular/core';
import type { TourCase } from 'core/module/task/tour/TourCase';

/** So many points ahead or behind, nobody has to change his pace. */
const TOLERATED_POINTS = 1.1;

/** Compares the pace of a walk with the times of its tour. */
@Injectable({ providedIn: 'root' })
export class TourSpeedometer {
  update(tourCase: TourCase): TourCase {
    const { duration, task, tourPointCases = [], visitedTourPointCasesLength: visited } = tourCase;
    const { min, max } = task?.targetTime ?? { min: {}, max: {} };
    if (duration === undefined || (!min.sec && !max.sec)) return tourCase;

    tourCase.speedometer = {
      slowdown: false,
      speedup: false,
      minExceeded: false,
      maxExceeded: false,
      deviation: undefined,
    };
    const { speedometer } = tourCase;
    const walkedSec = duration / 1000;
    if (!walkedSec || visited === tourPointCases.length) return tourCase;

    speedometer.maxExceeded = !!max.sec && walkedSec >= max.sec;
    speedometer.minExceeded = !!min.sec && walkedSec >= min.sec;
    const targetSec = min.sec && max.sec ? (min.sec + max.sec) / 2 : (min.sec ?? max.sec)!;
    const deviation = (speedometer.deviation = visited - walkedSec / (targetSec / tourPointCases.length));
    if (Math.abs(deviation) < TOLERATED_POINTS) return tourCase;

    // A tour without a minimum time cannot be walked too fast, one without a maximum not too slowly.
    speedometer.slowdown = !!min.sec && deviation >= 0;
    speedometer.speedup = !!max.sec && deviation < 0;
    return tourCase;
  }
}
