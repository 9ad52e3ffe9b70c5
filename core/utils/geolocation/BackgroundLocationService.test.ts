/*
 * Tests BackgroundLocationService against a hand-made plugin that writes down calls, with the user
 * and the token held in variables that the tests change between starts. The cases check the order
 * of the calls and the settings sent, what becomes of kept records and tokens when the user
 * changes, the repeats after NO_ANSWER, and where positions and circle entries end up. The state
 * is set anew before each test, and the service is injected only afterwards.
 */
import { TestBed } from '@angular/core/testing';
import { BackgroundLocationPlugin } from 'core/utils/geolocation/BackgroundLocationPlugin';
import { BackgroundLocationService } from 'core/utils/geolocation/BackgroundLocationService';
import type { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { TrackedUserStorage } from 'core/utils/geolocation/TrackedUserStorage';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { CURRENT_USER } from 'core/utils/tokens/CURRENT_USER';

const LOCATION = { coords: { latitude: 51.3, longitude: 9.5, accuracy: 8 }, timestamp: '2026-03-01T22:00:00.000' };

describe('the tracking that goes on in the background', () => {
  let calls: [string, unknown][];
  let broken: string | undefined;
  let enabled: boolean;
  let user: number;
  let token: string;
  let enter: (event: { identifier: string; location: typeof LOCATION }) => void;
  // Notes the call before it fails or resolves, so failed calls are in the list too. A start sets
  // enabled and stop leaves it set, so a later start finds the service running and stops it first.
  const call = (name: string) => (argument?: unknown) => {
    calls.push([name, argument]);
    if (name === 'start' || name === 'startGeofences') enabled = true;
    return name === broken ? Promise.reject(new Error(`${name} fails`)) : Promise.resolve();
  };
  const configs = () => calls.filter(([name]) => name === 'setConfig').map(([, config]) => config);

  beforeEach(() => {
    [calls, broken, enabled, user, token] = [[], undefined, false, 101, 'first'];
    localStorage.clear();
    const names = [
      'ready',
      'setConfig',
      'start',
      'stop',
      'stopWatchPosition',
      'addGeofences',
      'onLocation',
      'startGeofences',
    ];
    const plugin = {
      ...Object.fromEntries(names.map((name) => [name, call(name)])),
      getState: () => Promise.resolve({ enabled }),
      // Keeps the listener, so a test can play the phone and report an entry.
      onGeofence: (listener: typeof enter) => (enter = listener),
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: BackgroundLocationPlugin, useValue: plugin },
        { provide: TokenSessionStorage, useValue: { getToken: () => token } },
        { provide: CURRENT_USER, useValue: { getCurrent: () => ({ id: user }) } },
      ],
    });
  });

  it('is configured once; each start brings its pace and the token of the user, whose name stands on no one else’s way', async () => {
    const tracking = TestBed.inject(BackgroundLocationService);
    broken = 'ready';
    // A failed ready must not count as done: the next start asks for it again.
    await expect(tracking.startWatching(15_000)).rejects.toThrow();
    broken = undefined;
    await tracking.startWatching(15_000);
    await tracking.stopWatching();
    // From here on only the later starts are looked at; ready and onLocation must not come up
    // again.
    calls = [];
    token = 'second';
    // Still user 101, so a single setConfig follows. 120 001 ms gives a distance filter of 100,
    // where 15 001 ms below gives 30.
    await tracking.startWatching(120_001);
    user = 102;
    token = 'third';
    // The stored id is 101 and the current one 102, so the setting that keeps nothing goes out
    // first, and the pace with the new token after it.
    await tracking.startWatching(15_001);
    expect(calls.filter(([name]) => ['ready', 'onLocation'].includes(name))).toEqual([]);
    const pace = { autoSync: true, maxRecordsToPersist: -1, preventSuspend: false };
    expect(configs()).toEqual([
      { ...pace, desiredAccuracy: 0, distanceFilter: 100, headers: { Authorization: 'second' } },
      { autoSync: false, maxRecordsToPersist: 0 }, // forgets what the first user had left
      { ...pace, desiredAccuracy: -1, distanceFilter: 30, headers: { Authorization: 'third' } },
    ]);
  });

  it('ends what still runs before it watches geofences: it may be the way of a guard who has left', async () => {
    const tracking = TestBed.inject(BackgroundLocationService);
    await tracking.startWatching(15_000);
    calls = [];
    await tracking.startWatchingGeofences();
    // The first start has set enabled, hence the stop. ready and onLocation are absent because the
    // first start has already seen to them.
    expect(calls.map(([name]) => name)).toEqual(['stop', 'setConfig', 'startGeofences']);
    expect(configs()).toEqual([{ autoSync: false, maxRecordsToPersist: 0 }]);
  });

  it.each([
    { before: 101, kept: { autoSync: true, maxRecordsToPersist: -1 } },
    { before: 102, kept: { autoSync: false, maxRecordsToPersist: 0 } },
  ])('hands a token over with what becomes of the positions kept for user $before', async ({ before, kept }) => {
    // The current user is 101, so 102 stands for a phone last tracked for someone else.
    TestBed.inject(TrackedUserStorage).set(before);
    await TestBed.inject(BackgroundLocationService).startWatching(15_000);
    const [, config] = calls.find(([name]) => name === 'ready')!;
    expect(config).toMatchObject({ ...kept, headers: { Authorization: 'first' } });
  });

  it('takes a new token at most every five minutes', async () => {
    const tracking = TestBed.inject(BackgroundLocationService);
    await tracking.startWatching(15_000);
    calls = [];
    // The loop assigns the outer token, which getToken reads. No await comes before the check, so
    // the first setConfig has to go out while the hook runs.
    for (token of ['second', 'third']) TestBed.inject(HookService).execute('TOKEN_REFRESH');
    expect(configs()).toEqual([{ headers: { Authorization: 'second' } }]);
  });

  it('hands a new token over again when the phone does not answer', async () => {
    const tracking = TestBed.inject(BackgroundLocationService);
    await tracking.startWatching(15_000);
    const setConfig = vi.fn().mockRejectedValueOnce(NO_ANSWER).mockResolvedValue(undefined);
    TestBed.inject(BackgroundLocationPlugin).setConfig = setConfig;
    token = 'second';
    TestBed.inject(HookService).execute('TOKEN_REFRESH');
    await vi.waitFor(() => expect(setConfig).toHaveBeenCalledTimes(2));
    expect(setConfig).toHaveBeenLastCalledWith({ headers: { Authorization: 'second' } });
  });

  it('ends a navigation that the phone has gone on with, unless it is wanted again', async () => {
    const tracking = TestBed.inject(BackgroundLocationService);
    // Each call rejects a moment later with NO_ANSWER, so the repeats end only when the navigation
    // is wanted again.
    const stop = vi.fn(() => new Promise((_, reject) => setTimeout(() => reject(NO_ANSWER))));
    Object.assign(TestBed.inject(BackgroundLocationPlugin), {
      watchPosition: () => undefined,
      stopWatchPosition: stop,
    });
    await tracking.startNavigation();
    await expect(tracking.stopNavigation()).rejects.toBe(NO_ANSWER); // nobody waits for longer
    await vi.waitFor(() => expect(stop.mock.calls.length).toBeGreaterThan(2));
    await tracking.startNavigation();
    const count = stop.mock.calls.length;
    await new Promise((resolve) => setTimeout(resolve, 20));
    expect(stop).toHaveBeenCalledTimes(count);
  });

  it('tells which circle was entered; of one that is unknown only the position counts', async () => {
    const tracking = TestBed.inject(BackgroundLocationService);
    const [entered, positions]: [unknown[], Position[]] = [[], []];
    tracking.setGeofenceListener((fence) => entered.push(fence));
    tracking.setPositionListener((position) => positions.push(position));
    // Entries are matched by h, so yard0 is known below and gone0 is not.
    const yard = { $s: { h: 'yard0', n: 1 }, latitude: 51.3, longitude: 9.5, radius: 30 };
    await tracking.addGeofences([yard]);
    // This start registers the geofence listener, so enter can be called only after it.
    await tracking.startWatching(15_000);
    enter({ identifier: 'yard0', location: LOCATION });
    enter({ identifier: 'gone0', location: LOCATION });
    expect(entered).toEqual([yard]);
    // Only gone0 leads to a position. The time in LOCATION has no zone and must be read as UTC;
    // months count from 0 in Date.UTC, so 2 is March.
    expect(positions).toMatchObject([{ latitude: 51.3, recordedTimestamp: Date.UTC(2026, 2, 1, 22) }]);
  });
});
