import { METRES_PER_DEGREE } from 'phone/location/geography';
import { zones } from 'server/company/zones';

/** Metres east and north of the first site. */
export type Spot = readonly [east: number, north: number];
/** A block between four streets, corner after corner. */
export type Block = readonly [Spot, Spot, Spot, Spot];

interface LatLng {
  lat: number;
  lng: number;
}

const BLOCK_EAST_M = 130;
const BLOCK_NORTH_M = 100;
/** How far a crossing may lie from its place in the grid. */
const CROOKED_M = 44;
const TOWN_AROUND_SITE_M = 1300;

const places = zones();
const [{ latitude: LATITUDE, longitude: LONGITUDE }] = places;
const METRES_PER_DEGREE_EAST = METRES_PER_DEGREE * Math.cos((LATITUDE * Math.PI) / 180);

export function spotOf({ lat, lng }: LatLng): Spot {
  return [(lng - LONGITUDE) * METRES_PER_DEGREE_EAST, (lat - LATITUDE) * METRES_PER_DEGREE];
}

/** Always the same number from 0 to 1 for the same place. */
export function chance(column: number, row: number, what: number): number {
  const number = Math.sin(column * 127.1 + row * 311.7 + what * 74.7) * 43_758.5453;
  return number - Math.floor(number);
}

/** The sites of the demo company, with the names on the map. */
export const sites = places.map(({ name, street, latitude, longitude }) => {
  const place = { lat: latitude, lng: longitude };
  return { name, street, place, spot: spotOf(place) };
});

/** The same streets wherever and whenever one looks, in whatever part of the world. */
export const town = {
  /** The blocks between two spots, as columns and rows of the grid. */
  blocksBetween([west, south]: Spot, [east, north]: Spot) {
    return {
      columns: range(Math.floor(west / BLOCK_EAST_M) - 1, Math.ceil(east / BLOCK_EAST_M) + 2),
      rows: range(Math.floor(south / BLOCK_NORTH_M) - 1, Math.ceil(north / BLOCK_NORTH_M) + 2),
    };
  },

  crossing: (column: number, row: number): Spot => [
    (column - 0.5) * BLOCK_EAST_M + (chance(column, row, 1) - 0.5) * CROOKED_M,
    (row - 0.5) * BLOCK_NORTH_M + (chance(column, row, 2) - 0.5) * CROOKED_M,
  ],

  block: (column: number, row: number): Block => [
    town.crossing(column, row),
    town.crossing(column + 1, row),
    town.crossing(column + 1, row + 1),
    town.crossing(column, row + 1),
  ],

  /** Beyond the town there are fields, and no streets but the main roads. */
  isBuiltUp([east, north]: Spot): boolean {
    return sites.some(({ spot }) => Math.hypot(spot[0] - east, spot[1] - north) < TOWN_AROUND_SITE_M);
  },

  /** How far east the river runs there. */
  riverAt: (north: number): number => -1500 + 240 * Math.sin(north / 800) + 90 * Math.sin(north / 270),
};

function range(from: number, to: number): number[] {
  return Array.from({ length: to - from + 1 }, (_, index) => from + index);
}
