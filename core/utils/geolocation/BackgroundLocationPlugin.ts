import { Injectable } from '@angular/core';
import type { Failure, Success } from 'core/utils/plugin/callbacks';
import { NO_LIMIT, PluginManager } from 'core/utils/plugin/PluginManager';

/** A fix, as the service reports it. */
export interface TrackedLocation {
  coords: {
    latitude: number;
    longitude: number;
    accuracy: number;
    altitude?: number | null;
    heading?: number | null;
    speed?: number | null;
  };
  /** A UTC time as text. */
  timestamp: string;
}

export interface WatchedCircle {
  identifier: string;
  latitude?: number;
  longitude?: number;
  radius?: number;
  notifyOnEntry: boolean;
}

type Config = Record<string, unknown>;

interface BackgroundLocation {
  ready(config: Config, ok: Success<unknown>, err: Failure): void;
  setConfig(config: Config, ok: Success<unknown>, err: Failure): void;
  start(ok: Success<unknown>, err: Failure): void;
  startGeofences(ok: Success<unknown>, err: Failure): void;
  stop(ok: Success<unknown>, err: Failure): void;
  getState(ok: Success<{ enabled: boolean }>, err: Failure): void;
  getCurrentPosition(options: Config, ok: Success<TrackedLocation>, err: Failure): void;
  watchPosition(options: { interval: number; persist: boolean }, report: Success<TrackedLocation>, err: Failure): void;
  stopWatchPosition(ok: Success<unknown>, err: Failure): void;
  onLocation(report: Success<TrackedLocation>, err: Failure): void;
  onGeofence(report: Success<{ identifier: string; location: TrackedLocation }>): void;
  onActivityChange(report: Success<{ activity: string }>, err: Failure): void;
  addGeofences(circles: WatchedCircle[], ok: Success<unknown>, err: Failure): void;
  removeGeofence(identifier: string, ok: Success<unknown>, err: Failure): void;
  removeGeofences(ok: Success<unknown>, err: Failure): void;
  reset(ok: Success<unknown>, err: Failure): void;
  resetOdometer(ok: Success<unknown>, err: Failure): void;
  onEnabledChange(report: Success<boolean>): void;
  getLog(ok: Success<string>, err: Failure): void;
  destroyLog(ok: Success<unknown>, err: Failure): void;
  on(event: string, report: Success<unknown>): void;
  finish(taskId: number, ok: Success<unknown>, err: Failure): void;
  changePace(isMoving: boolean, ok: Success<unknown>, err: Failure): void;
}

const ignore = () => undefined;
/** The phone searches for 30 s. */
const LONGEST_SEARCH_MS = 40_000;

/** The service that follows the phone's position, also in the background. A listener stays for the rest of the run. */
@Injectable({ providedIn: 'root' })
export class BackgroundLocationPlugin extends PluginManager<BackgroundLocation> {
  constructor() {
    super({
      PLUGIN_PATH: 'plugins.backgroundLocation',
      PLUGIN_NAME: 'BackgroundLocationPlugin',
      // A start asks for the permission.
      limitsMs: { start: NO_LIMIT, startGeofences: NO_LIMIT, getCurrentPosition: LONGEST_SEARCH_MS },
    });
  }

  ready = (config: Config) => this.ask('ready', config);
  setConfig = (config: Config) => this.ask('setConfig', config);
  start = () => this.ask('start');
  startGeofences = () => this.ask('startGeofences');
  stop = () => this.ask('stop');
  getState = () => this.ask('getState');
  getCurrentPosition = (options: { desiredAccuracy: number; maximumAge: number; persist: boolean }) =>
    this.ask('getCurrentPosition', options);
  stopWatchPosition = () => this.ask('stopWatchPosition');
  addGeofences = (circles: WatchedCircle[]) => this.ask('addGeofences', circles);
  removeGeofence = (identifier: string) => this.ask('removeGeofence', identifier);
  removeGeofences = () => this.ask('removeGeofences');
  /** Forgets the configuration. */
  reset = () => this.ask('reset');
  resetOdometer = () => this.ask('resetOdometer');
  getLog = () => this.ask('getLog');
  destroyLog = () => this.ask('destroyLog');
  /** Ends what the service has begun in the background. */
  finish = (taskId: number) => this.ask('finish', taskId);
  /** Takes the phone for moving, or for lying still. */
  changePace = (isMoving: boolean) => this.ask('changePace', isMoving);

  /** The positions arrive at the listener of locations. */
  watchPosition(
    interval = 1000,
    persist = false,
    report: Success<TrackedLocation> = ignore,
    err: Failure = ignore,
  ): void {
    this.ex('watchPosition')({ interval, persist }, report, err);
  }

  onLocation(report: Success<TrackedLocation>, err: Failure): void {
    this.ex('onLocation')(report, err);
  }

  onGeofence(report: Success<{ identifier: string; location: TrackedLocation }>): void {
    this.ex('onGeofence')(report);
  }

  onEnabledChange(report: Success<boolean>): void {
    this.ex('onEnabledChange')(report);
  }

  /** A listener by the service's own name for the event: "location", "geofence", "activitychange", "enabledchange". */
  on(event: string, report: Success<unknown>): void {
    this.ex('on')(event, report);
  }

  /** How the phone moves: "in_vehicle", "walking" and the like. */
  onActivityChange(report: Success<{ activity: string }>, err: Failure): void {
    this.ex('onActivityChange')(report, err);
  }
}
