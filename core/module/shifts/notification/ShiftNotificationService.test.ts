/*
 * Drives the notification service through its two hooks, a login and an incoming push message, and
 * records what reaches the modals, the phone's own notifications and the vibration. The DAOs,
 * modals and navigation are stubs, while the hooks, the stored receiver and the screen state are
 * real. The variables user and isAtWork stand for the login and for being past the start state,
 * and fake timers decide how old a held message is.
 */
import { TestBed } from '@angular/core/testing';
import { AbsenceDAO } from 'core/module/absences/AbsenceDAO';
import { AbsenceMapper } from 'core/module/absences/AbsenceMapper';
import { AbsenceNotificationModal } from 'core/module/absences/notification/AbsenceNotificationModal';
import type { PushNotice } from 'core/module/shifts/notification/PushNotice';
import { startShiftNotices } from 'core/module/shifts/notification/ShiftNotificationService';
import { ShiftNotificationModal } from 'core/module/shifts/notification/ShiftNotificationModal';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import { HookService } from 'core/utils/HookService';
import { StateService } from 'core/utils/navigation/StateService';
import { NotificationService } from 'core/utils/notifications/NotificationService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { service } from 'core/utils/service';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';

const publisher = { id: 102, firstName: 'Katrin', lastName: 'Vogel', username: 'supervisor' };
const day = { start: '2027-03-01T07:00:00', end: '2027-03-01T15:00:00' };
const absence = {
  id: 7,
  whole_day: false,
  status: 'APPROVED',
  approved_at: day.start,
  type: { id: 971, name: 'Leave' },
  ...day,
};

