/*
 * Plays scans through the hook NFC_SCAN and checks which calls they lead to, and in what order.
 * The scanner is reached only through the hooks, as in the app, while storage, server, screens and
 * dialogs are stubs set up anew for each test. Their calls end up in one list, `happened`, which
 * is compared as a whole, so a call too many fails a test just as a missing one does. The stubs
 * read `answer`, `screen` and `userId` when they are called: a test can change these after the
 * setup, but has to do so before it scans.
 */
import { TestBed } from '@angular/core/testing';
import { IncidentExit } from 'core/module/incident/IncidentExit';
import { BeaconDAO } from 'core/module/scannable/checkpoint/beacon/BeaconDAO';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import { KeyScanner } from 'core/module/scannable/key/KeyScanner';
import type { Scannable } from 'core/module/scannable/Scannable';
import { ScannableDAO } from 'core/module/scannable/ScannableDAO';
import { WorkTimeTrackService } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackService';
import { ZoneTimeTrackDAO } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackDAO';
import { ZoneTimeTrackService } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackService';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { ScanService } from 'core/module/scannable/ScanService';
import { ZoneService } from 'core/module/zone/ZoneService';
import { HookService } from 'core/utils/HookService';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { LogoutSyncPrompt } from 'core/utils/sync/dialog/LogoutSyncPrompt';
import { ToastService } from 'core/utils/toast/ToastService';
import { CURRENT_USER } from 'core/utils/tokens/CURRENT_USER';

/**
 * As a canceller this is a user who never aborts, so that only the scanner's own time limit can
 * end a look-up.
 */
const never = new Promise<void>(() => undefined);

