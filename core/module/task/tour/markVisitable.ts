import type { TourPointCase } from 'core/module/task/tour/TourPointCase';

/**
 * Tells which points of a walk may be visited now. Fixed points open one after the other, flexible ones at any time. When
 * the tour requires the flexible order as well, all flexible points before a fixed one come first, and none after it.
 */
export function markVisitable(cases: readonly TourPointCase[], requiresFlexibleOrder = false): void {
  let fixedAhead = false;
  let flexibleAhead = false;
  for (const one of cases) {
    if (!one.tourPoint) continue;
    const isFlexible = !!one.tourPoint.flexibleOrder;
    if (one.visited) {
      one.canBeVisited = true;
    } else if (fixedAhead) {
      one.canBeVisited = isFlexible && !requiresFlexibleOrder;
    } else if (isFlexible) {
      one.canBeVisited = flexibleAhead = true;
    } else {
      one.canBeVisited = !(requiresFlexibleOrder && flexibleAhead);
      fixedAhead = true;
    }
  }
}
