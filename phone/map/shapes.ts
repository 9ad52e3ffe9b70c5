/*
 * Holds the state of markers and circles, apart from their drawing. A setter merges its change
 * into the fields and then calls back whoever draws the shape, while listeners registered by event
 * name hear what is fired. A marker can also pull a circle along, so one new position leads to two
 * redraw calls.
 */
import { tell, type Callback } from 'phone/bridge/calls';
import { METRES_PER_DEGREE } from 'phone/location/geography';

export interface LatLng {
  lat: number;
  lng: number;
}

export interface Bounds {
  northeast: LatLng;
  southwest: LatLng;
}

export interface MarkerFields {
  position: LatLng;
  icon?: { url: string; size?: { width: number; height: number }; anchor?: [number, number] };
  title?: string;
  snippet?: string;
  zIndex?: number;
  isDraggable?: boolean;
}

export interface CircleFields {
  center: LatLng;
  /** Metres. */
  radius: number;
  fillColor?: string;
  strokeColor?: string;
  strokeWidth?: number;
  zIndex?: number;
}

/** Something that tells of its events, and of its changes to whoever draws it. */
export class Drawn<Fields extends object> {
  private readonly listeners = new Map<string, Callback<unknown>[]>();

  constructor(
    readonly fields: Fields,
    protected readonly changed: () => void,
  ) {}

  on(event: string, callback: Callback<unknown>): void {
    // The list is replaced, not extended, so a listener added while an event is being fired first
    // hears the next one. A callback registered twice is called twice.
    this.listeners.set(event, [...(this.listeners.get(event) ?? []), callback]);
  }

  fire(event: string, value?: unknown): void {
    for (const callback of this.listeners.get(event) ?? []) tell(callback, value);
  }

  protected set(change: Partial<Fields>): void {
    // The fields must change before the call, so that the drawing side reads the new values. The
    // object is the one given to the constructor, not a copy.
    Object.assign(this.fields, change);
    this.changed();
  }
}

export class Marker extends Drawn<MarkerFields> {
  private follower?: Circle;

  /** Only the one pair that the app binds: its position and the centre of a circle. */
  bindTo(_field: 'position', circle: Circle, _circleField: 'center'): void {
    // There is one follower at a time: binding another circle releases the first. The circle jumps
    // to the marker at once, and moving the circle itself does not move the marker.
    this.follower = circle;
    circle.setCenter(this.fields.position);
  }

  getPosition = (): LatLng => this.fields.position;

  setPosition(position: LatLng): void {
    this.set({ position });
    this.follower?.setCenter(position);
  }

  setIcon = (icon: MarkerFields['icon']) => this.set({ icon });
  setZIndex = (zIndex: number) => this.set({ zIndex });
  setDraggable = (isDraggable: boolean) => this.set({ isDraggable });
}

export class Circle extends Drawn<CircleFields> {
  setCenter = (center: LatLng) => this.set({ center });
  getRadius = (): number => this.fields.radius;
  setRadius = (radius: number) => this.set({ radius });
  setFillColor = (fillColor: string) => this.set({ fillColor });
  setStrokeColor = (strokeColor: string) => this.set({ strokeColor });
  setZIndex = (zIndex: number) => this.set({ zIndex });

  getBounds(): Bounds {
    const { center, radius } = this.fields;
    const north = radius / METRES_PER_DEGREE;
    // Degrees of longitude shrink with the cosine of the latitude. At 51.3 degrees the cosine is
    // about 0.625, so 50 m are about 0.00045 degrees north but 0.00072 east.
    const east = north / Math.cos((center.lat * Math.PI) / 180);
    return {
      northeast: { lat: center.lat + north, lng: center.lng + east },
      southwest: { lat: center.lat - north, lng: center.lng - east },
    };
  }
}
