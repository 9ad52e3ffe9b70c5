/*
 * Tests LocationService against two fake adapters, one for background tracking and one for the
 * plain fallback. The fakes write each start and stop into done, and a start stays pending until
 * the test releases it through next, so logins and logouts can be placed in the middle of one.
 * Hooks such as LOGIN_COMPLETE and LOCATION_ENABLED drive the service as the app would. The nested
 * block swaps in answers that fail or stay silent for a while, and moves fake time to see which
 * calls are repeated.
 */
import { TestBed } from '@angular/core/testing';
import { BackgroundLocationService } from 'core/utils/geolocation/BackgroundLocationService';
import { GeolocationService } from 'core/utils/geolocation/GeolocationService';
import type { LocationAdapter } from 'core/utils/geolocation/LocationAdapter';
import { LocationService } from 'core/utils/geolocation/LocationService';
import { PlayServicesPlugin } from 'core/utils/geolocation/PlayServicesPlugin';
import { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { DEVICE_SETTINGS } from 'core/utils/tokens/DEVICE_SETTINGS';

type Ok = (version: object) => void;

describe('the phone’s position', () => {
  let done: string[];
  // Resolvers of the starts that are still unanswered, oldest first.
  let started: (() => void)[];
  // Read through the settings fake at each login, so a test can change it between two users.
  let intervalInMs: number | undefined;
  let tell: (position: Position) => void;
  let hooks: HookService;

  const adapter = (name: string): Partial<LocationAdapter> => ({
    isAvailable: () => true,
    // Only the adapter that the service chose gets a listener, so tell speaks for that one.
    setPositionListener: (listener) => (tell = listener),
    setGeofenceListener: () => undefined,
    startWatching: (ms) => {
      done.push(`${name} ${ms}`);
      return new Promise((resolve) => started.push(resolve));
    },
    startWatchingGeofences: () => Promise.resolve(void done.push('geofences')),
    stopWatching: () => Promise.resolve(void done.push('stop')),
    removeGeofences: () => Promise.resolve(),
    // Rejects as the real adapter does when no navigation runs; a stop has to get past this.
    stopNavigation: () => Promise.reject(new Error('not running')),
  });

  // The default version is exactly the required one, so the background adapter is chosen unless a
  // test asks for less.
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
    // The constructor registers the login and logout hooks, so the service must exist before logIn
    // is called.
    const locations = TestBed.inject(LocationService);
    phoneIsReady();
    return locations;
  }

  const logIn = () => hooks.execute('LOGIN_COMPLETE');
  const logOut = () => hooks.execute('RESET_APP');
  // Starts run in a queued turn and not at once, hence the wait until one is there to be released.
  const next = () => vi.waitFor(() => expect(started.length).toBeGreaterThan(0)).then(() => started.shift()!());

  beforeEach(() => {
    [done, started, intervalInMs] = [[], [], 30_000];
  });
  afterEach(() => {
    // Later tests rely on vi.waitFor with real time, so fake timers must not outlast the test that
    // set them.
    vi.useRealTimers();
    putPhoneAway();
  });

  // One below the required version gives the plain adapter. In the second row the wanted 2000 ms
  // is raised to the minimum of 5000.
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
    // The second event queues another start, which is refused as already running, so done still
    // holds one entry.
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
    // Releases the first user's start; only then do the queued stop and the second start get their
    // turns.
    await next();
    await next();
    await vi.waitFor(() => expect(locations.isActive).toBe(true));
    expect(done).toEqual(['background 30000', 'stop', 'background 60000']);

    logOut();
    intervalInMs = undefined;
    logIn();
    // The logout removed the previous user's listener and this user has no interval, so the event
    // starts nothing.
    hooks.execute('LOCATION_ENABLED');
    await vi.waitFor(() => expect(locations.isActive).toBe(false));
    expect(done.slice(3)).toEqual(['stop']);
  });

  it('is followed for a tour’s geofences too, whoever asks first', async () => {
    const locations = start();
    logIn();
    // Called without an interval, it takes the one from the settings, so the user is tracked at
    // 30000 and not just watched for geofences.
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
    // A watch for geofences alone does not count as running here: a start with an interval
    // replaces it.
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
    // Only a tracked user has a pending start; the fake answers the geofence call by itself.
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
    // Each turn gives up waiting after 10 s, so the tour's call and the stop go on although the
    // start is unanswered.
    await vi.advanceTimersByTimeAsync(60_000);
    await geofences;
    expect(done).toEqual(['background 30000', 'stop']);
    // The late answer finds no watch any more, so the phone is told to stop a second time.
    started[0]();
    await vi.advanceTimersByTimeAsync(0);
    expect([done.slice(2), locations.isActive]).toEqual([['stop'], false]);
  });

  describe('when the phone answers a call only with silence', () => {
    const SILENCE_MS = 5000;
    /** What becomes of the next calls; the others succeed. */
    let outcomes: Record<string, unknown[]>;
    // Records the call, then takes the next outcome from its list. Silence is thrown after 5 s,
    // within the 10 s of a turn; other failures come at once, and an exhausted list means success.
    const answer = (call: string) => async () => {
      done.push(call);
      const failure = outcomes[call]?.shift();
      if (failure === NO_ANSWER) await new Promise((resolve) => setTimeout(resolve, SILENCE_MS));
      if (failure) throw failure;
    };

    function begin(given: typeof outcomes): LocationService {
      vi.useFakeTimers();
      outcomes = given;
      const locations = start();
      const background = TestBed.inject(BackgroundLocationService);
      background.startWatching = answer('start');
      background.stopWatching = answer('stop');
      background.startWatchingGeofences = answer('geofences');
      TestBed.inject(HardwareStatus).location.ready = true;
      return locations;
    }

    // Two silences end at 5 and 10 s, and the third start succeeds. A refusal ends the watch after
    // one start.
    it.each([
      { failures: [NO_ANSWER, NO_ANSWER], starts: 3, isActive: true },
      { failures: ['Permission denied'], starts: 1, isActive: false },
    ])('after $failures it was started $starts times', async ({ failures, starts, isActive }) => {
      const locations = begin({ start: failures });
      logIn();
      await vi.advanceTimersByTimeAsync(60_000);
      expect([done.length, locations.isActive]).toEqual([starts, isActive]);
    });

    it('a start is repeated neither for somebody who has left nor for a phone that cannot be found', async () => {
      begin({ start: [NO_ANSWER, NO_ANSWER] });
      logIn();
      await vi.advanceTimersByTimeAsync(1000);
      logOut();
      await vi.advanceTimersByTimeAsync(60_000);
      // The silence ends at 5 s and queues a repeat behind the stop; when its turn comes the watch
      // is gone, so no second start follows.
      expect(done.splice(0)).toEqual(['start', 'stop']);
      logIn();
      TestBed.inject(HardwareStatus).location.ready = false;
      await vi.advanceTimersByTimeAsync(60_000);
      expect(done).toEqual(['start']);
      // Both the login's listener and the postponed repeat react, yet one start results: whichever
      // comes second finds the watch replaced or already running.
      hooks.execute('LOCATION_ENABLED');
      await vi.advanceTimersByTimeAsync(0);
      expect(done).toEqual(['start', 'start']);
    });

    it('geofences are watched once it can be found again, also for a guard who is not tracked', async () => {
      intervalInMs = undefined;
      const locations = begin({ geofences: [NO_ANSWER] });
      const { location } = TestBed.inject(HardwareStatus);
      const watched = locations.startWatching();
      await vi.advanceTimersByTimeAsync(1000);
      // Switched off before the silence ends at 5 s, so the repeat waits for LOCATION_ENABLED.
      // Nobody has logged in, so no login listener could do it instead.
      location.ready = false;
      await vi.advanceTimersByTimeAsync(60_000);
      await watched;
      expect([done, locations.isActive]).toEqual([['geofences'], false]);
      location.ready = true;
      hooks.execute('LOCATION_ENABLED');
      await vi.advanceTimersByTimeAsync(0);
      expect([done.length, locations.isActive]).toEqual([2, true]);
    });

    it('a stop is repeated until it is answered, or until the next guard is tracked', async () => {
      begin({ stop: [NO_ANSWER, NO_ANSWER, '', NO_ANSWER, NO_ANSWER] });
      logIn();
      await vi.advanceTimersByTimeAsync(0);
      logOut();
      await vi.advanceTimersByTimeAsync(60_000);
      // Two silences and then an answer make three stops.
      expect(done.splice(0)).toEqual(['start', 'stop', 'stop', 'stop']);
      logIn();
      await vi.advanceTimersByTimeAsync(0);
      logOut();
      logIn();
      await vi.advanceTimersByTimeAsync(60_000);
      // The new start is queued before the stop fails, so the stop's repeat finds a watch and does
      // nothing.
      expect(done).toEqual(['start', 'stop', 'start']);
    });

    it('its version is not taken for an old one', async () => {
      const locations = begin({});
      // The failed choice of adapter is forgotten and made again. A fallback to the plain adapter
      // would show up in done as its own name and interval.
      vi.spyOn(TestBed.inject(PlayServicesPlugin), 'getVersion').mockRejectedValueOnce(NO_ANSWER);
      logIn();
      await vi.advanceTimersByTimeAsync(0);
      expect([done, locations.isActive, locations.googleApiReady()]).toEqual([['start'], true, true]);
    });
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
    // Speed is not among the compared values, so this counts as the same position.
    tell(new Position({ ...fix, speed: 2 }));
    // The position is stored after the hook has run, so this also shows that the throwing listener
    // did not break off the announcement.
    expect([told, locations.currentPosition]).toEqual([[first], first]);
    tell(new Position({ ...fix, recordedTimestamp: 2 }));
    expect(told).toHaveLength(2);
  });
});
