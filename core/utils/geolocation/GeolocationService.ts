/*
 * Gets positions from the web view's geolocation plugin and gives them to one listener and, while
 * tracking is on, to the upload. Requested fixes and those streamed during navigation all pass
 * through handOn, which drops a repeated fix before listener or server see it. startWatching asks
 * on the TICK and APP_RESUMED hooks and lists its undo steps in clean, which end runs. Navigation
 * is a plugin watch of its own and switches the polls to their own interval.
 */
import { Injectable, inject } from '@angular/core';
import { AlreadyRunning, NotRunning } from 'core/utils/errors/$error';
import { GeolocationPlugin } from 'core/utils/geolocation/GeolocationPlugin';
import type { LocationAdapter } from 'core/utils/geolocation/LocationAdapter';
import { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';
import { POSITION_UPLOAD } from 'core/utils/tokens/POSITION_UPLOAD';

/** Starts the lines in the log, and is the marker that limits the polls. */
const TAG = 'ABGL';
const OLDEST_FIX_MS = 3000;
const LONGEST_WAIT_MS = 20_000;
const NAVIGATION_POLL_MS = 5000;

/** Positions from the web view, for phones without a better source. It asks from time to time and knows no geofences. */
@Injectable({ providedIn: 'root' })
export class GeolocationService implements LocationAdapter {
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly plugin = inject(GeolocationPlugin);
  private readonly time = inject(Time);
  /**
   * Not touched by reset, so a listener that was set once stays across stops and starts.
   */
  private onPosition?: (position: Position) => void;
  /** Set while the phone is tracked: only then positions go to the server, one in each interval. */
  private intervalMs?: number;
  private isSynced = false;
  private lastFixAt?: number;
  /**
   * Id of the running plugin watch. It is compared with undefined and not tested for truth, so an
   * id of 0 still counts as running.
   */
  private navigation?: number;
  private clean: (() => void)[] = [];

  isAvailable = () => true;
  setPositionListener = (onPosition: typeof this.onPosition) => void (this.onPosition = onPosition);
  addGeofences = () => Promise.resolve();
  setGeofenceListener = () => undefined;
  startWatchingGeofences = () => Promise.resolve();
  removeGeofence = () => Promise.resolve();
  removeGeofences = () => Promise.resolve();

  startWatching(intervalMs: number): Promise<void> {
    this.end();
    this.intervalMs = intervalMs;
    const { TICK, APP_RESUMED } = this.hooks.HOOK;
    // The order matters: stopNavigation needs the watch id that reset clears. Its rejection is
    // swallowed because usually no navigation is running.
    this.clean = [
      this.hooks.register(TICK, () => this.poll()),
      this.hooks.register(APP_RESUMED, () => this.ask(true)),
      () => void this.stopNavigation().catch(() => undefined),
      () => this.reset(),
    ];
    this.ask();
    this.log.file.info(`${TAG}: Starting`);
    return Promise.resolve();
  }

  stopWatching(): Promise<void> {
    this.log.file.info(`${TAG}: Stopping`);
    this.end();
    return Promise.resolve();
  }

  async fetchLocation(highAccuracy?: boolean): Promise<Position | undefined> {
    // A cached fix of up to 3 s is accepted, so two quick calls can get the same one; the second
    // then resolves with undefined.
    const options = { maximumAge: OLDEST_FIX_MS, timeout: LONGEST_WAIT_MS, enableHighAccuracy: highAccuracy === true };
    return this.handOn(await this.plugin.getCurrentPosition(options));
  }

  startNavigation(): Promise<void> {
    if (this.navigation !== undefined) return Promise.reject(new AlreadyRunning());
    this.log.file.info(`${TAG}: Starting navigation`);
    this.navigation = this.plugin.watchPosition((fix) => void this.handOn(fix), { enableHighAccuracy: true });
    return Promise.resolve();
  }

  stopNavigation(): Promise<void> {
    if (this.navigation === undefined) return Promise.reject(new NotRunning());
    this.log.file.info(`${TAG}: Stopping navigation`);
    this.plugin.clearWatch(this.navigation);
    this.navigation = undefined;
    return Promise.resolve();
  }

  private poll(): void {
    // With a tracking interval of 30 s, navigation brings the polls down to 5 s.
    const intervalMs = this.navigation === undefined ? this.intervalMs : NAVIGATION_POLL_MS;
    if (!this.time.tempLock(TAG, intervalMs)) this.ask();
  }

  /** A fix that fails is asked for again at the next turn. */
  private ask(highAccuracy?: boolean): void {
    this.fetchLocation(highAccuracy).catch(() => undefined);
  }

  private handOn({ coords, timestamp }: GeolocationPosition): Position | undefined {
    const recordedTimestamp = Math.round(timestamp);
    if (!coords || recordedTimestamp === this.lastFixAt) return undefined;
    this.lastFixAt = recordedTimestamp;
    const { latitude, longitude, altitude, accuracy, heading, speed } = coords;
    const position = new Position({ recordedTimestamp, latitude, longitude, altitude, accuracy, heading, speed });
    // A listener that throws must not cost the server the position: it is sent first, then the
    // error goes on to the caller.
    try {
      this.onPosition?.(position);
    } finally {
      this.send(position);
    }
    return position;
  }

  private send(position: Position): void {
    if (!this.intervalMs || this.isSynced) return;
    this.isSynced = true;
    // The first position opens the interval and later ones are dropped, not queued. At 30 s, fixes
    // at 0, 10 and 31 s upload the first and the third.
    setTimeout(() => (this.isSynced = false), this.intervalMs);
    service(POSITION_UPLOAD)
      .pushPosition(position)
      .catch((error: unknown) => void this.log.warn('A position could not be queued', error));
  }

  private end(): void {
    // splice empties the list before the steps run, so a second call finds nothing to undo.
    for (const step of this.clean.splice(0)) step();
  }

  private reset(): void {
    this.intervalMs = this.lastFixAt = this.navigation = undefined;
    this.isSynced = false;
  }
}
