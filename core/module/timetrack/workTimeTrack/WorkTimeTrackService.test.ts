/*
 * Checks how the work time is clocked at checkpoints, shown in the header bar and offered after
 * the login. The real service and DAO run against a broker, dialog, toasts and vibration that
 * merely write to one log, so a test compares what happened and in which order. Fake timers move
 * the clock, and the setup gives each test a new user, an empty log and freshly registered hooks.
 */
import { TestBed } from '@angular/core/testing';
import { HeaderService } from 'core/module/header/HeaderService';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { WorkTimeTrackModal } from 'core/module/timetrack/workTimeTrack/ui/WorkTimeTrackModal';
import { WorkTimeTrackBroker } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackBroker';
import { startWorkTime, WorkTimeTrackService } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackService';
import { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import { HookService } from 'core/utils/HookService';
import { NFCService } from 'core/utils/nfc/NFCService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';
import { ToastService } from 'core/utils/toast/ToastService';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const SWITCH = new Tag({ workTimeTrack: { start: true, stop: true } });

describe('The work time goes by itself', () => {
  let user: User | undefined;
  let isShiftDue: boolean;
  let happened: string[];
  let isStored: boolean;

  beforeEach(() => {
    vi.useFakeTimers({ now: new Date('2026-03-02T08:00:00Z') });
    [user, isShiftDue, happened, isStored] = [new User({ id: 1 }), false, [], true];
    // Logs the first argument only: 'start undefined' because the service passes no canceller,
    // 'dialog true' because the modal is told that the start is safe. The answer looks up isStored
    // when it is asked, so a test can still change it after the setup.
    const note = (what: string) => (about?: unknown) => {
      happened.push(`${what} ${String(about)}`);
      return Promise.resolve({ isStored: () => isStored });
    };
    const values = new Map<unknown, object>([
      [ShiftDAO, { getNext: () => [{ canBeStarted: isShiftDue }], updateCases: () => undefined }],
      [ToastService, { showLongToast: note('toast') }],
      [UserDAO, { getCurrent: () => user, update: () => Promise.resolve() }],
      [VibrationService, { short: () => happened.push('vibration') }],
      [WorkTimeTrackBroker, { start: note('start'), stop: note('stop') }],
      [WorkTimeTrackModal, { open: note('dialog') }],
    ]);
    TestBed.configureTestingModule({ providers: [...values].map(([provide, useValue]) => ({ provide, useValue })) });
    startWorkTime();
  });

  afterEach(() => vi.useRealTimers());

  const hook = (name: string) => service(HookService).execute(name);
  const bar = () => service(HeaderService).entries.map(({ pill, notification }) => [pill, notification?.icon]);
  // Empties the log first, so the result holds this scan alone. Advancing by 0 ms lets the pending
  // promises run; without it the dialog, toast or summary that follows the awaited request would
  // be missing.
  const scan = async (tag = SWITCH) => {
    happened = [];
    service(WorkTimeTrackService).manageByCheckPoint(tag);
    await vi.advanceTimersByTimeAsync(0);
    return happened;
  };

  it('at a checkpoint, and stands in the bar of whoever may not clock by hand only while it runs', async () => {
    hook('LOGIN_COMPLETE');
    expect(bar()).toEqual([]);
    // A tag that can only stop does nothing while no work time runs, and below, one that can only
    // start does nothing while one does.
    expect(await scan(new Tag({ workTimeTrack: { stop: true } }))).toEqual([]);
    expect(await scan()).toEqual(['start undefined', 'vibration', 'dialog true']);
    expect(await scan(new Tag({ workTimeTrack: { start: true } }))).toEqual([]);
    vi.advanceTimersByTime(65 * MINUTE);
    hook('TICK');
    expect(bar()).toEqual([['01:05', undefined]]);

    // No TICK follows, so the header has last computed 65 minutes. The summary still has to say 65
    // + 5 = 70, because stopAtCheckPoint updates the duration itself.
    vi.advanceTimersByTime(5 * MINUTE); // in a pocket
    expect(await scan()).toEqual(['stop undefined', 'vibration']);
    const [summary] = service(PopupService).open;
    expect(summary.p).toMatchObject({ durationWithoutBreaks: 70 * MINUTE });
    expect(bar()).toEqual([]);
    // This scan starts again, and a start closes the summary of the stop before.
    await scan();
    expect(service(PopupService).open).toEqual([]);
    // Without a user manageByCheckPoint throws at once, which the async scan turns into a
    // rejection.
    user = undefined;
    await expect(scan()).rejects.toThrow();
  });

  it('and only once while the phone lies on the tag', async () => {
    const [nfc, hooks] = [service(NFCService), service(HookService)];
    const lyingOn = new Tag({ classifier: '04A1', workTimeTrack: { start: true, stop: true } });
    // A reading by the NFC reader, as opposed to scan(), which only hands a checkpoint to the
    // service.
    const read = (afterMs: number) => {
      vi.advanceTimersByTime(afterMs);
      nfc.onTagScanned('04A1');
    };
    const clockAfter = async (ms: number) => {
      read(ms);
      return (await scan(lyingOn))[0];
    };
    expect(await clockAfter(0)).toBe('start undefined');
    expect(await clockAfter(2500)).toBeUndefined();
    // Readings that are refused count as well: the tag has been there for 10 × 2.5 s = 25 s, and
    // the next reading 9 s later is still a repetition. After 11 s without one it is a new scan.
    const allow = nfc.refuse('NFC_LOCKED_DUE_TO_OPEN_FORM');
    for (let times = 0; times < 10; times++) read(2500);
    allow();
    expect(await clockAfter(9000)).toBeUndefined();
    expect((await scan())[0]).toBe('stop undefined'); // another tag
    expect(await clockAfter(11_000)).toBe('start undefined');
    // No reading comes before this scan, so it is no repetition, although the tag is the same. The
    // reading right after it counts, too.
    vi.advanceTimersByTime(HOUR);
    expect((await scan(lyingOn))[0]).toBe('stop undefined'); // on tour, by a photo of the place
    expect(await clockAfter(0)).toBe('start undefined');
    // The reset forgets the last reading; otherwise 2.5 s would be a repetition. The user here
    // stays the same and his time is running, hence a stop.
    hooks.execute('RESET_APP');
    expect(await clockAfter(2500)).toBe('stop undefined'); // of the next login
  });

  it('and is only told of in a few words where the guard is logged out', async () => {
    // With the logout function a toast replaces both the dialog and the summary.
    const exit = new Tag({ workTimeTrack: { start: true, stop: true }, functions: { logout: true } });
    expect(await scan(exit)).toEqual(['start undefined', 'vibration', 'toast WORK_TIME_TRACKING_ACTIVATED']);
    expect(await scan(exit)).toEqual(['stop undefined', 'vibration', 'toast WORK_TIME_TRACKING_DEACTIVATED']);
  });

  it('and what else the scan tells stays to be read', async () => {
    const popups = service(PopupService);
    const open = () => popups.open.map(({ settings }) => settings.title);
    void popups.create({ isAlert: true, title: 'Old news' });
    for (const expected of [['Tour'], ['Tour', expect.stringContaining('stopped')]]) {
      service(WorkTimeTrackService).manageByCheckPoint(SWITCH);
      // Created in the same run as the scan, before its request is answered. The start has closed
      // 'Old news' by then, so 'Tour' stays; in the second round the summary of the stop joins it
      // instead of replacing it.
      void popups.create({ isAlert: true, title: 'Tour' });
      await vi.advanceTimersByTimeAsync(0);
      expect(open()).toEqual(expected);
    }
  });

  it('and nobody reads that it has when only the running app knows of it, on a full phone', async () => {
    // The guard still feels the vibration, but the dialog gets false and the stop shows no
    // summary.
    isStored = false;
    expect(await scan()).toEqual(['start undefined', 'vibration', 'dialog false']);
    expect(await scan()).toEqual(['stop undefined', 'vibration']);
    expect(service(PopupService).open).toEqual([]);
  });

  // The columns are: shift due, may clock by hand, works already, expected log. It is 'dialog
  // undefined' since the offer opens the dialog without an argument, so no checkpoint is
  // mentioned.
  it.each([
    ['when a shift is due', true, true, false, ['dialog undefined']],
    ['but not before', false, true, false, []],
    ['nor when he works already', true, true, true, []],
    ['nor to whom a checkpoint does it', true, false, false, []],
  ])('or is offered after the login, %s', (_when, isDue, mayClock, isWorking, expected) => {
    isShiftDue = isDue;
    user!.permissions!.workTimeTrack = mayClock;
    if (isWorking) user!.timeTrack = new WorkTimeTrack();
    hook('LOGIN_COMPLETE');
    expect(happened).toEqual(expected);
    expect(bar()).toHaveLength(mayClock ? 1 : 0);
    hook('RESET_APP');
    expect(bar()).toEqual([]);
  });
});
