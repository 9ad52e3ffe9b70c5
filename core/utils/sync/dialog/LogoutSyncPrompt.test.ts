/*
 * Runs the logout against a faked queue, server call and navigation, with fake timers in place of
 * real waiting. The popups, the hooks and the prompt itself are the real services, so the tests
 * steer through them: they drain the queue, answer the logout, close popups or end the session by
 * RESET_APP. Whether the user is out is read from the navigation. The times that are advanced
 * follow the constants of the prompt, such as 1500 ms of silence and 5000 ms until the next
 * logout.
 */
import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { Observer } from 'core/utils/model/Observer';
import { Progress } from 'core/utils/model/Progress';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { LogoutSyncPrompt } from 'core/utils/sync/dialog/LogoutSyncPrompt';
import { SyncPromptView } from 'core/utils/sync/dialog/SyncPromptView';
import { SyncService } from 'core/utils/sync/SyncService';
import { ToastService } from 'core/utils/toast/ToastService';
import { DEVICE_SETTINGS } from 'core/utils/tokens/DEVICE_SETTINGS';
import { USER_LOGOUT } from 'core/utils/tokens/USER_LOGOUT';

const ACCEPTED = { status: 100, error: { code: null } };

describe('LogoutSyncPrompt', () => {
  let prompt: LogoutSyncPrompt;
  let popups: PopupService;
  let hooks: HookService;
  let tilAlarmInMs: number | undefined;
  let waiting: number;
  let observer: Observer | undefined;
  let answerLogout: (reply: unknown) => void;
  const logout = vi.fn();
  const go = vi.fn();

  // Holds a single observer. startSyncing notifies it at once, so the prompt looks at the progress
  // right away and, with two requests waiting, goes on waiting.
  const queue = {
    addObserver: (added: Observer) => (observer = added),
    removeObserver: () => (observer = undefined),
    startSyncing: () => observer?.notify?.(),
    getProgressWithMinPriority: () => new Progress({ total: waiting }),
    countWaiting: () => waiting,
    forceRequestSync: vi.fn(() => Promise.resolve()),
  };

  beforeEach(() => {
    vi.useFakeTimers();
    [tilAlarmInMs, waiting, observer] = [undefined, 2, undefined];
    go.mockReset().mockResolvedValue(undefined);
    logout.mockReset().mockImplementation(() => {
      // Each call replaces the resolver, so answerLogout answers the latest logout and no earlier
      // one.
      const onSync = new Promise((resolve) => (answerLogout = resolve));
      return Promise.resolve({ onSync });
    });
    // getSettings reads tilAlarmInMs at the time of the call, so a test can still set the alarm
    // after this setup.
    TestBed.configureTestingModule({
      providers: [
        { provide: AnimationService, useValue: { startTransition: vi.fn(), stopTransition: vi.fn() } },
        {
          provide: DEVICE_SETTINGS,
          useValue: { getSettings: () => ({ alarmprofile: { timeAlarm: { tilAlarmInMs } } }) },
        },
        { provide: StateService, useValue: { go, STATE: { LOGIN: 'LOGIN' } } },
        { provide: SyncService, useValue: queue },
        { provide: ToastService, useValue: { showLongToast: vi.fn() } },
        { provide: TokenSessionStorage, useValue: { unset: () => Promise.resolve() } },
        { provide: USER_LOGOUT, useValue: { logout } },
      ],
    });
    prompt = TestBed.inject(LogoutSyncPrompt);
    popups = TestBed.inject(PopupService);
    hooks = TestBed.inject(HookService);
  });

  afterEach(() => vi.useRealTimers());

  // The prompt looks at the progress only when it is notified, so changing the number alone would
  // not end its wait.
  function drain(): void {
    waiting = 0;
    observer?.notify?.();
  }

  // Navigation comes in the finally block of logout, after all waiting.
  const isOut = () => go.mock.calls.length > 0;

  it('is silent when the queue is through in a moment', async () => {
    void prompt.logout();
    // Still within the 1500 ms of silence, so draining now ends the wait before a prompt is
    // created.
    await vi.advanceTimersByTimeAsync(1000);
    expect(isOut()).toBe(false);
    drain();
    await vi.advanceTimersByTimeAsync(0);
    expect(isOut()).toBe(true);
    expect(popups.open).toHaveLength(0);
  });

  it('shows what waits, and lets the user go without', async () => {
    void prompt.logout();
    await vi.advanceTimersByTimeAsync(1500);
    const [popup] = popups.open;
    expect((popup.p as SyncPromptView).forceUserToSync).toBe(false);
    // Without a time alarm the closed prompt ends the wait, though two requests are still queued.
    popup.close();
    await vi.advanceTimersByTimeAsync(0);
    expect(isOut()).toBe(true);
  });

  it('keeps who has a time alarm until the server has taken the logout', async () => {
    tilAlarmInMs = 600_000;
    void prompt.logout();
    await vi.advanceTimersByTimeAsync(1500);
    // An alarm takes the place of the prompt.
    const alarm = popups.create({ title: 'Alarm', isAlert: true, priority: popups.PRIORITY.HIGH });
    // The displaced prompt does not let the user out: the loop pauses for 1000 ms and asks for a
    // new one.
    await vi.advanceTimersByTimeAsync(5000);
    popups.open[0].close();
    await alarm;
    await vi.advanceTimersByTimeAsync(1000);
    expect((popups.open[0].p as SyncPromptView).text).toBe('TIME_ALARM_SYNC_WARNING');

    // An empty queue is not enough here, because the wait also hangs on the acceptance of the
    // logout.
    drain();
    answerLogout({ status: 300, error: { code: 1, msg: 'INTERNAL_TROUBLE' } });
    // A refused logout is sent again after 5000 ms, which makes the second call.
    await vi.advanceTimersByTimeAsync(5000);
    expect(isOut()).toBe(false);
    expect(logout).toHaveBeenCalledTimes(2);
    answerLogout(ACCEPTED);
    // The success stays visible for 1000 ms before the popups close and logout goes on.
    await vi.advanceTimersByTimeAsync(1000);
    expect(isOut()).toBe(true);
    expect(popups.open).toHaveLength(0);
  });

  it('does not leave him to the pauses that the queue makes after failures', async () => {
    tilAlarmInMs = 600_000;
    void prompt.logout();
    const request = { options: { isSessionBound: true, failCount: 3 } };
    // The hook is registered before logout first awaits anything, so this request is noticed
    // without advancing the time.
    hooks.execute('OFFLINE_REQUEST_SYNC', request);
    await vi.advanceTimersByTimeAsync(10_000);
    expect(queue.forceRequestSync).toHaveBeenCalledWith(request);

    hooks.execute('RESET_APP');
    await vi.advanceTimersByTimeAsync(0);
    // Forgets the calls made so far, so that the last check sees only what comes after the session
    // has ended.
    queue.forceRequestSync.mockClear();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(queue.forceRequestSync).not.toHaveBeenCalled();
  });

  it('does not wait on when the server ends the session', async () => {
    tilAlarmInMs = 600_000;
    void prompt.logout();
    await vi.advanceTimersByTimeAsync(1500);
    // Neither the queue nor the logout has been answered, so only the end of the session can let
    // the user out.
    hooks.execute('RESET_APP');
    await vi.advanceTimersByTimeAsync(0);
    expect(isOut()).toBe(true);
  });

  it('leaves the next user alone, however the logout of the one before went on', async () => {
    tilAlarmInMs = 600_000;
    void prompt.logout();
    await vi.advanceTimersByTimeAsync(0);
    answerLogout({ status: 300, error: { code: 1, msg: 'INTERNAL_TROUBLE' } });
    await vi.advanceTimersByTimeAsync(2000);
    hooks.execute('RESET_APP'); // the server has ended his session
    await vi.advanceTimersByTimeAsync(0);

    let letGo = (): void => undefined;
    // Stays pending until letGo is called, which holds the second logout at its very first await.
    logout.mockReturnValue(new Promise<void>((resolve) => (letGo = resolve)));
    void prompt.logout(); // the phone's storage is slow, and the server faster again
    hooks.execute('RESET_APP');
    await vi.advanceTimersByTimeAsync(0);
    // The second logout has navigated by now. Only what comes later would disturb the next user.
    go.mockClear();
    letGo();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(go).not.toHaveBeenCalled();
    // Both calls are the ones started above. The retry after the refusal falls due 3000 ms into
    // the last wait, and finds another login.
    expect(logout).toHaveBeenCalledTimes(2);
  });
});
