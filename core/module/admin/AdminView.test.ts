/*
 * Opens the administration for a user with chosen rights and drives its two guarded actions, the
 * time clock switch and the way to the tours. Popups are replaced by a fake that notes the title
 * of each question and takes the reply from a prepared list. What counts is the stored switch, the
 * view's own copy of it, the number of questions, and whether a logout or a change of screen
 * followed.
 */
import { TestBed } from '@angular/core/testing';
import { AdminView } from 'core/module/admin/AdminView';
import { TimeClockStorage } from 'core/module/timeclock/TimeClockStorage';
import { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import type { PopupSettings } from 'core/utils/popup/PopupSettings';
import { service } from 'core/utils/service';
import { LogoutSyncPrompt } from 'core/utils/sync/dialog/LogoutSyncPrompt';
import { ToastService } from 'core/utils/toast/ToastService';

describe('The administration', () => {
  const logout = vi.fn();
  const go = vi.fn();
  let asked: unknown[];
  // Used up from the front, one reply per popup; once it is empty a popup resolves with undefined,
  // which the view takes for a no.
  let answers: boolean[];

  function open(rights: Partial<User['permissions']>, isTimeClock = false): AdminView {
    const user = new User({ id: 1, permissions: { ...new User().permissions!, ...rights } });
    // Serves for alerts and for questions, so a missing right turns up in the same list as a
    // prompt.
    const ask = ({ titleI18n }: PopupSettings) => {
      asked.push(titleI18n);
      return Promise.resolve(answers.shift());
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: UserDAO, useValue: { getCurrent: () => user } },
        { provide: PopupService, useValue: { create: ask, confirm: ask } },
        { provide: LogoutSyncPrompt, useValue: { logout } },
        { provide: StateService, useValue: { go } },
        { provide: ToastService, useValue: { showShortToast: vi.fn() } },
      ],
    });
    // Must be stored before the component is created, because the view reads the switch while its
    // fields are set up.
    service(TimeClockStorage).set(isTimeClock);
    return TestBed.createComponent(AdminView).componentInstance;
  }

  beforeEach(() => {
    vi.clearAllMocks();
    [asked, answers] = [[], []];
  });
  afterEach(() => localStorage.clear());

  it.each([
    { isOn: false, says: [false], becomes: false, logsOut: 0 },
    { isOn: false, says: [true, false], becomes: true, logsOut: 0 },
    { isOn: false, says: [true, true], becomes: true, logsOut: 1 },
    { isOn: true, says: [false], becomes: true, logsOut: 0 },
    { isOn: true, says: [true], becomes: false, logsOut: 0 },
  ])('makes a time clock of the phone: from $isOn by $says to $becomes', async ({ isOn, says, becomes, logsOut }) => {
    const view = open({ admin: true }, isOn);
    answers = [...says];
    await view.openTimeClock();
    // The number of questions has to equal the number of replies: with [true, true] the second
    // question must come, with a first reply of false it must not.
    expect([
      service(TimeClockStorage).isEnabled(),
      view.timeClockEnabled,
      asked.length,
      logout.mock.calls.length,
    ]).toEqual([becomes, becomes, says.length, logsOut]);
  });

  it('lets nobody change tours without the right to', () => {
    open({ admin: true }).openTourEdit();
    expect([asked, go.mock.calls]).toEqual([['TOUR_EDIT_PERMISSIONS_MISSING'], []]);
    // A TestBed that has already created something refuses a new configuration, so the second user
    // needs a reset.
    TestBed.resetTestingModule();
    open({ admin: true, adminEditTours: true }).openTourEdit();
    expect(go).toHaveBeenCalledExactlyOnceWith('ADMIN_TOURS_ZONES');
  });
});
