import { Injectable, inject } from '@angular/core';
import { NotLoaded } from 'core/utils/errors/$error';
import { GeolocationPlugin } from 'core/utils/geolocation/GeolocationPlugin';
import { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';

const OLDEST_FIX_MS = 3000;
const LONGEST_WAIT_MS = 20_000;

/** The one place where the app gets positions. Each is announced with `NEW_POSITION`. */
@Injectable({ providedIn: 'root' })
export class LocationService {
  /** The last one, whatever its age. */
  currentPosition?: Position;
  private readonly geolocation = inject(GeolocationPlugin);
  private readonly hooks = inject(HookService);
  private readonly status = inject(HardwareStatus);

  /** Asks for one position. Fails while the phone may not or cannot tell. */
  async fetchLocation(highAccuracy = false): Promise<Position> {
    if (!this.status.location.ready) throw new NotLoaded();
    const { coords, timestamp } = await this.geolocation.getCurrentPosition({
      maximumAge: OLDEST_FIX_MS,
      timeout: LONGEST_WAIT_MS,
      enableHighAccuracy: highAccuracy,
    });
    const { latitude, longitude, altitude, accuracy, heading, speed } = coords;
    const position = new Position({
      recordedTimestamp: Math.round(timestamp),
      latitude,
      longitude,
      altitude,
      accuracy,
      heading,
      speed,
    });
    this.hooks.execute(this.hooks.HOOK.NEW_POSITION, position);
    this.currentPosition = position;
    return position;
  }
}
