/*
 * Walks through small tours with a fake clock and checks what the guard sees and what is counted.
 * `walk` builds a tour and starts it in the real `TourService`; tags come in through the
 * `NFC_SCAN` hook, beacons and geofences straight through `handleScan`. Scanners, zones and the
 * sending of visits are stubs, while popups, screens and hooks are the real services. The tests
 * share `tourCase`, `visits` and `here`, which `walk` and `beforeEach` set anew. After each step
 * the clock has to be moved by `settled`, or promises and timers have not run yet.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import { GeoFenceScanner } from 'core/module/scannable/checkpoint/geofence/GeoFenceScanner';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { ScannableDAO } from 'core/module/scannable/ScannableDAO';
import { Form } from 'core/module/task/form/Form';
import { Job } from 'core/module/task/job/Job';
import { TaskBucket } from 'core/module/task/TaskBucket';
import { Tour } from 'core/module/task/tour/Tour';
import { TourCase } from 'core/module/task/tour/TourCase';
import { TourPoint } from 'core/module/task/tour/TourPoint';
import { TourPointCase } from 'core/module/task/tour/TourPointCase';
import { TourPointCaseDAO } from 'core/module/task/tour/TourPointCaseDAO';
import { startTours, TourService } from 'core/module/task/tour/TourService';
import { ZoneTimeTrackService } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackService';
import { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { HookService } from 'core/utils/HookService';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { Screens } from 'core/utils/navigation/Screens';
import { State, type StateName } from 'core/utils/navigation/State';
import { LocalNotificationPlugin } from 'core/utils/notifications/LocalNotificationPlugin';
import { Platform } from 'core/utils/platform/Platform';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { ToastService } from 'core/utils/toast/ToastService';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';
import { VersionService } from 'core/utils/update/VersionService';

const MINUTE = 60_000;

@Component({ template: '' })
class AnyScreen {}

/**
 * The classifier is what a scan delivers, so `scan('tag 1')` finds the checkpoint made by
 * `tag(1)`.
 */
const tag = (id: number, more?: Partial<Tag>) => new Tag({ id, classifier: `tag ${id}`, name: `Tag ${id}`, ...more });
const here = new Zone({ id: 11, name: 'Warehouse' });

