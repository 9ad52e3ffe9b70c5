import type { Palette } from 'phone/map/palette';
import { type Block, chance, sites, type Spot, town } from 'phone/map/Town';

export interface Tile {
  pen: CanvasRenderingContext2D;
  /** Of the shown part of the ground, with some ground around it. */
  southwest: Spot;
  northeast: Spot;
  pixelsPerMetre: number;
  toPixel: (spot: Spot) => [x: number, y: number];
}

const RIVER_M = 55;
/** Every so many streets one is a main road, and fewer of them are worth to be shown from high up. */
const MAIN_ROAD_EVERY = 5;
const GREAT_ROAD_EVERY = 20;
/** Seen from higher up there are no houses and small streets, from very high up not even roads. */
const SMALLEST_SCALE_WITH_HOUSES = 0.1;
const SMALLEST_SCALE_WITH_ROADS = 0.02;

/** Paints streets and houses, river and parks: there is no internet behind the simulated phone's maps. */
export function paintGround(tile: Tile, palette: Palette): void {
  const { pen, pixelsPerMetre, southwest, northeast } = tile;
  pen.fillStyle = palette.land;
  pen.fillRect(0, 0, pen.canvas.width, pen.canvas.height);
  if (pixelsPerMetre > SMALLEST_SCALE_WITH_ROADS) {
    const { columns, rows } = town.blocksBetween(southwest, northeast);
    const withHouses = pixelsPerMetre > SMALLEST_SCALE_WITH_HOUSES;
    const blocks = columns.flatMap((column) => rows.map((row) => [column, row] as const));
    if (withHouses) for (const [column, row] of blocks) paintPark(tile, palette, column, row);
    paintRiver(tile, palette);
    if (withHouses) {
      for (const [column, row] of blocks) paintHouses(tile, palette, column, row);
      paintStreets(tile, palette.streetEdge, palette.street, 9, (index) => index % MAIN_ROAD_EVERY !== 0);
    }
    const every = withHouses ? MAIN_ROAD_EVERY : GREAT_ROAD_EVERY;
    paintStreets(tile, palette.mainRoadEdge, palette.mainRoad, 15, (index) => index % every === 0);
  }
  paintNames(tile, palette);
}

function paintPark(tile: Tile, { park }: Palette, column: number, row: number): void {
  if (!isPark(column, row)) return;
  trace(tile, town.block(column, row));
  tile.pen.fillStyle = park;
  tile.pen.fill();
}

function isPark(column: number, row: number): boolean {
  return chance(column, row, 3) > 0.88 && !hasSite(within(town.block(column, row), 0.5, 0.5));
}

function hasSite([east, north]: Spot): boolean {
  return sites.some(({ spot }) => Math.abs(spot[0] - east) < 65 && Math.abs(spot[1] - north) < 50);
}

function paintRiver({ pen, southwest, northeast, pixelsPerMetre, toPixel }: Tile, { water }: Palette): void {
  pen.beginPath();
  for (let north = southwest[1] - 100; north < northeast[1] + 100; north += 40) {
    pen.lineTo(...toPixel([town.riverAt(north), north]));
  }
  pen.strokeStyle = water;
  pen.lineWidth = RIVER_M * pixelsPerMetre;
  pen.stroke();
}

/** Two rows of houses to a block, or the one of a site. */
function paintHouses(tile: Tile, { house, houseEdge }: Palette, column: number, row: number): void {
  const block = town.block(column, row);
  const middle = within(block, 0.5, 0.5);
  const isFree = isPark(column, row) || Math.abs(town.riverAt(middle[1]) - middle[0]) < RIVER_M + 50;
  if (isFree || !town.isBuiltUp(middle)) return;
  const { pen } = tile;
  pen.fillStyle = house;
  pen.strokeStyle = houseEdge;
  pen.lineWidth = 1;
  const build = (left: number, right: number, bottom: number, top: number) => {
    trace(tile, [
      within(block, left, bottom),
      within(block, right, bottom),
      within(block, right, top),
      within(block, left, top),
    ]);
    pen.fill();
    pen.stroke();
  };
  if (hasSite(middle)) {
    build(0.18, 0.82, 0.22, 0.78);
    return;
  }
  for (const side of [0.14, 0.6]) {
    for (let left = 0.12, plot = 4; left < 0.8; left += 0.2, plot++) {
      const size = chance(column + side, row, plot);
      if (size > 0.12) build(left, left + 0.1 + size * 0.07, side, side + 0.18 + size * 0.08);
    }
  }
}

/** The edges of all come before the first surface, or every crossing would have a border through it. */
function paintStreets(
  tile: Tile,
  edge: string,
  surface: string,
  widthM: number,
  isMeant: (index: number) => boolean,
): void {
  const { pen, southwest, northeast, pixelsPerMetre } = tile;
  const { columns, rows } = town.blocksBetween(southwest, northeast);
  const areMain = isMeant(0);
  pen.beginPath();
  const line = (from: Spot, to: Spot) => {
    if (!areMain && !town.isBuiltUp(from)) return;
    pen.moveTo(...tile.toPixel(from));
    pen.lineTo(...tile.toPixel(to));
  };
  for (const column of columns) {
    for (const row of rows) {
      const crossing = town.crossing(column, row);
      if (isMeant(row)) line(crossing, town.crossing(column + 1, row));
      if (isMeant(column)) line(crossing, town.crossing(column, row + 1));
    }
  }
  const width = Math.max(1.5, widthM * pixelsPerMetre);
  pen.lineCap = 'round';
  for (const [colour, lineWidth] of [[edge, width + 2] as const, [surface, width] as const]) {
    pen.strokeStyle = colour;
    pen.lineWidth = lineWidth;
    pen.stroke();
  }
}

/** Names reach over the borders of a tile: each tile paints its part. */
function paintNames({ pen, pixelsPerMetre, toPixel }: Tile, { text, textEdge }: Palette): void {
  pen.textAlign = 'center';
  pen.lineJoin = 'round';
  pen.lineWidth = 3;
  pen.strokeStyle = textEdge;
  pen.fillStyle = text;
  for (const { name, street, spot } of sites) {
    const [x, y] = toPixel(spot);
    const lines = pixelsPerMetre > SMALLEST_SCALE_WITH_HOUSES ? [name, street] : [name];
    for (const [index, line] of lines.entries()) {
      pen.font = `${index ? 400 : 600} 12px system-ui, sans-serif`;
      pen.strokeText(line, x, y + 28 + index * 16);
      pen.fillText(line, x, y + 28 + index * 16);
    }
  }
}

function trace({ pen, toPixel }: Tile, corners: Block): void {
  pen.beginPath();
  for (const corner of corners) pen.lineTo(...toPixel(corner));
  pen.closePath();
}

/** A place in the block, by its shares of the way east and north. */
function within([southwest, southeast, northeast, northwest]: Block, east: number, north: number): Spot {
  const between = (a: number, b: number, share: number) => a + (b - a) * share;
  const at = (axis: 0 | 1) =>
    between(between(southwest[axis], southeast[axis], east), between(northwest[axis], northeast[axis], east), north);
  return [at(0), at(1)];
}
