import { Injectable, inject } from '@angular/core';
import type { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import { isVisited } from 'core/module/scannable/checkpoint/geofence/isVisited';
import type { Scanner } from 'core/module/scannable/Scanner';
import { SoundSettingsUserStorage } from 'core/module/settings/SoundSettingsUserStorage';
import { AudioService } from 'core/utils/audio/AudioService';
import type { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';
import { Config } from 'core/utils/config/Config';
import { AlreadyRunning } from 'core/utils/errors/$error';
import { LocationService } from 'core/utils/geolocation/LocationService';
import { LocationTools } from 'core/utils/geolocation/LocationTools';
import type { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { BringToFrontPlugin } from 'core/utils/phone/BringToFrontPlugin';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { untilAnswered } from 'core/utils/plugin/untilAnswered';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import { numberText } from 'core/utils/translation/translate';
import { UsageRecorder } from 'core/utils/usage/UsageRecorder';

/** So old a position may be at the start. */
const LOCATION_EXPIRATION_IN_MS = 120_000;
/** What is older, or less exact, asks for a new one. */
const FORCE_GEOLOCATION_MAX_AGE = 3000;
const GOOD_METRES = 30;
const HEALTH_CHECK_MS = 5000;
const IN_FRONT_MS = 200;
const IN_A_POCKET = [700, 700, 700, 700, 700, 700];

/** Decides from the phone's positions which geofences the guard has visited. */
@Injectable({ providedIn: 'root' })
export class GeoFenceScanner implements Scanner<CircularGeoFence[]> {
  bScanActive = false;
  currentPosition?: Position;
  private readonly audio = inject(AudioService);
  private readonly config = inject(Config).stage;
  private readonly front = inject(BringToFrontPlugin);
  private readonly hooks = inject(HookService);
  private readonly locations = inject(LocationService);
  private readonly log = inject(Log);
  private readonly sounds = inject(SoundSettingsUserStorage);
  private readonly status = inject(HardwareStatus);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);
  private readonly tools = inject(LocationTools);
  private readonly usage = inject(UsageRecorder);
  private readonly vibration = inject(VibrationService);
  private fences: CircularGeoFence[] = [];
  private isExpected: (fence: CircularGeoFence) => boolean = () => true;
  private clean: (() => unknown)[] = [];
  private failures = 0;

  /**
   * Whoever wants to hear of visits registers first: the last position may be one. Of several fences that are reached at
   * once, one that is expected comes before the others.
   */
  async startListening(fences: CircularGeoFence[], isExpected: typeof this.isExpected = () => true): Promise<void> {
    if (this.config.dev.disable.geoFences) return;
    if (this.bScanActive) throw new AlreadyRunning();
    this.usage.add('GEO_FENCES');
    this.fences = [...fences];
    this.isExpected = isExpected;
    this.loadLastKnownPosition();

    const { NEW_POSITION, TICK, APP_PAUSED, APP_RESUMED, GEO_FENCE_ENTERED } = this.hooks.HOOK;
    const ignore = () => undefined;
    this.clean = [
      this.hooks.register(NEW_POSITION, (position: Position) => this.handleLocation(position)),
      this.hooks.register(TICK, () => this.checkHealth(), { foregroundOnly: true }),
      this.hooks.register(APP_PAUSED, () => this.locations.stopNavigation().catch(ignore)),
      this.hooks.register(APP_RESUMED, () => this.locations.startNavigation().catch(ignore)),
      this.hooks.register(GEO_FENCE_ENTERED, (fence: CircularGeoFence, position: Position) =>
        this.onEntry(fence, position),
      ),
      () => this.locations.stopNavigation(),
      () => this.locations.removeGeofences(),
    ];
    if (!this.locations.isActive) await this.locations.startWatching();
    await this.locations.addGeofences(this.fences);
    // A phone that is in the pocket by now would empty its battery for the whole walk.
    if (this.status.view.active) await this.startNavigation();
    this.bScanActive = true;
  }

  async stopListening(): Promise<void> {
    for (const step of this.clean.splice(0)) {
      try {
        await step();
      } catch {
        // Navigation may have ended with the app in the background.
      }
    }
    this.fences = [];
    this.bScanActive = false;
    this.currentPosition = undefined;
  }

  removeFence(fence: CircularGeoFence): Promise<void> {
    this.fences = this.fences.filter(({ id }) => id !== fence.id);
    return this.locations.removeGeofence(fence);
  }

  notifyUser({ name }: CircularGeoFence): void {
    if (this.status.view.active) {
      this.toasts.showShortToast('GEO_FENCE_SCANNED', { i18nParam: { name } });
      this.vibration.vibrate(IN_FRONT_MS);
    } else {
      this.front.bringToFront();
      this.vibration.vibrate(IN_A_POCKET);
    }
    if (this.sounds.isGeoFenceSoundEnabled()) void this.audio.play(this.audio.SOUNDS.BEEP);
  }

  validate(radius: number, accuracy: number, share: number): boolean {
    return isVisited(radius, accuracy, share, this.status.location.activity === 'in_vehicle');
  }

  getDependencies(): DependencyGroup[] {
    return this.locations.getDependencies({
      notAuthorized: 'LOCATION_PERMISSION_NEEDED_FOR_GEO_FENCES',
      notEnabled: 'LOCATION_SERVICES_NEEDED_FOR_GEO_FENCES',
    });
  }

  /** It may run already: the guard has looked at his phone while the start waited for its answers. */
  private async startNavigation(): Promise<void> {
    try {
      await this.locations.startNavigation();
    } catch (error) {
      if (!(error instanceof AlreadyRunning)) throw error;
    }
  }

  private loadLastKnownPosition(): void {
    const { path, radius } = this.config.dev.location.mock;
    const position = this.locations.currentPosition;
    if (path || radius || !position) return;
    if (Date.now() - (position.recordedTimestamp ?? 0) < LOCATION_EXPIRATION_IN_MS) this.handleLocation(position);
  }

  /** Tells whether a fence was visited; at most one by each position. */
  private handleLocation(position: Position): boolean {
    this.currentPosition = position;
    const accuracy = position.accuracy ?? NaN;
    const reached: CircularGeoFence[] = [];
    for (const fence of this.fences) {
      const radius = fence.radius ?? 0;
      const distance = this.tools.distanceInMeter(position, fence);
      fence.withinRange = false;
      fence.readableDistance = readable(distance);
      // In this order a circle that lies inside as a whole gives 100, and not a hair less.
      const share = 100 * (this.tools.intersection(accuracy, radius, distance) / this.tools.area(accuracy));
      if (this.validate(radius, accuracy, share)) reached.push(fence);
    }
    // The gate where a walk also ends must not hide the yard behind it.
    const visited = reached.find((fence) => this.isExpected(fence)) ?? reached.at(0);
    if (!visited) return false;
    visited.withinRange = true;
    this.log.file.info(`GF: GeoFence marked ${visited.id} ${position.latitude}:${position.longitude}`);
    this.hooks.execute(this.hooks.HOOK.GEO_FENCE_VISITED, visited, position);
    return true;
  }

  /** The phone goes by the circle alone. An entry that does not hold is armed again. */
  private async onEntry(fence: CircularGeoFence, position: Position): Promise<void> {
    if (this.handleLocation(position)) return;
    const watched = () => this.fences.find(({ id }) => id === fence.id);
    const isWatched = () => !!watched();
    try {
      await untilAnswered(() => this.locations.removeGeofence(fence), isWatched);
      const again = watched();
      if (again) await untilAnswered(() => this.locations.addGeofence(again), isWatched);
    } catch (error) {
      this.log.warn('A geofence is not armed', error);
    }
  }

  private checkHealth(): void {
    if (!this.locations.isActive) return;
    const { recordedTimestamp = 0, accuracy = Infinity } = this.currentPosition ?? {};
    const isGood = Date.now() - recordedTimestamp <= FORCE_GEOLOCATION_MAX_AGE && accuracy <= GOOD_METRES;
    this.failures = isGood ? 0 : this.failures + 1;
    if (this.failures >= 2 && !this.time.tempLock('geofence-health-check', HEALTH_CHECK_MS)) {
      this.locations.fetchLocation(true).catch(() => undefined); // the next check asks again
    }
  }
}

function readable(metres: number): string {
  return metres < 1000 ? `${numberText(metres, 2)} m` : `${numberText(metres / 1000, 2)} km`;
}
