/*
 * Drives the phone's background tracking for a watch at an interval, a watch of geofences, and a
 * navigation. Either watch first ends what still runs, makes the service ready once a run, sets
 * what is kept and uploaded, and adds the listeners before it starts. Positions come back through
 * those shared listeners and go on to the callbacks set from outside. The token for the uploads is
 * handed over at each start of the interval watch and again on a refresh, and a change of user
 * switches off keeping and uploading before the new pace is set.
 */
import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { AlreadyRunning, NotRunning } from 'core/utils/errors/$error';
import { BackgroundLocationPlugin, type TrackedLocation } from 'core/utils/geolocation/BackgroundLocationPlugin';
import type { Geofence, LocationAdapter } from 'core/utils/geolocation/LocationAdapter';
import { Position } from 'core/utils/geolocation/Position';
import { accuracyCodes, tierOf, trackingConfig } from 'core/utils/geolocation/trackingConfig';
import { TrackedUserStorage } from 'core/utils/geolocation/TrackedUserStorage';
import { HookService } from 'core/utils/HookService';
import { UrlBuilder } from 'core/utils/http/UrlBuilder';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { tellUntilAnswered, untilAnswered } from 'core/utils/plugin/untilAnswered';
import { optionalService } from 'core/utils/service';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { Time } from 'core/utils/time/Time';
import { CURRENT_USER } from 'core/utils/tokens/CURRENT_USER';

const OLDEST_FIX_MS = 3000;
const TOKEN_REFRESH_MS = 300_000;
/** Nothing is kept, and nothing uploaded. */
const KEEP_NOTHING = { autoSync: false, maxRecordsToPersist: 0 };

/** Positions from the phone's own tracking, which goes on in the background and uploads them by itself. */
@Injectable({ providedIn: 'root' })
export class BackgroundLocationService implements LocationAdapter {
  private readonly config = inject(Config);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly platform = inject(Platform);
  private readonly plugin = inject(BackgroundLocationPlugin);
  private readonly time = inject(Time);
  private readonly token = inject(TokenSessionStorage);
  private readonly trackedUser = inject(TrackedUserStorage);
  private readonly urls = inject(UrlBuilder);
  private isReady = false;
  private isListening = false;
  private isNavigating = false;
  /**
   * An event names its circle only by the identifier, so the whole fence is looked up here.
   */
  private fences: Geofence[] = [];
  private onPosition?: (position: Position) => void;
  private onGeofence?: (fence: Geofence, position: Position) => void;
  /**
   * Unregisters the refresh hook. While it is set, passTokenOn goes on trying; stopWatching clears
   * it.
   */
  private forgetTokens?: () => void;

  isAvailable = () => this.plugin.isInstalled();
  setPositionListener = (onPosition: typeof this.onPosition) => void (this.onPosition = onPosition);
  setGeofenceListener = (onGeofence: typeof this.onGeofence) => void (this.onGeofence = onGeofence);

  async startWatching(intervalMs: number): Promise<void> {
    try {
      await this.endFormer();
      await this.configure();
      // Must come before the next line, which turns keeping and uploading on again. In the other
      // order KEEP_NOTHING would win for a new user, and the watch would upload nothing.
      await this.forgetFormerUser();
      await this.plugin.setConfig({ ...tierOf(intervalMs, this.platform), ...this.headers() });
      this.log.file.info('BGL: Starting');
      this.listen();
      await this.plugin.start();
    } catch (error) {
      if (error !== NO_ANSWER) this.log.warn('The background location service cannot be started', error);
      throw error;
    }
    // A repeated start would otherwise leave two hooks behind. The new one is added only once
    // start has succeeded.
    this.forgetTokens?.();
    this.forgetTokens = this.hooks.register(this.hooks.HOOK.TOKEN_REFRESH, () => this.passTokenOn());
    this.log.file.info('BGL: Started');
  }

  async startWatchingGeofences(): Promise<void> {
    try {
      await this.endFormer();
      await this.configure();
      // This watch uploads nothing, and the setting also undoes the keeping that an earlier
      // startWatching switched on.
      await this.plugin.setConfig(KEEP_NOTHING);
      this.listen();
      await this.plugin.startGeofences();
      this.log.file.info('Geofence watch started');
    } catch (error) {
      // Only NO_ANSWER reaches the caller; after another failure the promise resolves and the log
      // has the reason.
      if (error === NO_ANSWER) throw error;
      this.log.warn('The background location service cannot be started', error);
    }
  }

  async stopWatching(): Promise<void> {
    this.forgetTokens?.();
    this.forgetTokens = undefined;
    const navigation = this.plugin.stopWatchPosition().catch((error: unknown) => {
      if (error === NO_ANSWER) throw error; // otherwise there was nothing to stop
    });
    // Both requests are out by now and neither waits for the other; if one rejects, so does this
    // method.
    await Promise.all([navigation, this.plugin.stop()]);
    this.log.file.info('BGL: Stopped');
  }

