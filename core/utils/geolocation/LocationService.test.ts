import { TestBed } from '@angular/core/testing';
import { BackgroundLocationService } from 'core/utils/geolocation/BackgroundLocationService';
import { GeolocationService } from 'core/utils/geolocation/GeolocationService';
import type { LocationAdapter } from 'core/utils/geolocation/LocationAdapter';
import { LocationService } from 'core/utils/geolocation/LocationService';
import { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { DEVICE_SETTINGS } from 'core/utils/tokens/DEVICE_SETTINGS';

type Ok = (version: object) => void;

describe('the phone’s position', () => {
  let done: string[];
  let started: (() => void)[];
  let intervalInMs: number | undefined;
  let tell: (position: Position) => void;
  let hooks: HookService;

  const adapter = (name: string): Partial<LocationAdapter> => ({
    isAvailable: () => true,
    setPositionListener: (listener) => (tell = listener),
    setGeofenceListener: () => undefined,
    startWatching: (ms) => {
      done.push(`${name} ${ms}`);
      return new Promise((resolve) => started.push(resolve));
    },
    startWatchingGeofences: () => Promise.resolve(void done.push('geofences')),
    stopWatching: () => Promise.resolve(void done.push('stop')),
    removeGeofences: () => Promise.resolve(),
    stopNavigation: () => Promise.reject(new Error('not running')),
  });

  function start({ playServices = 12_500_000 } = {}): LocationService {
    const getVersion = (ok: Ok) => ok({ versionCode: playServices });
    pickUpPhone('android', { 'plugins.playServices': { getVersion } });
    TestBed.configureTestingModule({
      providers: [
        { provide: BackgroundLocationService, useValue: adapter('background') },
        { provide: GeolocationService, useValue: adapter('plain') },
        { provide: DEVICE_SETTINGS, useValue: { getSettings: () => ({ gps: { intervalInMs } }) } },
      ],
    });
    hooks = TestBed.inject(HookService);
    const locations = TestBed.inject(LocationService);
    phoneIsReady();
    return locations;
  }

  const logIn = () => hooks.execute('LOGIN_COMPLETE');
  const logOut = () => hooks.execute('RESET_APP');
  const next = () => vi.waitFor(() => expect(started.length).toBeGreaterThan(0)).then(() => started.shift()!());

  beforeEach(() => {
    [done, started, intervalInMs] = [[], [], 30_000];
  });
  afterEach(() => {
    vi.useRealTimers();
    putPhoneAway();
  });

  it.each([
    { playServices: 12_499_999, interval: 30_000, source: 'plain 30000' },
    { playServices: 12_500_000, interval: 2000, source: 'background 5000' },
  ])('comes from $source with version $playServices', async ({ playServices, interval, source }) => {
    intervalInMs = interval;
    const locations = start({ playServices });
    logIn();
    expect(done).toEqual([]); // the phone may not tell yet
    TestBed.inject(HardwareStatus).location.ready = true;
    hooks.execute('LOCATION_ENABLED');
    hooks.execute('LOCATION_ENABLED');
    await next();
    await vi.waitFor(() => expect(locations.isActive).toBe(true));
    expect(done).toEqual([source]);
  });

  it('is not followed after the logout, also when the start was still under way', async () => {
    const locations = start();
    TestBed.inject(HardwareStatus).location.ready = true;
    logIn();
    await vi.waitFor(() => expect(started).toHaveLength(1));
    logOut();
    intervalInMs = 60_000;
    logIn(); // the next user
    await next();
    await next();
    await vi.waitFor(() => expect(locations.isActive).toBe(true));
    expect(done).toEqual(['background 30000', 'stop', 'background 60000']);

    logOut();
    intervalInMs = undefined;
    logIn();
    hooks.execute('LOCATION_ENABLED');
    await vi.waitFor(() => expect(locations.isActive).toBe(false));
    expect(done.slice(3)).toEqual(['stop']);
  });

  it('is followed for a tour’s geofences too, whoever asks first', async () => {
    const locations = start();
    logIn();
    const geofences = locations.startWatching(); // before the phone has told that it may
    TestBed.inject(HardwareStatus).location.ready = true;
    hooks.execute('LOCATION_ENABLED');
    await next();
    await geofences;
    await locations.startWatching();
    expect(done).toEqual(['background 30000']);

    logOut();
    intervalInMs = undefined;
    logIn();
    await locations.startWatching();
    const tracked = locations.startWatching(60_000);
    await next();
    await tracked;
    expect(done.slice(1)).toEqual(['stop', 'geofences', 'background 60000']);
  });

  it.each([
    { user: 'who is tracked', interval: 30_000, after: [] },
    { user: 'who is not', interval: undefined, after: ['stop'] },
  ])('after the last geofence: a user $user', async ({ interval, after }) => {
    intervalInMs = interval;
    const locations = start();
    TestBed.inject(HardwareStatus).location.ready = true;
    logIn();
    if (interval) await next();
    await locations.startWatching();
    done = [];
    await locations.removeGeofences();
    expect(done).toEqual(after);
  });

  it('is not followed after the logout, also when the phone answers late or never', async () => {
    vi.useFakeTimers();
    const locations = start();
    TestBed.inject(HardwareStatus).location.ready = true;
    logIn();
    const geofences = locations.startWatching(); // a tour need not wait for ever
    logOut();
    await vi.advanceTimersByTimeAsync(60_000);
    await geofences;
    expect(done).toEqual(['background 30000', 'stop']);
    started[0]();
    await vi.advanceTimersByTimeAsync(0);
    expect([done.slice(2), locations.isActive]).toEqual([['stop'], false]);
  });

  it('is told once, whatever becomes of it', async () => {
    const told: unknown[] = [];
    const locations = start();
    void locations.startWatching(5000);
    await next();
    hooks.register('NEW_POSITION', (position) => told.push(position));
    hooks.register('NEW_POSITION', () => {
      throw new Error('A screen is broken');
    });
    const fix = { latitude: 51.3, longitude: 9.5, accuracy: 8, recordedTimestamp: 1 };
    const first = new Position({ ...fix, speed: 1 });
    tell(first);
    tell(new Position({ ...fix, speed: 2 }));
    expect([told, locations.currentPosition]).toEqual([[first], first]);
    tell(new Position({ ...fix, recordedTimestamp: 2 }));
    expect(told).toHaveLength(2);
  });
});
