/*
 * Builds the map point for a geofence: position, radius and distance text come from the fence, the
 * label from the tour point.
 */
import type { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import { MapIcons } from 'core/utils/map/MapIcons';
import { PointOfInterest } from 'core/utils/map/PointOfInterest';
import { service } from 'core/utils/service';

/** A geofence under the name of its tour point. */
export function placeOnMap({ name }: TourPoint, fence: CircularGeoFence, checked?: boolean): PointOfInterest {
  const { latitude, longitude, radius, readableDistance } = fence;
  // Uses service() because TourMap calls this from ngOnInit, where Angular's inject() would throw.
  const icon = service(MapIcons).ICON.PIN_POI;
  return new PointOfInterest({
    latitude,
    longitude,
    radius,
    icon,
    label: name,
    description: readableDistance,
    checked,
  });
}
