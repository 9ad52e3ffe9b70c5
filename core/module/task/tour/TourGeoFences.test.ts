import { TestBed } from '@angular/core/testing';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import { GeoFenceScanner } from 'core/module/scannable/checkpoint/geofence/GeoFenceScanner';
import { TourGeoFences } from 'core/module/task/tour/TourGeoFences';
import { HookService } from 'core/utils/HookService';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

describe('The geofences of a walk', () => {
  let steps: string[];
  let failures: string[];
  const settle = () => new Promise((resolve) => setTimeout(resolve));

  function watch(): { end: () => void; onFailure: ReturnType<typeof vi.fn> } {
    steps = [];
    const scanner = {
      startListening: async () => {
        steps.push('start');
        const failure = failures.shift();
        if (failure) throw await settle().then(() => failure);
      },
      stopListening: () => Promise.resolve(void steps.push('stop')),
    };
    TestBed.configureTestingModule({ providers: [{ provide: GeoFenceScanner, useValue: scanner }] });
    const onFailure = vi.fn();
    const listener = { onVisit: () => undefined, isExpected: () => true, onFailure };
    return { end: TestBed.inject(TourGeoFences).watch([], listener), onFailure };
  }

  it.each([
    { failure: NO_ANSWER, expected: ['start', 'stop', 'start'], isOver: false },
    { failure: 'Permission denied', expected: ['start', 'stop'], isOver: true },
  ])('are watched again after $failure: $expected', async ({ failure, expected, isOver }) => {
    failures = [failure];
    const { onFailure } = watch();
    await vi.waitFor(() => expect(steps).toEqual(expected));
    await settle();
    expect([steps, onFailure.mock.calls.length > 0]).toEqual([expected, isOver]);
  });

  it('end with it, however long the phone is silent', async () => {
    failures = Array.from({ length: 100 }, () => NO_ANSWER);
    const { end } = watch();
    await vi.waitFor(() => expect(steps.length).toBeGreaterThan(4));
    end();
    await settle();
    await settle();
    const count = steps.length;
    await settle();
    await settle();
    expect([steps.length, steps.at(-1)]).toEqual([count, 'stop']);
  });
});

describe('The phone watches the geofences of a walk', () => {
  type Ok = (answer?: unknown) => void;
  let watched: number;
  /** The next calls that the phone neither carries out nor answers. */
  let ignored: string[];
  let answerMs: number;
  let failures: number;

  beforeEach(() => {
    vi.useFakeTimers();
    [watched, ignored, answerMs, failures] = [0, [], 0, 0];
    const member = (name: string, work?: (argument: unknown) => unknown): [string, unknown] => {
      const call = (argument: unknown, ok: Ok) => {
        if (ignored.includes(name)) return void ignored.splice(ignored.indexOf(name), 1);
        setTimeout(() => ok(work?.(argument) ?? { enabled: false }), answerMs);
      };
      const hasArgument = ['ready', 'setConfig', 'addGeofences'].includes(name);
      return [name, hasArgument ? call : (ok: Ok) => call(undefined, ok)];
    };
    const plain = ['getState', 'start', 'startGeofences', 'stop', 'stopWatchPosition', 'ready', 'setConfig'];
    pickUpPhone('android', {
      'plugins.playServices': { getVersion: (ok: Ok) => ok({ versionCode: 12_500_000 }) },
      'plugins.backgroundLocation': {
        ...Object.fromEntries([
          ...plain.map((name) => member(name)),
          member('addGeofences', (fences) => void (watched += (fences as unknown[]).length)),
          member('removeGeofences', () => void (watched = 0)),
        ]),
        watchPosition: () => undefined,
        onLocation: () => undefined,
        onGeofence: () => undefined,
      },
    });
    TestBed.configureTestingModule({
      providers: [{ provide: TokenSessionStorage, useValue: { getToken: () => 'token' } }],
    });
  });
  afterEach(() => {
    vi.useRealTimers();
    putPhoneAway();
  });

  async function begin(): Promise<() => void> {
    const tours = TestBed.inject(TourGeoFences);
    const { location, view } = TestBed.inject(HardwareStatus);
    phoneIsReady();
    location.ready = view.active = true;
    const yard = new CircularGeoFence({ id: 1, latitude: 51, longitude: 9, radius: 20 });
    const end = tours.watch([yard], { onVisit: () => undefined, isExpected: () => true, onFailure: () => failures++ });
    await vi.advanceTimersByTimeAsync(500);
    return end;
  }

  it.each([
    { what: 'needs 4 s for each answer', ms: 4000, silent: [] },
    { what: 'leaves a question unanswered', ms: 0, silent: ['getState'] },
  ])('also when the guard has looked at one that $what', async ({ ms, silent }) => {
    [answerMs, ignored] = [ms, silent];
    await begin();
    for (const hook of ['APP_PAUSED', 'APP_RESUMED'] as const) {
      TestBed.inject(HardwareStatus).view.active = hook === 'APP_RESUMED';
      TestBed.inject(HookService).execute(hook);
      await vi.advanceTimersByTimeAsync(1000);
    }
    await vi.advanceTimersByTimeAsync(60_000);
    expect([watched, failures]).toEqual([1, 0]);
  });

  it('of the next guard, too, after a start that it has never answered', async () => {
    ignored = ['startGeofences']; // it may ask for the permission, so there is no limit
    const end = await begin();
    await vi.advanceTimersByTimeAsync(60_000);
    end();
    TestBed.inject(HookService).execute('RESET_APP');
    await vi.advanceTimersByTimeAsync(60_000);
    expect([watched, ignored]).toEqual([0, []]);
    await begin();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(watched).toBe(1);
  });
});
