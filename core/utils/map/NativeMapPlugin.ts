/*
 * Describes the part of the maps plugin that the app uses and wraps it in one injectable service.
 * `getMap` gives a `MapView`, and markers, circles and camera moves then go through that object
 * and not through the service. The nesting of `MapsFacility` mirrors the paths given to `ex`, such
 * as `Map.getMap`. The interfaces exist for the compiler alone, so a wrong name here shows up at
 * run time.
 */
import { Injectable } from '@angular/core';
import { PluginManager } from 'core/utils/plugin/PluginManager';

export interface LatLng {
  lat: number;
  lng: number;
}

export interface MapIcon {
  url: string;
  size?: { width: number; height: number };
  anchor?: [number, number];
}

export interface MapCircle {
  /**
   * `getOverview` in `NativeMap` feeds all values of this object to the camera, so each property
   * has to be a corner.
   */
  getBounds(): { northeast: LatLng; southwest: LatLng };
  getRadius(): number;
  setRadius(metres: number): void;
  setFillColor(color: string): void;
  setStrokeColor(color: string): void;
  setZIndex(index: number): void;
}

export interface MapMarker {
  bindTo(field: 'position', circle: MapCircle, circleField: 'center'): void;
  getPosition(): LatLng;
  setPosition(position: LatLng): void;
  setIcon(icon: MapIcon): void;
  setZIndex(index: number): void;
  setDraggable(isDraggable: boolean): void;
  on(event: string, listener: () => void): void;
}

interface CameraMove {
  /**
   * One point is centred, together with `zoom`; a list is a set of points to fit into the view,
   * together with `padding`.
   */
  target: LatLng | LatLng[];
  zoom?: number;
  bearing?: number;
  tilt?: number;
  duration?: number;
  padding?: number;
}

export interface StyleRule {
  featureType?: string;
  elementType?: string;
  stylers: Record<string, string | number>[];
}

interface MapOptions {
  styles: readonly StyleRule[];
  controls?: { compass: boolean; indoorPicker: boolean };
}

export interface MapView {
  addMarker(fields: { position: LatLng; icon: MapIcon; title: string; snippet?: string; zIndex: number }): MapMarker;
  addCircle(fields: {
    center: LatLng;
    radius: number;
    fillColor?: string;
    strokeColor: string;
    strokeWidth: number;
    zIndex: number;
  }): MapCircle;
  moveCamera(move: CameraMove): void;
  animateCamera(move: CameraMove): void;
  setMapTypeId(type: string): void;
  setOptions(options: Pick<MapOptions, 'styles'>): void;
  on(event: string, listener: () => void): void;
  remove(): void;
}

interface MapsFacility {
  Map: { getMap(element: HTMLElement, options: MapOptions): MapView };
  MapTypeId: { HYBRID: string; NORMAL: string };
  event: { MAP_DRAG_START: string; MARKER_DRAG_END: string };
  environment: { setBackgroundColor(color: string): void };
}

/** The maps of the phone's system. */
@Injectable({ providedIn: 'root' })
export class NativeMapPlugin extends PluginManager<MapsFacility> {
  constructor() {
    super({ PLUGIN_PATH: 'plugin.google.maps', PLUGIN_NAME: 'NativeMapPlugin' });
  }

  /**
   * Callers must handle undefined: `render` in `NativeMap` stops there and leaves its `map` unset.
   */
  getMap(element: HTMLElement, options: MapOptions): MapView | undefined {
    return this.ex('Map.getMap')(element, options);
  }

  getTypes(): MapsFacility['MapTypeId'] {
    return this.plugin!.MapTypeId;
  }

  /**
   * `!` is no check, so the plugin must be present; `render` asks for events after `getMap` has
   * returned a map.
   */
  getEvents(): MapsFacility['event'] {
    return this.plugin!.event;
  }

  setBackground(color: string): void {
    this.ex('environment.setBackgroundColor')(color);
  }
}