describe('A push message about shifts and absences', () => {
  // Users 101 and 103 have the roster module, 105 has not. So a login of the first two makes the
  // phone theirs, and one of the third leaves the receiver as it was.
  const [guard, colleague, driver] = [101, 103, 105].map((id) => new User({ id, modules: { roster: id !== 105 } }));
  let user: User | undefined;
  let isAtWork: boolean;
  const shown: [subject: string, ids: unknown[], publisher: string][] = [];
  const subjects = () => shown.map(([subject]) => subject);
  const local = vi.fn(() => Promise.resolve());
  const vibrate = vi.fn();
  // The reload fails in each test, so a notice has to appear without a fresh list.
  const refresh = vi.fn(() => Promise.reject(new Error('no connection')));

  // Both variables are set before the hook runs, because the replay of a held message looks at
  // them right then.
  const logIn = (who: User) => {
    user = who;
    isAtWork = true;
    service(HookService).execute('LOGIN_COMPLETE');
  };
  const receive = async (data: PushNotice['data']) => {
    const notice: PushNotice = { data: { publisher, ...data }, gcm: { title: 'Roster', body: 'News' } };
    service(HookService).execute('REMOTE_NOTIFICATION', notice);
    // Lets the pending promises of the service run without moving the clock.
    await vi.advanceTimersByTimeAsync(0);
  };

  beforeEach(() => {
    vi.useFakeTimers();
    // The receiver's id outlives a test in local storage and would decide who sees the next
    // message.
    localStorage.clear();
    shown.length = 0;
    user = undefined;
    vi.clearAllMocks();
    // Both modals write to the same array, so it also shows the order between absences and shifts.
    const show = (subject: string, entries: { id?: number }[], name: string) =>
      shown.push([subject, entries.map(({ id }) => id), name]);
    TestBed.configureTestingModule({
      providers: [
        { provide: AbsenceDAO, useFactory: () => ({ map: (record: never) => service(AbsenceMapper).map(record) }) },
        { provide: AbsenceNotificationModal, useValue: { show } },
        { provide: NotificationService, useValue: { show: local, CHANNEL: {} } },
        { provide: ShiftDAO, useValue: { fetchShiftCases: refresh, mapCase: ({ id }: { id: number }) => ({ id }) } },
        { provide: ShiftNotificationModal, useValue: { show } },
        { provide: StateService, useValue: { isLoggedIn: () => !!user, isChildStateOf: () => isAtWork } },
        { provide: UserDAO, useValue: { getCurrent: () => user } },
        { provide: VibrationService, useValue: { vibrate } },
      ],
    });
    // The hooks have to be registered before the login, which stores 101 as the receiver.
    startShiftNotices();
    logIn(guard);
  });

  afterEach(() => vi.useRealTimers());

  it('is shown with what it is about, and open screens load it', async () => {
    const update = vi.fn();
    service(HookService).register('absences-update', update);
    await receive({ subject: 'HAS_CREATED_ABSENCE_FOR_YOU_SHORT', absence });
    const [one, two] = [1, 2].map((id) => ({ id, ...day }));
    await receive({ subject: 'SHIFT_WAS_ASSIGNED_SHORT', shiftCases: [one, two] });
    // The single shift wins over the list of two, hence the lone id 2 below.
    await receive({ subject: 'SHIFT_SWAP_CREATED', shiftCases: [one, two], shiftCase: two });
    // Carries neither an absence nor shifts and is dropped without a modal or a vibration.
    await receive({ subject: 'MEMO' });
    // The subjects have lost _SHORT, and that of the absence also _FOR_YOU.
    expect(shown).toEqual([
      ['HAS_CREATED_ABSENCE', [7], 'Katrin Vogel'],
      ['SHIFT_WAS_ASSIGNED', [1, 2], 'Katrin Vogel'],
      ['SHIFT_SWAP_CREATED', [2], 'Katrin Vogel'],
    ]);
    // One absence tells the open screens, two messages about shifts reload the list, and each of
    // the three shown ones vibrates.
    expect([update, refresh, vibrate].map(({ mock }) => mock.calls.length)).toEqual([1, 2, 3]);
  });

  it('waits until the guard looks at the app', async () => {
    const { view } = service(HardwareStatus);
    view.active = false;
    await receive({ subject: 'FIRST', absence });
    await receive({ subject: 'SECOND', absence });
    // The receiver is at work, so both messages wait for the screen one by one. Neither goes into
    // the single held place, where the second would push out the first.
    expect(shown).toEqual([]);
    view.active = true;
    service(HookService).execute('APP_RESUMED');
    await vi.advanceTimersByTimeAsync(0);
    expect(subjects()).toEqual(['FIRST', 'SECOND']);
  });

  // The limit itself is already too late: 119,999 ms is shown, 120,000 ms is not. The colleague
  // logs in after one second but is not the receiver. Of two messages just the second can appear,
  // as only the newest is held.
  it.each([
    [119_999, guard, ['SECOND']],
    [120_000, guard, []],
    [1000, colleague, []],
  ])('that came %i ms before a login is shown to its receiver only', async (ms, next, expected) => {
    user = undefined;
    isAtWork = false;
    await receive({ subject: 'FIRST', absence });
    await receive({ subject: 'SECOND', absence });
    // With nobody logged in, each message vibrates and goes to the phone's own notifications, even
    // though the second replaces the first as the held one.
    expect([local, vibrate].map(({ mock }) => mock.calls.length)).toEqual([2, 2]);
    vi.advanceTimersByTime(ms);
    logIn(next);
    // The first login has emptied the held place, so a second one must not show the message again.
    logIn(next);
    expect(subjects()).toEqual(expected);
  });

  it('does not lead a lone worker past the test of his alarm', async () => {
    isAtWork = false;
    await receive({ subject: 'FIRST', absence });
    // Five times the usual limit. For a receiver who is logged in already, the time of arrival is
    // set to Infinity, so the age comes out as minus Infinity and stays below the limit.
    vi.advanceTimersByTime(600_000); // the test takes its time
    expect(subjects()).toEqual([]);
    logIn(guard);
    expect(subjects()).toEqual(['FIRST']);
  });

  it('is not shown to a colleague without shifts, who leaves the phone to its receiver', async () => {
    logIn(driver);
    await receive({ subject: 'HIS', absence });
    // Somebody is logged in, so the message is held in silence. It is still marked for 101, the
    // last user with shifts.
    expect([shown, local.mock.calls, vibrate.mock.calls]).toEqual([[], [], []]);
    logIn(guard);
    expect(subjects()).toEqual(['HIS']);
    // This login stores 103 as the receiver, so the next message is hers and is shown at once.
    logIn(colleague);
    await receive({ subject: 'HERS', absence });
    expect(subjects()).toEqual(['HIS', 'HERS']);
  });
});
