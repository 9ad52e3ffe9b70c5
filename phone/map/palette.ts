/*
 * Works out the colours in which the ground is painted, from the map's type and the app's style
 * rules. A table ties each colour to a feature and an element, and the rules are matched against
 * these dotted names, so a rule for a whole also reaches its parts.
 */
import { MapType, type StyleRule } from 'phone/map/NativeMap';

export interface Palette {
  land: string;
  park: string;
  water: string;
  house: string;
  houseEdge: string;
  street: string;
  streetEdge: string;
  mainRoad: string;
  mainRoadEdge: string;
  text: string;
  textEdge: string;
}

const ROAD_MAP: Palette = {
  land: '#f3f0ea',
  park: '#cde6c0',
  water: '#a8d2ea',
  house: '#ddd5ca',
  houseEdge: '#80808080',
  street: '#ffffff',
  streetEdge: '#d6cfc4',
  mainRoad: '#ffe7a3',
  mainRoadEdge: '#dcb95c',
  text: '#333333',
  textEdge: '#ffffff',
};

const SATELLITE: Palette = {
  land: '#46523a',
  park: '#2f4526',
  water: '#1e3448',
  house: '#8d857a',
  houseEdge: '#5d574f',
  street: '#777a78',
  streetEdge: '#3c4232',
  mainRoad: '#96937f',
  mainRoadEdge: '#3c4232',
  text: '#ffffff',
  textEdge: '#000000',
};

/** What the app's style rules call these things. */
const NAMES: Record<keyof Palette, [feature: string, element: string]> = {
  land: ['landscape.natural', 'geometry.fill'],
  park: ['poi.park', 'geometry.fill'],
  water: ['water', 'geometry.fill'],
  house: ['landscape.man_made', 'geometry.fill'],
  houseEdge: ['building', 'geometry.stroke'],
  street: ['road.local', 'geometry.fill'],
  streetEdge: ['road.local', 'geometry.stroke'],
  mainRoad: ['road.arterial', 'geometry.fill'],
  mainRoadEdge: ['road.arterial', 'geometry.stroke'],
  text: ['road', 'labels.text.fill'],
  textEdge: ['road', 'labels.text.stroke'],
};

/** Satellite pictures take no styles. */
export function paletteOf(type: string, styles: StyleRule[]): Palette {
  // This hands out the shared constant itself, so callers must not write to the result.
  if (type === MapType.HYBRID) return SATELLITE;
  // The rules write into a copy, or the styles of one map would stay in the next one.
  const palette = { ...ROAD_MAP };
  for (const [name, [feature, element]] of Object.entries(NAMES) as [keyof Palette, [string, string]][]) {
    for (const { featureType = '', elementType = 'all', stylers } of styles) {
      // A rule for "road" and "geometry" changes the fill and edge of both kinds of road, but not
      // the text, whose element starts with "labels". The word "all" needs its own test because no
      // element name begins with it.
      if (!isPart(feature, featureType) || (elementType !== 'all' && !isPart(element, elementType))) continue;
      for (const { color, visibility } of stylers) {
        if (color) palette[name] = color;
        // Later stylers and rules overwrite earlier ones, so a colour that comes after "off" shows
        // the thing again.
        if (visibility === 'off') palette[name] = 'transparent';
      }
    }
  }
  return palette;
}

/** "road.local" is a part of "road", and everything of "". */
function isPart(name: string, whole: string): boolean {
  // The added dots make only whole words match: "road.local." starts with "road.", but not with
  // "roa.".
  return !whole || `${name}.`.startsWith(`${whole}.`);
}
