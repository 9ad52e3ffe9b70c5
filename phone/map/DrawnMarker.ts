/*
 * Keeps one Leaflet marker in step with one marker of the app. The constructor puts it on the view
 * and reports drags back to the app's marker, and update carries the fields the other way, so it
 * has to be called after they change.
 */
import {
  divIcon,
  type Icon,
  icon as newIcon,
  type DivIcon,
  type Map as LeafletMap,
  marker as newMarker,
} from 'leaflet';
import { webAddressOf } from 'phone/files/addresses';
import type { Marker, MarkerFields } from 'phone/map/shapes';

/** Markers lie in the order of their latitude, unless one is lifted above all of these. */
const ABOVE_ALL_LATITUDES = 10_000;

export class DrawnMarker {
  private readonly drawn;
  private icon: MarkerFields['icon'];

  constructor(
    private readonly marker: Marker,
    view: LeafletMap,
  ) {
    const { position, title, snippet, icon } = marker.fields;
    this.icon = icon;
    this.drawn = newMarker(position, { alt: title, icon: pictureOf(icon), draggable: true }).addTo(view);
    if (title) this.drawn.bindPopup(note(title, snippet));
    this.drawn.on('drag', () => {
      const { lat, lng } = this.drawn.getLatLng();
      marker.setPosition({ lat, lng });
    });
    this.drawn.on('dragend', () => marker.fire('marker_drag_end', marker.getPosition()));
  }

  update(): void {
    const { position, icon, zIndex = 0, isDraggable } = this.marker.fields;
    // Leaflet stacks markers by their height on the screen in pixels. A zIndex of 1 adds 10,000 to
    // that, more than the rows of a screen differ.
    this.drawn.setLatLng(position).setZIndexOffset(zIndex * ABOVE_ALL_LATITUDES);
    // Compared by identity, so an equal icon in a new object counts as a new picture.
    if (icon !== this.icon) this.drawn.setIcon(pictureOf(icon)); // a new picture ends a drag
    this.icon = icon;
    if (isDraggable) this.drawn.dragging?.enable();
    else this.drawn.dragging?.disable();
  }
}

/** Without an anchor the foot of the picture stands on the place. */
function pictureOf(icon: MarkerFields['icon']): Icon | DivIcon {
  if (!icon) return divIcon();
  // Without a size, the anchor is [16, 32], the middle of the lower edge, and the popup opens 32
  // pixels above it.
  const { width = 32, height = 32 } = icon.size ?? {};
  return newIcon({
    iconUrl: webAddressOf(icon.url),
    iconSize: [width, height],
    iconAnchor: icon.anchor ?? [width / 2, height],
    popupAnchor: [0, -height],
  });
}

function note(title: string, snippet = ''): HTMLElement {
  const element = document.createElement('div');
  element.style.whiteSpace = 'pre-line';
  // Both go in as text, so markup in a title or snippet is shown as it is written. The line break
  // works through pre-line.
  element.append(Object.assign(document.createElement('strong'), { textContent: title }), snippet && `\n${snippet}`);
  return element;
}
