import { tell, type Callback } from 'phone/bridge/calls';
import { Circle, type CircleFields, Drawn, type LatLng, Marker, type MarkerFields } from 'phone/map/shapes';

export const MapType = { NORMAL: 'MAP_TYPE_NORMAL', HYBRID: 'MAP_TYPE_HYBRID' } as const;

/** Colours and the like for some of what is on the ground. The last rule that fits wins. */
export interface StyleRule {
  featureType?: string;
  elementType?: string;
  stylers: { color?: string; visibility?: string }[];
}

export interface CameraMove {
  /** One place, or several that are all to be seen. */
  target: LatLng | LatLng[];
  zoom?: number;
  /** Milliseconds. */
  duration?: number;
  /** Pixels around several places. */
  padding?: number;
}

interface MapFields {
  type: string;
  styles: StyleRule[];
  background: string;
  /** The last move; the one who draws answers it when it has ended. */
  camera?: CameraMove & { isAnimated: boolean; done: () => void };
}

/** A map as the app holds it. It takes everything at once, and is drawn as soon as somebody can draw. */
export class NativeMap extends Drawn<MapFields> {
  readonly markers: Marker[] = [];
  readonly circles: Circle[] = [];

  constructor(
    readonly element: HTMLElement,
    { styles = [] }: { styles?: StyleRule[] },
    background: string,
    changed: () => void,
    private readonly removed: () => void,
  ) {
    super({ type: MapType.NORMAL, styles, background }, changed);
  }

  addMarker(fields: MarkerFields): Marker {
    const marker = new Marker({ ...fields }, this.changed);
    this.markers.push(marker);
    this.changed();
    return marker;
  }

  addCircle(fields: CircleFields): Circle {
    const circle = new Circle({ ...fields }, this.changed);
    this.circles.push(circle);
    this.changed();
    return circle;
  }

  moveCamera = (move: CameraMove, ok?: Callback<void>) => this.move(move, false, ok);
  animateCamera = (move: CameraMove, ok?: Callback<void>) => this.move(move, true, ok);
  setMapTypeId = (type: string) => this.set({ type });
  setOptions = ({ styles }: { styles?: StyleRule[] }) => styles && this.set({ styles });
  setBackground = (background: string) => this.set({ background });
  remove = () => this.removed();

  private move(move: CameraMove, isAnimated: boolean, ok: Callback<void>): void {
    this.set({ camera: { ...move, isAnimated, done: () => tell(ok, undefined) } });
  }
}
