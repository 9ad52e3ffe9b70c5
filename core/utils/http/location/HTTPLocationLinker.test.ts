/*
 * Drives the linker on a fake clock, from the hold of a request to its release into a stubbed
 * queue. Positions reach it through the NEW_POSITION hook alone, as the stubbed location service
 * rejects each fetch. `mayLocate` stands for the user's answer and is read at the time of the
 * call, so a test can change it after the setup.
 */
import { TestBed } from '@angular/core/testing';
import { LocationService } from 'core/utils/geolocation/LocationService';
import { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { CaseTrackerPermissionModal } from 'core/utils/http/location/CaseTrackerPermissionModal';
import { HTTPLocationLinker } from 'core/utils/http/location/HTTPLocationLinker';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { SyncService } from 'core/utils/sync/SyncService';

const START = Date.parse('2026-12-22T03:00:00Z');

describe('HTTPLocationLinker', () => {
  let linker: HTTPLocationLinker;
  let hooks: HookService;
  let mayLocate: boolean;
  const show = vi.fn(() => Promise.resolve(mayLocate || undefined));
  // Reports the request as stored at once, so that a release need not wait for the queue.
  const queue = { isQueued: () => Promise.resolve(true), syncRequest: vi.fn(() => Promise.resolve()) };

  beforeEach(() => {
    vi.useFakeTimers({ now: START });
    queue.syncRequest.mockReset();
    show.mockClear();
    mayLocate = true;
    TestBed.configureTestingModule({
      providers: [
        { provide: SyncService, useValue: queue },
        { provide: CaseTrackerPermissionModal, useValue: { show, isGiven: () => mayLocate } },
        { provide: LocationService, useValue: { fetchLocation: () => Promise.reject('not ready') } },
      ],
    });
    linker = TestBed.inject(HTTPLocationLinker);
    hooks = TestBed.inject(HookService);
  });

  afterEach(() => vi.useRealTimers());

  const scan = () =>
    new HTTPRequest({ method: 'POST', url: 'scans', data: { tag: 1 }, options: new HTTPReqOptions({}) });
  // The age is taken off the fake clock's present time, so 3000 makes a position that was recorded
  // three seconds before it is told.
  const fix = (accuracy: number, ageMs = 0) =>
    hooks.execute('NEW_POSITION', new Position({ accuracy, latitude: 52.5, recordedTimestamp: Date.now() - ageMs }));

  // The linker searches in two phases of 9750 ms. A position at 12 000 falls into the second;
  // without a good one the search ends at 19 500, where 150 metres still pass the rough limit of
  // 2500 and 5000 do not.
  it.each([
    { what: 'a fresh, good position at once', fixes: [[0, 30, 3000]], after: 0, accuracy: 30 },
    { what: 'an older good one a moment later', fixes: [[0, 30, 10_000]], after: 100, accuracy: 30 },
    { what: 'a good one that comes late', fixes: [[12_000, 40, 0]], after: 12_000, accuracy: 40 },
    { what: 'a rough one when nothing better comes', fixes: [[15_000, 150, 0]], after: 19_500, accuracy: 150 },
    { what: 'nothing when the phone does not know', fixes: [], after: 19_500, accuracy: undefined },
    { what: 'nothing when it only guesses', fixes: [[15_000, 5000, 0]], after: 19_500, accuracy: undefined },
  ])('holds a request for its position and gives it $what', async ({ fixes, after, accuracy }) => {
    for (const [at, metres, ageMs] of fixes) setTimeout(() => fix(metres, ageMs), at);
    // Lets the positions due at 0 arrive before the request is made, without moving the clock.
    await vi.advanceTimersByTimeAsync(0);
    const request = scan();
    linker.hold(request);
    expect(request.isDelayed()).toBe(true);
    void linker.link(request);
    await vi.advanceTimersByTimeAsync(0);

    // Nothing may be sent up to 200 ms before the expected moment, for the late position at 11
    // 800. The step below then goes to 12 800.
    if (after > 200) {
      await vi.advanceTimersByTimeAsync(after - 200);
      expect(queue.syncRequest).not.toHaveBeenCalled();
    }
    await vi.advanceTimersByTimeAsync(1000);
    // The permission is answered at once, so no renewal of the hold reaches the queue and the
    // single call is the release.
    expect(queue.syncRequest).toHaveBeenCalledExactlyOnceWith(request);
    expect(request.isDelayed()).toBe(false);
    expect(request.data).toMatchObject({ tag: 1 });
    expect((request.data?.['position'] as Position | undefined)?.accuracy).toBe(accuracy);
    // The server must learn when it happened, not when the position was there.
    expect(request.options!.firstTryTimestamp).toBe(START);
  });

  // Renewals come at 19, 38, 57, 76 and 95 seconds, and the last one holds until 115. An answer
  // after 110 seconds still finds the request held, one after 130 does not.
  it.each([
    { what: 'and then finds its position', answerMs: 110_000, isHeld: true },
    { what: 'but not for ever', answerMs: 130_000, isHeld: false },
  ])('holds a request while its user is asked for the permission, $what', async ({ answerMs, isHeld }) => {
    show.mockImplementationOnce(() => new Promise((resolve) => setTimeout(() => resolve(true), answerMs)));
    const request = scan();
    linker.hold(request);
    void linker.link(request);
    let heldMs = 0;
    // Stops at the end of the hold or at the answer, whichever is first; only a request held all
    // the time gets to `answerMs`.
    for (; request.isDelayed() && heldMs < answerMs; heldMs += 500) await vi.advanceTimersByTimeAsync(500);
    expect(heldMs === answerMs).toBe(isHeld);
    if (!isHeld) return;
    // Drops the calls made by the renewals, so that the last call checked below is the release.
    queue.syncRequest.mockClear();
    fix(30);
    await vi.advanceTimersByTimeAsync(1000);
    expect(request.isDelayed()).toBe(false);
    expect(request.data).toHaveProperty('position.accuracy', 30);
    expect(queue.syncRequest).toHaveBeenLastCalledWith(request);
  });

  it.each([
    { whose: 'whose user keeps the place to himself', isAutomated: false },
    { whose: 'that the phone makes by itself, and asks nobody', isAutomated: true },
  ])('lets a request go at once $whose', async ({ isAutomated }) => {
    mayLocate = false;
    const request = scan();
    request.options!.isAutomated = isAutomated;
    linker.hold(request);
    void linker.link(request);
    await vi.advanceTimersByTimeAsync(1000);
    expect(request.isDelayed()).toBe(false);
    expect(queue.syncRequest).toHaveBeenCalledExactlyOnceWith(request);
    // An automated request only looks up whether the permission is given; the dialog is for what
    // the user does himself.
    expect(show).toHaveBeenCalledTimes(isAutomated ? 0 : 1);
  });
});
