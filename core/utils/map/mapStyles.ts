/*
 * Holds the two looks of the map as lists of style rules. `NativeMap` picks one by the theme, when
 * it builds the map and when it returns from the satellite view. Google Maps applies rules in
 * order, so the general rule for `poi` has to stand before the ones that colour its geometry and
 * parks.
 */
import type { StyleRule } from 'core/utils/map/NativeMapPlugin';

/**
 * Stylers work in order, too: moving `lightness` before `gamma` would give other colours. A higher
 * argument is paler, 40 for the light map against 20 for the dark one.
 */
const muted = (lightness: number): StyleRule['stylers'] => [
  { saturation: -50 },
  { gamma: 0.2 },
  { lightness },
  { visibility: 'simplified' },
];

/** Land and the map's own places of interest step back. */
export const LITE_STYLE: readonly StyleRule[] = [
  { featureType: 'landscape', elementType: 'all', stylers: [{ gamma: 0.9 }, { lightness: -10 }] },
  { featureType: 'poi', elementType: 'all', stylers: muted(40) },
];

/**
 * Shared with `setBackground`, so that the map's background and its land have the same colour.
 */
export const DARK_LAND = '#282C37';

/** For the night: dark land, black roads with white edges. */
export const DARK_STYLE: readonly StyleRule[] = [
  { featureType: 'poi', stylers: muted(20) },
  { featureType: 'poi', elementType: 'geometry', stylers: [{ color: '#1b1d25' }] },
  { featureType: 'poi.park', elementType: 'geometry', stylers: [{ color: '#263c3f' }] },
  { elementType: 'labels.text.fill', stylers: [{ color: '#ffffff' }] },
  { elementType: 'labels.text.stroke', stylers: [{ color: '#000000' }, { lightness: 13 }] },
  { featureType: 'administrative', elementType: 'geometry', stylers: [{ color: '#000000' }] },
  { featureType: 'landscape', elementType: 'geometry', stylers: [{ color: DARK_LAND }] },
  { featureType: 'landscape.man_made', elementType: 'geometry.fill', stylers: [{ visibility: 'off' }] },
  { featureType: 'road.highway', elementType: 'geometry.fill', stylers: [{ color: '#000000' }] },
  { featureType: 'road.highway', elementType: 'geometry.stroke', stylers: [{ color: '#ffffff' }] },
  { featureType: 'road.arterial', elementType: 'geometry.fill', stylers: [{ color: '#000000' }] },
  { featureType: 'road.arterial', elementType: 'geometry.stroke', stylers: [{ color: '#ffffff' }] },
  { featureType: 'road.local', elementType: 'geometry', stylers: [{ color: '#000000' }] },
  { featureType: 'road.local', elementType: 'geometry.stroke', stylers: [{ color: '#5a5a60' }, { lightness: 16 }] },
  { featureType: 'transit', elementType: 'geometry', stylers: [{ color: '#373A42' }] },
  { featureType: 'water', elementType: 'geometry', stylers: [{ color: '#041b2c' }] },
];
