import { answer, tell, type Callback } from 'phone/bridge/calls';
import { memory } from 'phone/bridge/phoneMemory';
import { place } from 'phone/bridge/place';
import { permissions } from 'phone/permissions/phonePermissions';
import { switches } from 'phone/screen/switches';

export interface Coordinates {
  latitude: number;
  longitude: number;
  /** Metres. */
  accuracy: number;
  altitude: number;
  heading: number;
  speed: number;
}

export interface Fix {
  coords: Coordinates;
  timestamp: number;
}

type FixListener = (fix: Fix) => void;

/** Where the phone is, and the plain geolocation of its web view. */
export function gps() {
  const start: Coordinates = {
    latitude: 51.3062,
    longitude: 9.5355,
    accuracy: 8,
    altitude: 138,
    heading: 0,
    speed: 0,
  };
  const position = memory.record('position', start);
  const listeners = new Set<FixListener>();
  const watches = new Map<number, FixListener>();
  let lastWatch = 0;

  const fix = (): Fix => ({ coords: { ...position }, timestamp: Date.now() });

  /** The current fix, if the user and the switch allow it. */
  async function locate(): Promise<Fix> {
    await permissions.request('location');
    if (!permissions.isGranted('location')) throw { code: 1, message: 'User denied Geolocation' };
    if (!switches.isOn('location')) throw { code: 2, message: 'Position unavailable' };
    return fix();
  }

  place('navigator.geolocation', {
    getCurrentPosition: (ok: Callback<Fix>, err: Callback) =>
      answer('navigator.geolocation.getCurrentPosition', ok, err, locate),
    watchPosition: (callback: Callback<Fix>, err: Callback) => {
      const watch = ++lastWatch;
      const listener = (next: Fix) => tell(callback, next);
      watches.set(watch, listener);
      listeners.add(listener);
      answer('navigator.geolocation.watchPosition', callback, err, locate);
      return watch;
    },
    clearWatch: (watch: number) => {
      const listener = watches.get(watch);
      if (listener) listeners.delete(listener);
      watches.delete(watch);
    },
  });

  return {
    get enabled() {
      return switches.isOn('location');
    },
    set enabled(value: boolean) {
      switches.set('location', value);
    },
    get position() {
      return { ...position };
    },
    /** Carries the phone to another place; what is left out stays as it was. */
    moveTo(place: Partial<Coordinates>): void {
      Object.assign(position, place);
      if (!switches.isOn('location') || !permissions.isGranted('location')) return;
      for (const listener of listeners) listener(fix());
    },
    locate,
    onMove: (listener: FixListener) => void listeners.add(listener),
  };
}