describe('On tour', () => {
  let tourCase: TourCase;
  let visits: (string | undefined)[];
  let isPhoneFull: boolean;
  const lookUp = vi.fn();
  const removeFence = vi.fn(() => Promise.resolve());
  const hearBeacons = vi.fn(() => Promise.resolve());
  const watchFences = vi.fn((_fences: CircularGeoFence[], _isExpected: (fence: CircularGeoFence) => boolean) =>
    Promise.resolve(),
  );

  const run = () => service(TourService);
  // One second is enough for promises and short timers, but not for the two seconds after which a
  // walk begins to listen for beacons and geofences. Tests that need those advance by 3000.
  const settled = () => vi.advanceTimersByTimeAsync(1000);
  const popups = () => service(PopupService).open.map(({ settings }) => settings);
  const closePopups = () => service(PopupService).closeAll();
  const scan = (id: string) => service(HookService).execute('NFC_SCAN', id);
  // The clock moves before the change is awaited, because timers in it would never fire while the
  // test just waits.
  const go = async (name: StateName) => {
    const change = service(Screens).go(name, {}, { direction: 'forward', animated: false });
    await settled();
    await change;
  };

  /** Fixed points, one after the other. */
  function walk(checkpoints: CheckPoint[], more: Partial<Tour> = {}): void {
    const task = new Tour({ id: 301, name: 'Night tour', ...more });
    task.tourpoints = checkpoints.map(
      (checkpoint, index) =>
        new TourPoint({ id: index + 1, name: `Point ${index + 1}`, checkpoint, tour: task, flexibleOrder: false }),
    );
    const tourPointCases = task.tourpoints.map((tourPoint) => new TourPointCase({ tourPoint }));
    tourCase = new TourCase({ task, tourPointCases });
    here.tours = new TaskBucket({ tasks: [task], cases: [tourCase] });
    // The current walk is looked up here again when a screen of the tour opens, and it is gone
    // from here once the walk is left.
    here._cases['tourcase'] = tourCase;
    run().init(tourCase);
  }

  beforeEach(() => {
    vi.useFakeTimers();
    // Clears the recorded calls only, so an implementation given to `lookUp` outlives its test.
    vi.clearAllMocks();
    visits = [];
    isPhoneFull = false;
    const scanner = { getDependencies: () => [], notifyUser: vi.fn(), stopListening: () => Promise.resolve() };
    const beacons = { ...scanner, startListening: hearBeacons, stashState: () => Promise.resolve(false), oList: {} };
    const fences = { ...scanner, startListening: watchFences, removeFence };
    const zones = { getCurrent: () => here, update: () => Promise.resolve() };
    const tourPointCases = {
      // Changes the walk at once, as the real DAO does, because the order of the next points
      // depends on it. `isStored` reads `isPhoneFull` when it is asked, not when the visit is
      // made.
      markCaseAsVisited: (walked: TourCase, point: TourPointCase) => {
        walked.setAsVisited(point);
        visits.push(point.tourPoint?.name);
        return Promise.resolve({ isStored: () => !isPhoneFull });
      },
    };
    TestBed.configureTestingModule({
      providers: [
        ...testStorage({ user: () => ({ id: 101 }) }),
        { provide: BeaconScanner, useValue: beacons },
        { provide: ScannableDAO, useValue: { get: lookUp } },
        { provide: CURRENT_ZONE, useValue: zones },
        { provide: DeviceDAO, useValue: { getSettings: () => ({ hasFormsModule: true }) } },
        { provide: GeoFenceScanner, useValue: fences },
        { provide: TourPointCaseDAO, useValue: tourPointCases },
        { provide: ZoneDAO, useValue: zones },
      ],
    });
    // Screens that a test goes to, or that a scan may open, have to be in this list.
    const screens = ['ZONE_TOURS', 'ZONE_TOUR', 'ZONE_TOUR_JOBS', 'ZONE_TOUR_FORM', 'ZONE_TOUR_INCIDENT'] as const;
    service(Screens).register(Object.fromEntries(screens.map((name) => [name, { component: AnyScreen }])));
  });
  afterEach(() => vi.useRealTimers());

  it('a tag in the wrong order is explained, a beacon only waits for its turn', async () => {
    const beacon = new Beacon({ id: 3, classifier: 'C4:01' });
    walk([tag(1), tag(2, { name: 'x' }), beacon, tag(1)]);
    // Names come from supervisors, so the popup has to show markup in them as text.
    tourCase.task!.tourpoints[0].name = '<b>R&D</b>';
    scan('tag 2');
    await settled();
    expect(popups()[0]).toMatchObject({ subTitle: 'Point 2' });
    expect(popups()[0].template).toContain('• &lt;b&gt;R&amp;D');
    closePopups();
    run().handleScan(beacon);
    // The beacon opens no popup and is remembered as within range, with point 3 as the one it
    // waits for.
    expect([popups(), tourCase.withinRange?.tourPoint?.id]).toEqual([[], 3]);

    for (const id of ['tag 1', 'tag 1']) scan(id); // it comes again at the end
    await settled();
    // The first scan visits point 1. The second finds the same tag at point 4, which is not due
    // yet, and is explained.
    expect([visits, tourCase.withinRange, popups()[0].subTitle]).toEqual([['<b>R&D</b>'], undefined, 'Point 4']);
    closePopups();
    scan('tag 2');
    // The beacon reports twice, but the second time no point of it is left to visit, so it counts
    // once.
    for (const _time of [1, 2]) run().handleScan(beacon);
    scan('tag 1');
    await settled();
    expect(visits.slice(1)).toEqual(['Point 2', 'Point 3', 'Point 4']);
    // This one tells that the walk is over.
    expect(popups()).toHaveLength(1);
    closePopups();
    scan('tag 2');
    await settled();
    expect([visits.length, popups()[0].subTitle]).toEqual([4, 'Point 2']); // once more, for its jobs
  });

  it('the last point waits for the minimum time, also when the app has slept', async () => {
    const fence = new CircularGeoFence({ id: 2 });
    // Point 2 is the last one, so it is held back until 600 seconds are over; `forceUser` makes
    // the minimum binding.
    walk([tag(1), fence], { targetTime: { min: { sec: 600, forceUser: true, informUser: true }, max: {} } });
    scan('tag 1');
    for (const _time of [1, 2]) {
      run().handleScan(fence);
      await settled();
    }
    // The fence reported twice, yet there is one popup and no second visit.
    expect([visits, popups().length]).toEqual([['Point 1'], 1]);
    closePopups();
    run().handleScan(fence);
    expect(popups()).toEqual([]); // a geofence tells it once
    // Moves the time without firing timers, as on a phone that slept. Ten minutes are the 600
    // seconds of the tour, so the check has to compare times and not count ticks.
    vi.setSystemTime(Date.now() + 10 * MINUTE);
    run().handleScan(fence);
    await settled();
    expect(visits).toEqual(['Point 1', 'Point 2']);
    expect(removeFence).toHaveBeenCalledWith(fence);
    expect(popups()).toHaveLength(1);
  });

  it('a walk that was too short is warned about first; its end is told once, and it can no longer be resumed', async () => {
    // A failing time clock must not keep the visit from being counted or the walk from ending.
    const clock = vi.spyOn(service(ZoneTimeTrackService), 'manageByCheckPoint').mockImplementation(() => {
      throw new Error('zone not set');
    });
    // Without `forceUser` the minimum only warns, so the single point is visited and the walk
    // ends.
    walk([tag(1)], { targetTime: { min: { sec: 600, informUser: true }, max: {} } });
    const heard = vi.fn();
    // Set after `walk`, since a reset of the service clears the listener.
    run().fnCtrlScanListener = heard;
    scan('tag 1');
    await settled();
    expect(clock).toHaveBeenCalled();
    expect(heard).toHaveBeenCalledWith(tourCase.tourPointCases![0]);
    expect(here.tours!.cases).toEqual([]);
    // The minimum is shown in minutes: 600 seconds are 10.
    expect(popups()[0].template).toContain('10');
    closePopups();
    await settled();
    // Closing the warning makes room for the message about the end.
    expect(popups()).toHaveLength(1);
    closePopups();
    scan('tag 1');
    await settled();
    expect(popups()[0].subTitle).toBe('Point 1');
  });

  it('the gate where it also ends does not keep the yard from being visited', async () => {
    const [gate, yard] = [new CircularGeoFence({ id: 1 }), new CircularGeoFence({ id: 2 })];
    walk([gate, yard, gate]);
    // Goes past the two seconds before the fences are watched.
    await vi.advanceTimersByTimeAsync(3000);
    const [fences, isExpected] = watchFences.mock.lastCall!;
    // Three points but two fences: the gate is one object and is watched once.
    expect(fences).toEqual([gate, yard]);
    // `isExpected` looks at the next open point of a fence. For the gate that is point 1, which is
    // due; the yard has to wait.
    expect(fences.map(isExpected)).toEqual([true, false]);
    run().handleScan(gate);
    // Now the gate's next point is 3, behind the yard, so the two answers swap.
    expect(fences.map(isExpected)).toEqual([false, true]);
  });

  it('a scan is told when the phone has it for good', async () => {
    const told = vi.spyOn(service(ToastService), 'showLongToast');
    walk([tag(1), tag(2)]);
    isPhoneFull = true;
    scan('tag 1');
    await settled();
    // The visit counts, but nothing is confirmed while the ticket says it is not stored.
    expect([visits, told.mock.calls]).toEqual([['Point 1'], []]);
    isPhoneFull = false;
    scan('tag 2');
    // The toast cannot come in the same step, since the ticket arrives through a promise.
    expect(told).not.toHaveBeenCalled();
    await settled();
    expect(told).toHaveBeenCalledWith('CHECKPOINT_SCANNED_DETAILED', expect.anything());
  });

  it('a geofence that is visited while another app is in front is told, also when this one has come to the front', async () => {
    Object.assign(service(Platform), { isBrowser: false });
    service(VersionService).baseVersion = '9.0.5';
    const show = vi.spyOn(service(LocalNotificationPlugin), 'localNotification').mockResolvedValue();
    const { view } = service(HardwareStatus);
    // The stub brings the app to the front in the middle of the visit. The notification must
    // therefore rest on what was true before it.
    service(GeoFenceScanner).notifyUser = () => void (view.active = true);
    const fence = new CircularGeoFence({ id: 1 });
    walk([fence, tag(2)]);
    view.active = false;
    run().handleScan(fence);
    await settled();
    // One of the two points is visited, hence 1/2.
    expect(show).toHaveBeenCalledExactlyOnceWith('1/2 - GPS checkpoint visited', expect.anything());
  });

  it.each([
    { failure: new HTTPReject({ status: -1 }), text: 'Internet' },
    { failure: new HTTPReject({ status: -1 }), text: 'Internet', isSilent: true },
    { failure: undefined, text: 'unknown' },
  ])('a tag of another world is explained', async ({ failure, text, isSilent }) => {
    walk([tag(1)]);
    lookUp.mockImplementation(async (_id: string, canceller: Promise<void>) => {
      // The silent lookup gives no answer until the service itself cancels it.
      if (isSilent) await canceller;
      return Promise.reject(failure);
    });
    scan('tag 99');
    await settled();
    // Time for the service to lose patience and cancel the lookup.
    if (isSilent) await vi.advanceTimersByTimeAsync(5000);
    expect([lookUp.mock.lastCall![0], popups()[0].template]).toEqual(['tag 99', expect.stringContaining(text)]);
    closePopups();
    scan('tag 99');
    // Ends the walk while the tag is still being looked up.
    run().reset();
    await settled();
    expect(popups()).toEqual([]); // nobody waits for the answer any more
  });

  it('jobs open at their checkpoint, but never while somebody is writing', async () => {
    const form = new Job({ id: 1, name: 'Form', form: new Form({ id: 7 }) });
    const jobs = (...tasks: Job[]) => new TaskBucket({ tasks });
    walk([
      tag(1, { jobs: jobs(form) }),
      tag(2, { jobs: jobs(form, new Job({ id: 2 })) }),
      tag(3, { jobs: jobs(form) }),
    ]);
    const screen = () => service(Screens).current?.name;
    await go('ZONE_TOUR');
    scan('tag 1');
    await settled();
    expect(screen()).toBe(State.ZONE_TOUR_FORM);
    expect(service(Screens).params).toMatchObject({ zoneId: 11, tourId: 301, formId: 7, job: form });
    scan('tag 2');
    await settled();
    // The visit of point 2 counts, but the open form stays in front.
    expect([screen(), visits.length]).toEqual([State.ZONE_TOUR_FORM, 2]);
    await go('ZONE_TOUR');
    // Point 2 is visited already; scanning it again from the tour screen opens its jobs.
    scan('tag 2');
    await settled();
    expect(screen()).toBe(State.ZONE_TOUR_JOBS);
    await go('ZONE_TOUR_INCIDENT');
    scan('tag 3');
    await settled();
    // An incident being written is left alone in the same way, and point 3 counts all the same.
    expect([screen(), visits.length]).toEqual([State.ZONE_TOUR_INCIDENT, 3]);
  });

  it('the walk lives as long as its screens, also when the app comes back on the incident of a tour', async () => {
    const beacon = new Beacon({ id: 2, classifier: 'C4:01' });
    walk([tag(1), beacon]);
    // Undoes the start made by `walk`, so that only the change of screen can bring the walk back.
    // The hooks are registered afterwards and do not hear this exit.
    run().reset();
    const told: string[] = [];
    for (const hook of ['TOUR_ENTER', 'TOUR_EXIT']) service(HookService).register(hook, () => told.push(hook));
    startTours();
    await go('ZONE_TOUR_INCIDENT');
    expect([run().oTourCase, run().oZone]).toEqual([tourCase, here]);
    await vi.advanceTimersByTimeAsync(3000);
    expect(hearBeacons).toHaveBeenCalledWith({ beacons: [beacon], isLocal: true });
    await go('ZONE_TOUR');
    // The list of tours is not a screen of the walk, so going there ends it and forgets the
    // current case.
    await go('ZONE_TOURS');
    expect([run().oTourCase, here._cases['tourcase']]).toEqual([undefined, undefined]);
    // The hook for tags went with the walk, so the scan reaches nobody.
    scan('tag 1');
    expect(visits).toEqual([]);
    service(HookService).execute('RESET_APP');
    // Moving between screens of the walk did not enter it twice, and resetting the app without a
    // walk sends no second exit.
    expect(told).toEqual(['TOUR_ENTER', 'TOUR_EXIT']);
  });
});
