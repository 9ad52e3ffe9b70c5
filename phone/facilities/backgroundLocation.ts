/*
 * Turns the receiver's fixes into locations for the app's listeners, for the list of kept
 * locations and for the geofences. A fix arrives in onFix, which serves a running watch, then
 * records the location if tracking is on and the phone has moved far enough, then checks the
 * fences. One-time calls of the app go through member and answer, while listeners are stored and
 * told again with each piece of news. The flags, the last recorded location and the watch are
 * shared by these functions and decide who hears of a fix.
 */
import { clearRepeating, setRepeating } from 'phone/bridge/browser';
import { answer, tell, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { askForBackground, type BackgroundTexts } from 'phone/location/askForBackground';
import { type Geofence, Geofences } from 'phone/location/Geofences';
import { distanceInMetres } from 'phone/location/geography';
import { KeptLocations, type UploadSettings } from 'phone/location/KeptLocations';
import type { Fix, Receiver } from 'phone/location/Receiver';
import type { TrackedLocation } from 'phone/location/TrackedLocation';
import { permissions } from 'phone/permissions/phonePermissions';
import { wakePage } from 'phone/screen/front';
import { switches } from 'phone/screen/switches';

interface Config extends UploadSettings, BackgroundTexts {
  /** Metres that the phone has to move until it counts as a new position. */
  distanceFilter?: number;
}

interface Connection {
  fetch(url: string, init: RequestInit): Promise<Response>;
  onChange(listener: (isOnline: boolean) => void): void;
}

/**
 * The level is in percent here; locationOf hands it to the app as a fraction.
 */
interface Battery {
  readonly level: number;
  readonly isPlugged: boolean;
}

const PATH = 'plugins.backgroundLocation';
const LONGEST_SEARCH_MS = 30_000;

/** Positions and geofences that go on while the app is in the background, and their way to the server. */
export function backgroundLocation(receiver: Receiver, connection: Connection, battery: Battery) {
  // Changed in place by configure and reset, never replaced, because KeptLocations is handed this
  // same object.
  const config: Config = {};
  const kept = new KeptLocations(config, (url, init) => connection.fetch(url, init));
  const fences = new Geofences();
  const locationListeners: Callback<TrackedLocation>[] = [];
  const geofenceListeners: Callback<{ identifier: string; location: TrackedLocation }>[] = [];
  const activityListeners: Callback<{ activity: string }>[] = [];
  const enabledListeners: Callback<boolean>[] = [];
  const movement = { activity: 'still', odometer: 0, isMoving: false };
  const log: string[] = [];
  /** Geofences alone are watched while it is enabled, but not tracking. */
  let isEnabled = false;
  let isTracking = false;
  // The last location that tracking took. Distances are measured from it; while it is undefined,
  // the next fix is taken whatever the filter says.
  let recorded: TrackedLocation | undefined;
  let watch:
    { persist: boolean; report: Callback<TrackedLocation>; timer: ReturnType<typeof setRepeating> } | undefined;

  // The number of parameters that work declares tells where the callbacks begin. For setConfig it
  // is 1, so ok and err are the second and third argument; for start it is 0, so they are the
  // first two. A default value or a rest parameter would not be counted and would shift them.
  const member = <A extends unknown[]>(name: string, work: (...args: A) => unknown) =>
    place(`${PATH}.${name}`, (...args: unknown[]) => {
      const own = args.slice(0, work.length) as A;
      const [ok, err] = args.slice(work.length) as Callback[];
      answer(`${PATH}.${name}`, ok, err, () => {
        log.push(name);
        return work(...own);
      });
    });
  const state = () => ({ enabled: isEnabled, ...config });

  function configure(change: Config): object {
    Object.assign(config, change);
    kept.trim();
    return state();
  }
  // Both checks come before any state is changed, so a refused start leaves tracking as it was.
  async function start(tracking: boolean): Promise<object> {
    await permissions.request('location');
    if (!permissions.isGranted('location')) throw { code: 1, message: 'Permission denied' };
    if (!switches.isOn('location')) throw { code: 2, message: 'Location services are off' };
    // Starting with geofences alone also ends a tracking that was running. The empty record makes
    // the first fix count.
    [isTracking, recorded] = [tracking, undefined];
    enable(true);
    // Not awaited: the start goes on while this question is open.
    void askForBackground(config);
    // Tracking begins with the place where the phone is.
    if (tracking && receiver.reception !== 'none') onFix(await receiver.locate());
    return state();
  }
  // Listeners hear of changes only, so a second start in a row tells them nothing.
  function enable(value: boolean): void {
    if (isEnabled !== value) for (const listener of enabledListeners) tell(listener, value);
    isEnabled = value;
  }
  function stopWatch(): void {
    clearRepeating(watch?.timer);
    watch = undefined;
  }

  member('ready', configure);
  member('setConfig', configure);
  member('start', () => start(true));
  member('startGeofences', () => start(false));
  member('stop', () => {
    isTracking = false;
    enable(false);
    return state();
  });
  member('reset', () => {
    for (const key of Object.keys(config)) delete config[key as keyof Config];
    return state();
  });
  member('resetOdometer', () => void (movement.odometer = 0));
  member('changePace', (isMoving: boolean) => void (movement.isMoving = isMoving));
  // The unused parameter must stay: it is counted by member, which otherwise would take the task
  // id for the ok callback.
  member('finish', (_taskId: number) => undefined);
  member('getLog', () => log.join('\n'));
  member('destroyLog', () => void log.splice(0));
  member('getState', state);
  // The app's options are spread last, so a timeout among them replaces the 30 seconds.
  member('getCurrentPosition', async (options: PositionOptions) =>
    locationOf(await receiver.locate({ timeout: LONGEST_SEARCH_MS, ...options })),
  );
  member('stopWatchPosition', stopWatch);
  member('addGeofences', (list: Geofence[]) => fences.add(list));
  member('removeGeofence', (identifier: string) => fences.remove(identifier));
  member('removeGeofences', () => fences.clear());
  place(
    `${PATH}.watchPosition`,
    (options: { interval: number; persist: boolean }, report: Callback<TrackedLocation>) => {
      // There is one watch at a time. Without this the former timer would run on, with nothing
      // left to clear it.
      stopWatch();
      // A phone that lies still is found again and again.
      const find = () => void receiver.locate({ timeout: options.interval }).then(reportToWatcher, () => undefined);
      watch = { ...options, report, timer: setRepeating(find, options.interval) };
    },
  );
  place(`${PATH}.onLocation`, (callback: Callback<TrackedLocation>) => void locationListeners.push(callback));
  place(`${PATH}.onGeofence`, (callback: (typeof geofenceListeners)[0]) => void geofenceListeners.push(callback));
  place(`${PATH}.onActivityChange`, (callback: (typeof activityListeners)[0]) => void activityListeners.push(callback));
  place(`${PATH}.onEnabledChange`, (callback: Callback<boolean>) => void enabledListeners.push(callback));
  // The same lists that onLocation and its siblings fill, so both ways of registering are equal.
  // An event name not found here is ignored.
  const listeners: Record<string, Callback<never>[]> = {
    location: locationListeners,
    geofence: geofenceListeners,
    activitychange: activityListeners,
    enabledchange: enabledListeners,
  };
  place(`${PATH}.on`, (event: string, callback: Callback<never>) => void listeners[event]?.push(callback));

  receiver.listen(onFix);
  connection.onChange((isOnline) => {
    if (isOnline && isTracking) void kept.send();
  });

  // Rounds only what the app sees: an odometer of 12.6 is shown as 13 but goes on counting from
  // 12.6. A battery level of 80 becomes 0.8.
  function locationOf({ coords, timestamp }: Fix): TrackedLocation {
    const { activity, odometer } = movement;
    return {
      coords,
      timestamp: new Date(timestamp).toISOString(),
      odometer: Math.round(odometer),
      is_moving: movement.isMoving || coords.speed > 0,
      activity: { type: activity, confidence: 100 },
      battery: { is_charging: battery.isPlugged, level: battery.level / 100 },
    };
  }

  // With a distanceFilter of 10, a fix 6 metres from the recorded one is passed over and the
  // record stays; a next one 12 metres from that record is taken and adds 12 to the odometer. Slow
  // movement therefore still adds up.
  function onFix(fix: Fix): void {
    if (watch) reportToWatcher(fix);
    const metres = recorded ? distanceInMetres(recorded.coords, fix.coords) : 0;
    if (isTracking && (!recorded || metres >= (config.distanceFilter ?? 0))) {
      // Added before locationOf reads it, so that the location carries the new total.
      movement.odometer += metres;
      recorded = locationOf(fix);
      // During a watch, reportToWatcher has told the listeners of this fix already.
      if (!watch) report(recorded);
      kept.keep(recorded);
    }
    // After a stop no fences are checked, though a watch was still served above.
    if (!isEnabled) return;
    for (const identifier of fences.enter(fix.coords)) {
      wakePage();
      for (const listener of geofenceListeners) tell(listener, { identifier, location: locationOf(fix) });
    }
  }

  function reportToWatcher(fix: Fix): void {
    // A search begun by the timer can end after the watch was stopped.
    if (!watch) return;
    const location = locationOf(fix);
    tell(watch.report, location);
    report(location);
    if (watch.persist) kept.keep(location);
  }

  function report(location: TrackedLocation): void {
    // In the background the page may stand still, so it is woken before it is told.
    wakePage();
    for (const listener of locationListeners) tell(listener, location);
  }

  return {
    get isTracking() {
      return isTracking;
    },
    /** Positions that the server does not have yet. */
    get kept() {
      return kept.list;
    },
    /** The phone notices how it is moved: "still", "on_foot", "in_vehicle". */
    move(activity: string): void {
      movement.activity = activity;
      for (const listener of activityListeners) tell(listener, { activity });
    },
  };
}
