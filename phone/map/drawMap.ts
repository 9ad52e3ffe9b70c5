/*
 * Importing this adds Leaflet's stylesheet to the page and sets window.drawMap, which gives a
 * NativeMap its drawing. The drawing sets up a view at the first site and then compares the map's
 * fields with what it has already drawn: markers and circles are paired with their Leaflet
 * counterparts, and the last look and camera move are remembered. That lets update run after any
 * change without drawing things twice or repeating a move.
 */
import { type Circle as LeafletCircle, circle as newCircle, latLngBounds, map as newMap } from 'leaflet';
import stylesheet from 'leaflet/dist/leaflet.css';
import type { MapView } from 'phone/facilities/maps';
import { DrawnMarker } from 'phone/map/DrawnMarker';
import { Ground } from 'phone/map/Ground';
import type { NativeMap } from 'phone/map/NativeMap';
import { paletteOf } from 'phone/map/palette';
import type { Circle, Marker } from 'phone/map/shapes';
import { sites } from 'phone/map/Town';

const ZOOMS = { minZoom: 3, maxZoom: 20 };
const FIRST_ZOOM = 15;
const FILL_OPACITY = 0.4;

/** A native map, drawn by Leaflet on painted ground. Whatever changes, the whole map is brought up to date. */
class DrawnMap implements MapView {
  private readonly view;
  private readonly ground = new Ground(ZOOMS);
  private readonly markers = new Map<Marker, DrawnMarker>();
  private readonly circles = new Map<Circle, LeafletCircle>();
  private camera: NativeMap['fields']['camera'];
  private look?: string;

  constructor(private readonly map: NativeMap) {
    map.element.style.isolation = 'isolate'; // its layers are nobody else's business
    this.view = newMap(map.element, { zoomControl: false, attributionControl: false, zoomSnap: 0, ...ZOOMS });
    // Has to come before update, where a camera move without a zoom takes over the one the view
    // has.
    this.view.setView(sites[0].place, FIRST_ZOOM);
    this.view.on('dragstart', () => map.fire('map_drag_start'));
    this.update();
  }

  update(): void {
    this.updateGround();
    for (const circle of this.map.circles) this.updateCircle(circle);
    // Bringing them up from the lowest to the highest leaves the highest on top: 2, 0, 1 are
    // raised as 0, 1, 2. Equal ones keep the order in which they were first drawn, as the sort is
    // stable.
    const upwards = [...this.circles].sort(([a], [b]) => (a.fields.zIndex ?? 0) - (b.fields.zIndex ?? 0));
    for (const [, drawn] of upwards) drawn.bringToFront();
    for (const marker of this.map.markers) {
      const drawn = this.markers.get(marker) ?? new DrawnMarker(marker, this.view);
      this.markers.set(marker, drawn);
      drawn.update();
    }
    this.moveCamera();
  }

  remove(): void {
    this.view.remove();
  }

  private updateGround(): void {
    const { type, styles, background } = this.map.fields;
    this.map.element.style.background = background;
    // Compared as text, so equal styles in a new array do not repaint the ground.
    const look = JSON.stringify([type, styles]);
    if (look === this.look) return;
    this.look = look;
    // Set before the two calls below, because both have tiles painted with it.
    this.ground.palette = paletteOf(type, styles);
    if (this.view.hasLayer(this.ground)) this.ground.redraw();
    else this.ground.addTo(this.view);
  }

  private updateCircle(circle: Circle): void {
    const { center, radius, fillColor, strokeColor, strokeWidth = 1 } = circle.fields;
    const drawn = this.circles.get(circle) ?? newCircle(center, { radius, interactive: false }).addTo(this.view);
    this.circles.set(circle, drawn);
    drawn.setLatLng(center).setRadius(radius);
    drawn.setStyle({ fillColor, fillOpacity: FILL_OPACITY, color: strokeColor, weight: strokeWidth });
  }

  private moveCamera(): void {
    const { camera } = this.map.fields;
    // Compared by identity: NativeMap makes a new object for each move, so the same target asked
    // for twice moves twice, while an update for another reason leaves the view where the user
    // dragged it.
    if (!camera || camera === this.camera) return;
    this.camera = camera;
    const { target, zoom, duration = 500, padding = 0, isAnimated, done } = camera;
    // Leaflet counts in seconds, the app in milliseconds: 500 becomes 0.5.
    const movement = { animate: isAnimated, duration: duration / 1000 };
    if (Array.isArray(target)) {
      this.view.fitBounds(latLngBounds(target), { ...movement, padding: [padding, padding] });
    } else this.view.setView(target, zoom ?? this.view.getZoom(), movement);
    // Goes by the clock and not by Leaflet's events, so the app gets its answer even when the view
    // is already there. Without animation it still comes after the running code, never within the
    // call.
    setTimeout(done, isAnimated ? duration : 0);
  }
}

document.head.append(Object.assign(document.createElement('style'), { textContent: stylesheet }));
window.drawMap = (map) => new DrawnMap(map);
