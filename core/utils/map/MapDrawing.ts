/*
 * Draws a place as a marker with a circle around it and recolours both once the place is visited.
 * Both functions take picture, size and fill from `lookOf`, so the colours of a place depend on
 * its icon path alone.
 */
import { FileSystem } from 'core/utils/files/FileSystem';
import { MapIcons } from 'core/utils/map/MapIcons';
import { NativeMapPOI } from 'core/utils/map/NativeMapPOI';
import type { LatLng, MapIcon, MapView } from 'core/utils/map/NativeMapPlugin';
import type { PointOfInterest } from 'core/utils/map/PointOfInterest';
import { service } from 'core/utils/service';
import { translate } from 'core/utils/translation/translate';

/**
 * Open places get the higher index and so stay visible where a visited one overlaps them.
 */
const [ABOVE, BELOW] = [10, -1];
const WHITE = '#FFFFFF';

type Place = Pick<PointOfInterest, 'icon' | 'label' | 'description' | 'radius'> & { position: LatLng };

export function draw(map: MapView, { position, radius = 0, icon, label = '', description }: Place): NativeMapPOI {
  const look = lookOf(icon);
  const marker = map.addMarker({
    zIndex: ABOVE,
    position,
    icon: look.icon,
    title: translate(label),
    snippet: description && translate(description),
  });
  const circle = map.addCircle({
    zIndex: ABOVE,
    center: position,
    radius,
    fillColor: look.fill,
    strokeColor: WHITE,
    strokeWidth: 1,
  });
  // Keeps the circle around the marker when the marker is moved, for example by dragging.
  marker.bindTo('position', circle, 'center');
  return new NativeMapPOI({ marker, circle });
}

/** Green, and below those that are still to be visited. */
export function drawAsVisited({ POI }: PointOfInterest): void {
  // The optional chaining below makes this do nothing for a point that has not been drawn yet.
  const { icon, fill } = lookOf(service(MapIcons).ICON.CHECKMARK);
  POI?.marker?.setIcon(icon);
  POI?.marker?.setZIndex(BELOW);
  POI?.circle?.setFillColor(fill!);
  POI?.circle?.setStrokeColor(WHITE);
  POI?.circle?.setZIndex(BELOW);
}

function lookOf(path = ''): { icon: MapIcon; fill?: string } {
  // Read anew on each call, because `MapIcons` replaces its `ICON` object when the package turns
  // out to be an older one.
  const { PIN, PIN_POI, CHECKMARK } = service(MapIcons).ICON;
  const url = service(FileSystem).getPersistentAppDirectory() + path;
  const size = { width: 35, height: 35 };
  if (path === PIN) return { icon: { url, size }, fill: '#75168C' };
  if (path === PIN_POI) return { icon: { url, size }, fill: '#2C91CE' };
  // Other pictures keep their own size and get no fill.
  if (path !== CHECKMARK) return { icon: { url } };
  // The anchor is the middle of the 30 by 30 picture, so the check mark lies centred on the place.
  return { icon: { url, size: { width: 30, height: 30 }, anchor: [15, 15] }, fill: 'rgba(61,203,107,0.5)' };
}
