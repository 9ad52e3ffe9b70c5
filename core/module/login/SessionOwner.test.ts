/*
 * Runs the real SessionOwner against the real popup service, with the loader, login state, toasts
 * and user faked. Time is faked as well, because the code under test waits for the restore and
 * asks again after a pause. The loader's flag is switched by hand to end the restore, and the
 * tests then read which popups are open.
 */
import { TestBed } from '@angular/core/testing';
import { SessionOwner } from 'core/module/login/SessionOwner';
import { UserDAO } from 'core/module/user/UserDAO';
import { HookService } from 'core/utils/HookService';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';
import { SessionLoader } from 'core/utils/storage/session/SessionLoader';
import { ToastService } from 'core/utils/toast/ToastService';

describe('Whoever holds her card to a phone that restores a session', () => {
  const restore = { loading: true };

  beforeEach(() => {
    vi.useFakeTimers();
    restore.loading = true;
    TestBed.configureTestingModule({
      providers: [
        { provide: SessionLoader, useValue: restore },
        { provide: StateService, useValue: { isLoggedIn: () => true } },
        { provide: ToastService, useValue: { showLongToast: vi.fn() } },
        { provide: UserDAO, useValue: { getCurrent: () => ({ firstName: 'Jonas', lastName: 'Brandt' }) } },
      ],
    });
  });
  afterEach(() => vi.useRealTimers());

  // Not awaited, since the promise settles with the user's answer and the test would hang here.
  const ask = (title: string, priority: number) =>
    void service(PopupService).create({ title, isAlert: true, priority });
  // The owner's popup is recognised by the name in its template; others are listed by title, which
  // gives short lists to compare.
  const shown = () =>
    service(PopupService).open.map(
      ({ settings }) => /Jonas Brandt/.exec(settings.template ?? '')?.[0] ?? settings.title,
    );
  const confirm = () => {
    const [popup] = service(PopupService).open;
    popup.tap(popup.buttons[0], new Event('click'));
  };

  it('hears once whose it is, however often she does so, and before the question about his tour', async () => {
    const { LOW_MEDIUM } = service(PopupService).PRIORITY;
    // The first call sets the flag that makes the second and third return early, so one
    // confirmation is enough later.
    for (let reading = 0; reading < 3; reading++) void service(SessionOwner).tell();
    ask('Tour', LOW_MEDIUM);
    restore.loading = false;
    await vi.advanceTimersByTimeAsync(1000);
    ask('Tour', LOW_MEDIUM);
    expect(shown()).toEqual(['Jonas Brandt']);
    confirm();
    // Well over the pause of 1000 ms, so a loop that was still running would have shown its popup
    // again.
    await vi.advanceTimersByTimeAsync(5000);
    expect(shown()).toEqual([]);
  });

  it('hears it after an alarm, too, but not once the session has ended', async () => {
    const { HIGH } = service(PopupService).PRIORITY;
    restore.loading = false;
    void service(SessionOwner).tell();
    await vi.advanceTimersByTimeAsync(1000);
    // The alarm closes the owner's popup unconfirmed, which the loop takes as not read and tries
    // again.
    ask('Alarm', HIGH);
    await vi.advanceTimersByTimeAsync(5000);
    expect(shown()).toEqual(['Alarm']);
    confirm();
    await vi.advanceTimersByTimeAsync(1000);
    expect(shown()).toEqual(['Jonas Brandt']);

    // The reset ends the login the loop compares with, so five further seconds bring no new
    // question.
    service(HookService).execute('RESET_APP');
    await vi.advanceTimersByTimeAsync(5000);
    expect(shown()).toEqual([]);
  });
});