  async fetchLocation(highAccuracy?: boolean): Promise<Position | undefined> {
    const { HIGH, LOW } = accuracyCodes(this.platform);
    const location = await this.plugin.getCurrentPosition({
      desiredAccuracy: highAccuracy ? HIGH : LOW,
      maximumAge: OLDEST_FIX_MS,
      persist: false,
    });
    // The position listener hears this position too, and the caller gets undefined while a mock is
    // configured.
    return this.handOn(location);
  }

  startNavigation(): Promise<void> {
    if (this.isNavigating) return Promise.reject(new AlreadyRunning());
    this.isNavigating = true;
    // watchPosition is called without a listener of its own, so the fixes arrive through
    // onLocation, which must be registered by then.
    this.listen();
    this.plugin.watchPosition();
    return Promise.resolve();
  }

  async stopNavigation(): Promise<void> {
    if (!this.isNavigating) throw new NotRunning();
    // Cleared before the call, since the repeats go on only while it is false. A startNavigation
    // in between sets it again and so ends them.
    this.isNavigating = false;
    await tellUntilAnswered(this.plugin.stopWatchPosition, () => !this.isNavigating);
  }

  async addGeofences(fences: Geofence[]): Promise<void> {
    // Noted first, so that an entry reported at once already finds its circle.
    this.fences.push(...fences);
    await this.plugin.addGeofences(
      fences.map(({ $s, radius, latitude, longitude }) => ({
        identifier: $s.h,
        radius,
        latitude,
        longitude,
        notifyOnEntry: true,
      })),
    );
  }

  async removeGeofence({ $s }: Geofence): Promise<void> {
    this.fences = this.fences.filter((fence) => fence.$s.h !== $s.h);
    await this.plugin.removeGeofence($s.h);
  }

  async removeGeofences(): Promise<void> {
    this.fences = [];
    await this.plugin.removeGeofences();
  }

  /** What runs before a start is a watch whose end the phone has missed, and maybe that of another user. */
  private async endFormer(): Promise<void> {
    if ((await this.plugin.getState()).enabled) await this.plugin.stop();
  }

  private headers(): object {
    // Read at each call, so a repeated setConfig sends the token of that moment.
    return { headers: { Authorization: this.token.getToken() } };
  }

  /** Once a run. A start that comes meanwhile does not do it again, one after a failure does. */
  private async configure(): Promise<void> {
    if (this.isReady) return;
    this.isReady = true;
    try {
      // Later spreads win: for another user KEEP_NOTHING overrides the keeping in trackingConfig,
      // and for the same user the spread of false adds nothing.
      await this.plugin.ready({
        ...trackingConfig(this.platform, this.urls.get('positions')),
        ...this.headers(),
        ...(this.isOtherUser() && KEEP_NOTHING),
      });
    } catch (error) {
      this.isReady = false;
      throw error;
    }
  }

  /** What was kept without a connection would go out under the name of whoever is logged in now. */
  private async forgetFormerUser(): Promise<void> {
    if (!this.isOtherUser()) return;
    await this.plugin.setConfig(KEEP_NOTHING);
    const user = this.currentUser();
    // Without a logged-in user the old id stays, so the next start compares with it again.
    if (user !== undefined) this.trackedUser.set(user);
  }

  private currentUser = () => optionalService(CURRENT_USER)?.getCurrent()?.id;
  private isOtherUser = () => this.trackedUser.get() !== this.currentUser();

  /** The service keeps its listeners for the rest of the run. */
  private listen(): void {
    if (this.isListening) return;
    // The listeners cannot be taken back, so a second registration would report each position
    // twice.
    this.isListening = true;
    this.plugin.onLocation(
      (location) => void this.handOn(location),
      (error) => void this.log.file.info('BGL: No location', error),
    );
    this.plugin.onGeofence(({ identifier, location }) => {
      const fence = this.fences.find(({ $s }) => $s.h === identifier);
      const position = toPosition(location);
      if (fence) this.onGeofence?.(fence, position);
      else this.onPosition?.(position);
    });
  }

  private handOn(location: TrackedLocation): Position | undefined {
    const { path, radius } = this.config.stage.dev.location.mock;
    if (path || radius) return undefined;
    const position = toPosition(location);
    this.onPosition?.(position);
    return position;
  }

  private passTokenOn(): void {
    // The first refresh takes the lock; one that follows within 300 s returns here without passing
    // its token on.
    if (this.time.tempLock('location-token-refresh', TOKEN_REFRESH_MS)) return;
    untilAnswered(
      () => this.plugin.setConfig({ ...this.headers() }),
      () => !!this.forgetTokens,
    ).catch((error: unknown) => void this.log.warn('The location service did not take the new token', error));
  }
}

function toPosition({ coords, timestamp }: TrackedLocation): Position {
  const { latitude, longitude, accuracy, speed, heading, altitude } = coords;
  // Date.parse reads a date and time without a zone as local time, so Z is added: T22:00:00.000
  // becomes 22:00 UTC, while an ending such as +01:00 or +0100 stays as it is.
  const recordedTimestamp = Date.parse(/(Z|[+-]\d\d:?\d\d)$/.test(timestamp) ? timestamp : `${timestamp}Z`);
  return new Position({ recordedTimestamp, latitude, longitude, altitude, accuracy, heading, speed });
}
