import type { Position } from 'core/utils/geolocation/Position';
import type { Model } from 'core/utils/model/Model';

/** A circle that the phone itself watches, also while the app sleeps. */
export interface Geofence extends Pick<Model, '$s'> {
  latitude?: number;
  longitude?: number;
  /** Metres. */
  radius?: number;
}

/** What the location service needs of whoever finds out where the phone is. */
export interface LocationAdapter {
  /** The fix also goes to the listener, which drops it when it is no news. */
  fetchLocation(highAccuracy?: boolean): Promise<Position | undefined>;
  startWatching(intervalMs: number): Promise<void>;
  stopWatching(): Promise<void>;
  /** Position after position, as exact as can be. */
  startNavigation(): Promise<void>;
  stopNavigation(): Promise<void>;
  isAvailable(): boolean;
  setPositionListener(onPosition: (position: Position) => void): void;
  addGeofences(fences: Geofence[]): Promise<void>;
  setGeofenceListener(onGeofence: (fence: Geofence, position: Position) => void): void;
  /** Without positions in between. */
  startWatchingGeofences(): Promise<void>;
  removeGeofence(fence: Geofence): Promise<void>;
  removeGeofences(): Promise<void>;
}
