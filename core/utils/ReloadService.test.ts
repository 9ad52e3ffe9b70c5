/*
 * Records in `done` the order of what a reload does: leaving for the login screen, removing the
 * phone's timers, reloading the page. The fake `go` also changes `screen`, which `is` reads,
 * because `reload()` ends in a restart only on the login screen. The waits of the service run on
 * fake timers, so a test must move time on far enough before it looks at the list.
 */
import { TestBed } from '@angular/core/testing';
import { Log } from 'core/utils/log/Log';
import { StateService } from 'core/utils/navigation/StateService';
import { ReloadService } from 'core/utils/ReloadService';
import { ScreenWatcher } from 'core/utils/screen/ScreenWatcher';
import { TimerPlugin } from 'core/utils/timer/TimerPlugin';
import { ToastService } from 'core/utils/toast/ToastService';

describe('A reload of the app', () => {
  const done: string[] = [];
  let screen: string;
  const states = {
    STATE: { LOGIN: 'login' },
    is: (name: string) => name === screen,
    go: vi.fn((name: string) => {
      done.push((screen = name));
      return Promise.resolve();
    }),
  };
  const timers = {
    removeAll: vi.fn(() => {
      done.push('timers removed');
      return Promise.resolve();
    }),
  };

  beforeEach(() => {
    vi.useFakeTimers();
    vi.stubGlobal('location', { reload: () => done.push('reloaded') });
    done.length = 0;
    screen = 'start';
    TestBed.configureTestingModule({
      providers: [
        { provide: Log, useValue: { file: { info: vi.fn() } } },
        { provide: ScreenWatcher, useValue: { waitForActivation: () => Promise.resolve() } },
        { provide: StateService, useValue: states },
        { provide: TimerPlugin, useValue: timers },
        { provide: ToastService, useValue: {} },
      ],
    });
  });

  afterEach(() => {
    vi.unstubAllGlobals();
    vi.useRealTimers();
  });

  it('leads over the login screen, stops what the phone would go on with, and comes once a minute', async () => {
    TestBed.inject(ReloadService).reload();
    // Falls within the minute for which the first call holds the lock, so it is rejected and adds
    // nothing to the list.
    TestBed.inject(ReloadService).reload();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(done).toEqual(['login', 'timers removed', 'reloaded']);
  });

  it('comes also when the phone does not answer', async () => {
    // Never settles, so `endWork` hangs. The fallback steps in after 3000 ms and the page reloads
    // 100 ms later, at 3100 ms, just within the 3200 ms below.
    timers.removeAll.mockReturnValueOnce(new Promise(() => undefined));
    TestBed.inject(ReloadService).reload();
    await vi.advanceTimersByTimeAsync(3200);
    expect(done).toEqual(['login', 'reloaded']);
  });

  it('comes after a removal, whatever was reloaded before, and none comes in the middle', async () => {
    TestBed.inject(ReloadService).reload();
    await vi.advanceTimersByTimeAsync(10_000);
    done.length = 0;
    // The first reload ended on the login screen. From there nothing would have to be left, and
    // `login` would be missing from the list.
    screen = 'help';
    const removal = async () => {
      // Rejected, since `reloadAfter` has taken the lock anew before it calls the removal.
      TestBed.inject(ReloadService).reload();
      await new Promise((resolve) => setTimeout(resolve, 5000));
      done.push('all removed');
    };
    void TestBed.inject(ReloadService).reloadAfter(removal);
    await vi.advanceTimersByTimeAsync(10_000);
    expect(done).toEqual(['login', 'timers removed', 'all removed', 'reloaded']);
  });

  it('leaves the timers of a lone worker alone when the screen cannot be left', async () => {
    // The rejection ends `endWork` before it reaches `removeAll`, and `restart` then gives up
    // because the screen is still `start`.
    states.go.mockRejectedValueOnce(new Error('Busy'));
    TestBed.inject(ReloadService).reload();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(done).toEqual([]);
  });
});
