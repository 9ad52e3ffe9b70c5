export interface Point {
  latitude: number;
  longitude: number;
}

export const METRES_PER_DEGREE = 111_320;

/** Metres to the north and to the east. Flat, which is exact enough for a walk. */
function way(from: Point, to: Point): { north: number; east: number } {
  const east = (to.longitude - from.longitude) * Math.cos((from.latitude * Math.PI) / 180);
  return { north: (to.latitude - from.latitude) * METRES_PER_DEGREE, east: east * METRES_PER_DEGREE };
}

export function distanceInMetres(from: Point, to: Point): number {
  const { north, east } = way(from, to);
  return Math.hypot(north, east);
}

/** In degrees: 0 is north, 90 east. */
export function headingOf(from: Point, to: Point): number {
  const { north, east } = way(from, to);
  return (Math.atan2(east, north) * (180 / Math.PI) + 360) % 360;
}

/** The place that many metres on the way; at most the goal itself. */
export function pointOnWay(from: Point, to: Point, metres: number): Point {
  const share = Math.min(1, metres / (distanceInMetres(from, to) || 1));
  return {
    latitude: from.latitude + (to.latitude - from.latitude) * share,
    longitude: from.longitude + (to.longitude - from.longitude) * share,
  };
}