// Calls and read times are collected in `happened` and `scannedAt`; `answer` plays the server, and
// it gets the canceller so that a test can stay silent until the look-up is given up.
describe('a tag that is held to the phone', () => {
  // The one checkpoint of the current site. A scan of 04A1 finds it there and skips the look-up;
  // other ids go to `answer`.
  const gate = new Tag({ id: 1, name: 'Gate', classifier: '04A1' });
  let happened: string[];
  let screen: string;
  let answer: (canceller: Promise<void>) => Promise<Scannable | undefined>;
  // One entry for each scan that is stored, undefined where the scanner passes no time because the
  // tag was found at the site.
  let scannedAt: (number | undefined)[];
  let userId: number;

  beforeEach(() => {
    // A tag that is kept for user 7 would otherwise be queued at the login of the next test and
    // show up in its list.
    localStorage.clear();
    [happened, scannedAt, screen, userId] = [[], [], 'START', 7];
    answer = () => Promise.resolve(undefined);
    // Makes a stub that writes down its name and the classifier of its argument at the moment of
    // the call: `note('scan')` with the gate gives 'scan 04A1'. An argument without a classifier,
    // such as the text of a toast, leaves just the name, hence 'toast'.
    const note =
      (what: string) =>
      (about?: unknown): Promise<void> =>
        Promise.resolve(void happened.push(`${what} ${String((about as Tag)?.classifier ?? '')}`.trim()));
    const values = new Map<unknown, object>([
      [BeaconDAO, { list: () => [] }],
      [BeaconScanner, { stopListening: () => Promise.resolve() }],
      [
        CheckPointDAO,
        {
          // Reports each scan as stored, which is why a handled tag is followed by 'toast'.
          scan: (tag: Tag, readAt?: number) => {
            scannedAt.push(readAt);
            return note('scan')(tag).then(() => ({ isStored: () => true }));
          },
        },
      ],
      [CURRENT_USER, { getCurrent: () => ({ id: userId }) }],
      [KeyDAO, { findKeyByTagId: (id: string) => (id === 'key' ? { classifier: id } : undefined) }],
      [KeyScanner, { open: note('key') }],
      [ScannableDAO, { get: (_id: string, canceller: Promise<void>) => answer(canceller) }],
      [
        WorkTimeTrackService,
        {
          // Fails in all tests, so each tag that is handled also proves that a broken work time
          // stops neither the scan nor what comes after it.
          manageByCheckPoint: () => {
            throw new Error('the clock is broken');
          },
        },
      ],
      [IncidentExit, { keep: note('draft') }],
      [ZoneTimeTrackDAO, { get: note('site time of it') }],
      [ZoneTimeTrackService, { manageByCheckPoint: note('site time') }],
      [ZoneDAO, { getCurrent: () => ({ checkpoints: [gate] }), get: () => note('site')().then(() => ({})) }],
      [ZoneService, { jumpByCheckPoint: note('jump') }],
      [AsyncActionLocker, { load: (work: (canceller: Promise<void>) => Promise<unknown>) => work(never) }],
      [
        StateService,
        {
          is: (name: string) => screen === name,
          isLoggedIn: () => screen !== 'LOGIN',
          isChildStateOf: (parent: string) => screen.startsWith(parent),
        },
      ],
      [
        PopupService,
        {
          // The parameters are written down with the key, so that a test can see whether the tag
          // id was escaped.
          create: ({ templateI18nParam }: { templateI18nParam: [string, object] }) =>
            happened.push(JSON.stringify(templateI18nParam)),
        },
      ],
      [LogoutSyncPrompt, { logout: note('logout') }],
      [ToastService, { showShortToast: note('toast'), showLongToast: (key: string) => happened.push(key) }],
    ]);
    const providers = [...values].map(([provide, useValue]) => ({ provide, useValue }));
    TestBed.configureTestingModule({ providers });
    TestBed.inject(ScanService).init();
    TestBed.inject(HookService).execute('LOGIN_COMPLETE');
  });
  afterEach(() => vi.useRealTimers());

  // Waits for the first call and then for one more timer, which lets the promise steps behind it
  // finish. A logout that is delayed by half a second takes longer, so those tests wait again. Not
  // for scans that lead to nothing: the first wait would fail.
  const hold = async (tagId: string) => {
    TestBed.inject(HookService).execute('NFC_SCAN', tagId);
    await vi.waitFor(() => expect(happened.length).toBeGreaterThan(0));
    await new Promise((resolve) => setTimeout(resolve));
  };

  it('at its site needs no server, and no clock', async () => {
    // If the server were asked all the same, this failure would lead to a queued scan and
    // SCAN_SYNC_INFO instead of the jump.
    answer = () => Promise.reject(new Error('asked for nothing'));
    await hold('04A1');
    expect(happened).toEqual(['scan 04A1', 'toast', 'jump 04A1']);
  });

  // The first two answers are about the tag itself and refuse it without a scan. The other two, a
  // server error and a lost connection, say nothing of it, so the scan is queued with no more than
  // its id.
  it.each([
    ['REQUESTED_NOT_FOUND', ['["TAG_HAS_NO_PARENT_OBJECT_INFO",{"tagId":"&lt;b&gt;"}]']],
    ['NOT_ALLOWED', ['["NFC_TAG_NOT_VISIBLE",{"tagId":"&lt;b&gt;"}]']],
    ['INTERNAL_ERROR', ['scan <b>', 'SCAN_SYNC_INFO']],
    [undefined, ['scan <b>', 'SCAN_SYNC_INFO']],
  ])('and about which the server says %s', async (stack, expected) => {
    answer = () => Promise.reject(new HTTPReject({ stack, status: stack ? 200 : -1 }));
    await hold('<b>');
    expect(happened).toEqual(expected);
  });

  it('counts, too, when the next one has taken over the wait popup', async () => {
    answer = () => Promise.reject(new HTTPReject({ status: -1 }));
    // Swallows the failure as the locker does for a look-up that was overtaken. The scanner sees
    // undefined, as for a tag nobody knows, and can tell the difference only by the failure it
    // noted itself.
    const overtaken = (work: (canceller: Promise<void>) => Promise<unknown>) => work(never).catch(() => undefined);
    vi.spyOn(TestBed.inject(AsyncActionLocker), 'load').mockImplementation(overtaken as never);
    await hold('04FF');
    expect(happened).toEqual(['scan 04FF', 'SCAN_SYNC_INFO']);
  });

  it('waits a while for a silent server, and counts from when it was read', async () => {
    // The clock stands still unless it is advanced, so `readAt` is exactly the time of the scan.
    // The 16 seconds exceed the limit of 15, at which the canceller resolves and the server's stub
    // rejects; the scan must still carry the time before the wait.
    vi.useFakeTimers();
    answer = (canceller) => canceller.then(() => Promise.reject(new HTTPReject({ status: -1 })));
    const readAt = Date.now();
    TestBed.inject(HookService).execute('NFC_SCAN', '04FF');
    await vi.advanceTimersByTimeAsync(16_000);
    expect([happened, scannedAt]).toEqual([['scan 04FF', 'SCAN_SYNC_INFO'], [readAt]]);
  });

  it('waits for the next login of the same user when the session ends before the answer', async () => {
    const hooks = TestBed.inject(HookService);
    // The session ends while the look-up is under way, so the login is another one when the answer
    // arrives. The scanner then stops without queueing or forgetting the tag, which stays on the
    // phone.
    answer = () => {
      hooks.execute('RESET_APP');
      return Promise.reject(new HTTPReject({ status: 200, sessionExpired: true, stack: 'SESSION_EXPIRED' }));
    };
    const before = Date.now();
    hooks.execute('NFC_SCAN', '04FF');
    const settled = () => new Promise((resolve) => setTimeout(resolve, 50));
    await settled();
    const after = Date.now();
    // Empties the list as it returns it, so each login answers only for the scans that came since
    // the one before.
    const scansAfterLogin = async (id: number) => {
      userId = id;
      hooks.execute('LOGIN_COMPLETE');
      await settled();
      return happened.splice(0);
    };
    // User 8 gets nothing, since tags are kept by user. User 7 gets the scan once: queueing it
    // also forgets it, so his second login finds nothing left.
    expect([happened, await scansAfterLogin(8)]).toEqual([[], []]);
    expect(await scansAfterLogin(7)).toEqual(['scan 04FF']);
    expect(await scansAfterLogin(7)).toEqual([]);
    expect(scannedAt[0]).toBeGreaterThanOrEqual(before);
    // `after` is taken some 50 ms after the scan, so a scan stamped at the later login would fail
    // here.
    expect(scannedAt[0]).toBeLessThan(after);
  });

  // A key is no checkpoint: its dialog opens and no scan is queued, although the look-up failed.
  it('opens the dialog of a known key without a connection', async () => {
    answer = () => Promise.reject(new HTTPReject({ status: -1 }));
    await hold('key');
    expect(happened).toEqual(['key key']);
  });

  it('logs out where it is meant to, and leads nowhere else', async () => {
    answer = () => Promise.resolve(new Tag({ classifier: 'exit', functions: { logout: true } }));
    await hold('exit');
    await vi.waitFor(() => expect(happened).toEqual(['scan exit', 'toast', 'CP_LOGOUT', 'logout']));
  });

  it('logs out whoever is writing an incident, which is kept before the site of the tag takes its place', async () => {
    screen = 'ZONE_INCIDENT';
    // The current site has no id, so 12 is another site and has to be loaded before the time can
    // be clocked there.
    const parent = { id: 12 };
    const exit = { classifier: 'exit', parent, functions: { logout: true }, zoneTimeTrack: { stop: true } };
    answer = () => Promise.resolve(new Tag(exit));
    await hold('exit');
    const kept = ['site time of it', 'draft', 'site'];
    const expected = ['scan exit', 'toast', ...kept, 'site time exit', 'CP_LOGOUT', 'logout'];
    await vi.waitFor(() => expect(happened).toEqual(expected));
  });

  // Without a parent the tag counts as one of the current site, as both ids are undefined. Hence
  // no 'site time of it' and no 'site' in the list.
  it('ends the time on its site before the logout, without asking the server what runs here', async () => {
    const exit = { classifier: 'exit', functions: { logout: true }, zoneTimeTrack: { stop: true } };
    answer = () => Promise.resolve(new Tag(exit));
    await hold('exit');
    await vi.waitFor(() => expect(happened).toEqual(['scan exit', 'toast', 'site time exit', 'CP_LOGOUT', 'logout']));
  });

  it.each(['LOGIN', 'ZONE_TOUR', 'ADMIN'])('is left to the screen %s', async (name) => {
    screen = name;
    TestBed.inject(HookService).execute('NFC_SCAN', '04A1');
    // Nothing is expected, so there is no call to wait for; 50 ms give a wrong one the time to
    // show.
    await new Promise((resolve) => setTimeout(resolve, 50));
    expect(happened).toEqual([]);
  });
});
