import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { AlreadyRunning, NotLoaded, NotRunning } from 'core/utils/errors/$error';
import { BackgroundLocationService } from 'core/utils/geolocation/BackgroundLocationService';
import { GeolocationService } from 'core/utils/geolocation/GeolocationService';
import type { Geofence, LocationAdapter } from 'core/utils/geolocation/LocationAdapter';
import {
  LocationSetup,
  type LocationTexts,
  REQUIRED_PLAY_SERVICES_VERSION,
} from 'core/utils/geolocation/LocationSetup';
import { PlayServicesPlugin } from 'core/utils/geolocation/PlayServicesPlugin';
import type { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { DiagnosticService } from 'core/utils/permissions/DiagnosticService';
import { Platform } from 'core/utils/platform/Platform';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { optionalService, service } from 'core/utils/service';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import { DEVICE_SETTINGS } from 'core/utils/tokens/DEVICE_SETTINGS';

interface Watch {
  intervalMs?: number;
}

const MIN_INTERVAL_IN_MS = 5000;
/** Whoever waits for a phone that has not answered by then goes on all the same: the next may be a logout. */
const LONGEST_TURN_MS = 10_000;

/** The one place where the app gets positions. Each is announced with `NEW_POSITION`. */
@Injectable({ providedIn: 'root' })
export class LocationService {
  /** The last one of this login, whatever its age. */
  currentPosition?: Position;
  /** The phone is tracked, or its geofences are watched. */
  isActive = false;
  private readonly background = inject(BackgroundLocationService);
  private readonly config = inject(Config);
  private readonly diagnostics = inject(DiagnosticService);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly platform = inject(Platform);
  private readonly plain = inject(GeolocationService);
  private readonly playServices = inject(PlayServicesPlugin);
  private readonly setup = inject(LocationSetup);
  private readonly status = inject(HardwareStatus);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);
  /** Chosen once a run. */
  private adapter?: LocationAdapter;
  private choice?: Promise<LocationAdapter>;
  /** What the phone was told to watch, also while it has not answered. */
  private watch?: Watch;
  /** Starts and stops wait here for the one before: a start that was overtaken by a logout ends stopped. */
  private last: Promise<unknown> = Promise.resolve();
  private forgetLogin?: () => void;

  constructor() {
    const { LOGIN_COMPLETE, RESET_APP } = this.hooks.HOOK;
    this.hooks.register(LOGIN_COMPLETE, () => this.trackUser(), { priority: this.hooks.PRIORITY.HIGH });
    this.hooks.register(RESET_APP, () => this.forgetUser());
  }

  /** What the user is told. Without the permission, or with the phone's switch off, no position is recorded. */
  get isRecording(): boolean {
    return this.isActive && !!this.status.location.ready;
  }

  googleApiReady = () => this.setup.googleApiReady();
  getDependencies = (texts?: LocationTexts) => this.setup.getDependencies(texts);
  getOptionalDependencies = () => this.setup.getOptionalDependencies();
  isEnabled = () => this.diagnostics.isLocationEnabled();

  /**
   * Without an interval the geofences are enough. A guard who is to be tracked is tracked all the same: watching them
   * alone would drop the positions that the phone still keeps for the server.
   */
  startWatching(intervalMs?: number): Promise<void> {
    if (!this.platform.isDevice) return Promise.reject();
    return this.inTurn(async () => {
      if (this.watch && !intervalMs) return;
      if (this.isActive && this.watch?.intervalMs) throw new AlreadyRunning();
      await this.begin((this.watch = { intervalMs: intervalMs ?? this.wantedInterval() }));
    });
  }

  stopWatching(): Promise<void> {
    return this.inTurn(async () => {
      // Mostly there is none. Nobody waits for the answer, which may never come.
      this.adapter?.stopNavigation().catch(() => undefined);
      if (!this.watch) throw new NotRunning();
      this.endWatch();
      await this.end();
    });
  }

  startNavigation = () => this.withAdapter((adapter) => adapter.startNavigation());

  /** Also when the phone is not tracked: navigation goes on without. */
  stopNavigation = () => this.adapter?.stopNavigation() ?? Promise.reject(new NotRunning());

  /** Asks for one position. Fails while the phone may not or cannot tell. */
  async fetchLocation(highAccuracy?: boolean): Promise<Position | undefined> {
    if (!this.status.location.ready) throw new NotLoaded();
    return (await this.configureAdapter()).fetchLocation(highAccuracy);
  }

  addGeofence = (fence: Geofence) => this.addGeofences([fence]);
  addGeofences = (fences: Geofence[]) => this.withAdapter((adapter) => adapter.addGeofences(fences));
  removeGeofence = (fence: Geofence) => this.withAdapter((adapter) => adapter.removeGeofence(fence));

  /** Who is not tracked need not be watched any longer: it would empty the battery for the rest of his shift. */
  async removeGeofences(): Promise<void> {
    try {
      await this.withAdapter((adapter) => adapter.removeGeofences());
    } finally {
      if (this.watch && !this.watch.intervalMs) await this.stopWatching();
    }
  }

  private withAdapter(work: (adapter: LocationAdapter) => Promise<void>): Promise<void> {
    if (this.adapter) return work(this.adapter);
    // The phone may have been silent when the watch began.
    return this.watch ? this.configureAdapter().then(work) : Promise.reject(new NotLoaded());
  }

  /**
   * A phone that does not answer is told again while its user is logged in and can be found. One that refuses is not, or
   * it would ask for the permission again and again.
   */
  private async begin(watch: Watch): Promise<void> {
    try {
      const adapter = await this.configureAdapter();
      if (watch.intervalMs) await adapter.startWatching(Math.max(watch.intervalMs, MIN_INTERVAL_IN_MS));
      else await adapter.startWatchingGeofences();
      if (this.watch === watch) {
        this.isActive = true;
        this.hooks.execute(this.hooks.HOOK.LOCATION_TRACKING_STARTED);
      } else if (!this.watch) await this.end(); // so late that its user has logged out
    } catch (error) {
      const isSilent = error === NO_ANSWER;
      if (!isSilent) this.log.error('The phone is not tracked', error);
      if (this.watch !== watch) return;
      if (!isSilent) return this.endWatch();
      const again = () => this.later(() => this.watch === watch && this.begin(watch));
      if (this.status.location.ready) again();
      else this.hooks.register(this.hooks.HOOK.LOCATION_ENABLED, again, { cleanupOnExecution: true });
    }
  }

  /** Again and again while the phone does not answer, until somebody else is to be tracked. */
  private async end(): Promise<void> {
    try {
      await this.adapter?.stopWatching();
    } catch (error) {
      if (error !== NO_ANSWER) throw error;
      this.later(() => !this.watch && this.end());
    }
  }

  private later(work: () => Promise<void> | false): void {
    this.inTurn(async () => void (await work())).catch(() => undefined);
  }

  private inTurn(work: () => Promise<void>): Promise<void> {
    const turn = this.last.then(() => Promise.race([work(), this.time.delay(LONGEST_TURN_MS)]));
    this.last = turn.catch(() => undefined);
    return turn;
  }

  private endWatch(): void {
    this.watch = undefined;
    if (!this.isActive) return;
    this.isActive = false;
    this.hooks.execute(this.hooks.HOOK.LOCATION_TRACKING_STOPPED);
  }

  /** Of the logged-in user; none when he is not to be tracked. */
  private wantedInterval(): number | undefined {
    return optionalService(DEVICE_SETTINGS)?.getSettings()?.gps?.intervalInMs;
  }

  private trackUser(): void {
    this.forgetLogin?.();
    const intervalMs = this.wantedInterval();
    if (!intervalMs) return;
    const start = () => void this.startWatching(intervalMs).catch(() => undefined); // it runs already
    this.forgetLogin = this.hooks.register(this.hooks.HOOK.LOCATION_ENABLED, start);
    if (this.status.location.ready) start();
  }

  private forgetUser(): void {
    this.currentPosition = undefined;
    this.stopWatching().catch((error: unknown) => {
      if (!(error instanceof NotRunning)) this.log.error('The phone is still tracked', error);
    });
    this.forgetLogin?.();
    this.forgetLogin = undefined;
  }

  private configureAdapter(): Promise<LocationAdapter> {
    this.choice ??= this.chooseAdapter().then(
      (adapter) => {
        adapter.setPositionListener((position) => this.onLocation(position));
        adapter.setGeofenceListener((fence, position) => this.onGeofence(fence, position));
        return (this.adapter = adapter);
      },
      (error) => {
        this.choice = undefined;
        throw error;
      },
    );
    return this.choice;
  }

  private async chooseAdapter(): Promise<LocationAdapter> {
    if ((await this.advancedPluginsAvailable()) && this.background.isAvailable()) return this.background;
    if (this.config.stage.debug) this.toasts.showShortToast('Debug: Fallback GPS Adapter');
    return this.plain;
  }

  /** Fails when the phone does not answer: the choice is final, and whoever needs it next asks again. */
  private async advancedPluginsAvailable(): Promise<boolean> {
    if (this.platform.isIOS) return true;
    try {
      const version = await this.playServices.getVersion();
      this.log.file.info('PlayServices', version);
      return version.versionCode >= REQUIRED_PLAY_SERVICES_VERSION;
    } catch (error) {
      if (error === NO_ANSWER) throw error;
      return false;
    }
  }

  private onLocation(position: Position): void {
    const keys = ['latitude', 'longitude', 'accuracy', 'recordedTimestamp'] as const;
    const { currentPosition } = this;
    if (currentPosition && keys.every((key) => currentPosition[key] === position[key])) return;
    if (this.config.stage.dev.location.disabled) return;
    this.hooks.execute(this.hooks.HOOK.NEW_POSITION, position);
    this.currentPosition = position;
    const { latitude = 0, longitude = 0, accuracy = 0 } = position;
    this.log.file.bulk('gps', `${latitude.toFixed(4)},${longitude.toFixed(4)},${Math.round(accuracy)}`);
    this.log.debug('New Location', position);
  }

  private onGeofence(fence: Geofence, position: Position): void {
    if (this.config.stage.dev.disable.geoFences) return;
    this.hooks.execute(this.hooks.HOOK.GEO_FENCE_ENTERED, fence, position);
    this.onLocation(position);
  }
}

/** Start-up step: from the first login on the phone is tracked when the server wants it. */
export function startLocation(): void {
  service(LocationService);
}
