/*
 * Paints the tiles that Leaflet asks for. It turns a tile's corners into metres of the town and
 * hands paintGround a pen and the way back from metres to pixels. The palette must be set before
 * the layer joins a map, since painting reads it.
 */
import { type Coords, GridLayer, Point } from 'leaflet';
import { paintGround } from 'phone/map/paintGround';
import type { Palette } from 'phone/map/palette';
import { spotOf } from 'phone/map/Town';

/** The painted ground under a map, tile by tile. */
export class Ground extends GridLayer {
  palette!: Palette;

  protected override createTile(coords: Coords): HTMLElement {
    const size = this.getTileSize();
    const sharpness = window.devicePixelRatio || 1;
    const canvas = document.createElement('canvas');
    // At a pixel ratio of 2, a tile of 256 gets 512 canvas pixels, and the scaled pen still counts
    // to 256.
    canvas.width = size.x * sharpness;
    canvas.height = size.y * sharpness;
    const pen = canvas.getContext('2d')!;
    pen.scale(sharpness, sharpness);

    const corner = coords.scaleBy(size);
    const spotAt = (x: number, y: number) => spotOf(this._map.unproject(corner.add(new Point(x, y)), coords.z));
    const [west, north] = spotAt(0, 0);
    const [east, south] = spotAt(size.x, size.y);
    const [perEast, perNorth] = [size.x / (east - west), size.y / (north - south)];
    paintGround(
      {
        pen,
        southwest: [west, south],
        northeast: [east, north],
        pixelsPerMetre: perNorth,
        // North grows upwards but canvas rows grow downwards, so rows count from the northern
        // edge.
        toPixel: ([toEast, toNorth]) => [(toEast - west) * perEast, (north - toNorth) * perNorth],
      },
      this.palette,
    );
    return canvas;
  }
}
