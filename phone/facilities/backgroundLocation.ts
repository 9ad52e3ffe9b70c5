import { answer, tell, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import type { Coordinates, Fix } from 'phone/facilities/gps';

interface Location {
  coords: Coordinates;
  /** UTC, as text. */
  timestamp: string;
}

interface Geofence {
  identifier: string;
  latitude: number;
  longitude: number;
  /** Metres. */
  radius: number;
}

interface Gps {
  locate(): Promise<Fix>;
  onMove(listener: (fix: Fix) => void): void;
}

const PATH = 'plugins.backgroundLocation';
const METRES_PER_DEGREE = 111_320;

/** Positions and geofences that go on while the app is in the background. */
export function backgroundLocation(gps: Gps) {
  const state = { enabled: false, isWatching: false, config: {} as Record<string, unknown> };
  const fences = new Map<string, Geofence>();
  const inside = new Set<string>();
  const locationListeners: Callback<Location>[] = [];
  const geofenceListeners: Callback<{ identifier: string; location: Location }>[] = [];
  const activityListeners: Callback<{ activity: string }>[] = [];
  let isTracking = false;
  let watcher: Callback<Location>;

  const member = <A extends unknown[]>(name: string, work: (...args: A) => unknown) =>
    place(`${PATH}.${name}`, (...args: unknown[]) => {
      const own = args.slice(0, work.length) as A;
      const [ok, err] = args.slice(work.length) as Callback[];
      answer(`${PATH}.${name}`, ok, err, () => work(...own));
    });
  const configure = (config: object) => Object.assign(state.config, config);
  const turn = (enabled: boolean, tracking: boolean) => {
    state.enabled = enabled;
    isTracking = tracking;
    return { ...state };
  };

  member('ready', (config: object) => {
    configure(config);
    return { ...state };
  });
  member('setConfig', configure);
  member('start', () => turn(true, true));
  member('startGeofences', () => turn(true, false));
  member('stop', () => turn(false, false));
  member('getState', () => ({ ...state }));
  member('getCurrentPosition', async (_options: object) => toLocation(await gps.locate()));
  member('stopWatchPosition', () => {
    state.isWatching = false;
  });
  member('addGeofences', (list: Geofence[]) => {
    for (const fence of list) fences.set(fence.identifier, fence);
  });
  member('removeGeofence', (identifier: string) => {
    fences.delete(identifier);
    inside.delete(identifier);
  });
  member('removeGeofences', () => {
    fences.clear();
    inside.clear();
  });
  place(`${PATH}.watchPosition`, (_options: object, callback: Callback<Location>) => {
    state.isWatching = true;
    watcher = callback;
  });
  place(`${PATH}.onLocation`, (callback: Callback<Location>) => void locationListeners.push(callback));
  place(`${PATH}.onGeofence`, (callback: (typeof geofenceListeners)[0]) => void geofenceListeners.push(callback));
  place(`${PATH}.onActivityChange`, (callback: (typeof activityListeners)[0]) => void activityListeners.push(callback));

  gps.onMove((fix) => {
    const location = toLocation(fix);
    if (state.isWatching) tell(watcher, location);
    if (isTracking || state.isWatching) for (const listener of locationListeners) tell(listener, location);
    if (state.enabled) reportEntries(location);
  });

  function reportEntries(location: Location): void {
    for (const { identifier, radius, ...centre } of fences.values()) {
      if (distanceInMetres(centre, location.coords) > radius) inside.delete(identifier);
      else if (!inside.has(identifier)) {
        inside.add(identifier);
        for (const listener of geofenceListeners) tell(listener, { identifier, location });
      }
    }
  }

  return {
    get isTracking() {
      return state.enabled;
    },
    /** The phone notices how it is moved: "still", "on_foot", "in_vehicle". */
    move(activity: string): void {
      for (const listener of activityListeners) tell(listener, { activity });
    },
  };
}

function toLocation({ coords, timestamp }: Fix): Location {
  return { coords, timestamp: new Date(timestamp).toISOString() };
}

type Point = Pick<Coordinates, 'latitude' | 'longitude'>;

/** Flat, which is exact enough within a geofence. */
function distanceInMetres(a: Point, b: Point): number {
  const north = (a.latitude - b.latitude) * METRES_PER_DEGREE;
  const east = (a.longitude - b.longitude) * METRES_PER_DEGREE * Math.cos((a.latitude * Math.PI) / 180);
  return Math.hypot(north, east);
}
