/*
 * Checks how the service moves between idle, bar and transition, with fake timers in place of real
 * waiting. Each test drives the service and compares bar, wait popup and locks as one triple, so a
 * state that is only half changed fails too. Screens are played by plain subjects.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { BackButtonService } from 'core/utils/BackButtonService';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { Log } from 'core/utils/log/Log';
import { Screens } from 'core/utils/navigation/Screens';
import { NFC } from 'core/utils/tokens/NFC';

describe('The busy display', () => {
  let animation: AnimationService;
  let locked: boolean;
  // Stands in for both the back button and the tag reader, so `locked` holds whatever the last
  // call to either of them left.
  const lock = { lock: () => (locked = true), unlock: () => (locked = false) };

  /** Bar, wait popup, and locks of back button and tag reader. */
  const state = () => [animation.barRunning, !!animation.loadingCtrl, locked];

  beforeEach(() => {
    vi.useFakeTimers();
    locked = false;
    TestBed.configureTestingModule({
      providers: [
        { provide: Log, useValue: { debug: vi.fn() } },
        { provide: BackButtonService, useValue: lock },
        { provide: NFC, useValue: lock },
      ],
    });
    animation = TestBed.inject(AnimationService);
  });

  afterEach(() => vi.useRealTimers());

  it('shows the bar alone, which a transition takes over until it ends', () => {
    animation.startLoading();
    expect(state()).toEqual([true, false, false]);
    animation.startTransition();
    // The second start finds the transition open and changes nothing, so the single
    // `stopTransition` below ends both. `stopLoading` is ignored as long as the transition runs.
    animation.startTransition();
    animation.stopLoading();
    expect(state()).toEqual([true, true, true]);
    animation.stopTransition();
    expect(state()).toEqual([false, false, false]);
  });

  it('ends a fleeting transition by itself and locks nothing', () => {
    animation.startFleetingTransition();
    // The default length is 300 ms: at 299 the popup is still open, one more millisecond closes
    // it.
    vi.advanceTimersByTime(299);
    expect(state()).toEqual([true, true, false]);
    vi.advanceTimersByTime(1);
    expect(state()).toEqual([false, false, false]);
  });

  it('covers a change of screen until the new one is there or the change has failed', () => {
    const screens = { start: new Subject(), viewEvents: new Subject(), error: new Subject() };
    animation.followScreens(screens as unknown as Screens);
    for (const [end, event] of [
      [screens.viewEvents, { name: 'enter' }],
      [screens.error, {}],
    ] as const) {
      screens.start.next({});
      // Only `enter` ends the transition; an earlier event of the same stream has to leave popup
      // and locks alone.
      screens.viewEvents.next({ name: 'beforeEnter' });
      expect(state()).toEqual([true, true, true]);
      end.next(event);
      expect(state()).toEqual([false, false, false]);
    }
  });

  it('reckons the percentage, and shows the figures after their delay', () => {
    animation.startTransition();
    // 1 of 3 gives 33.3, rounded to 33. The figures are stored at once, only `showProgress` waits
    // for the delay.
    animation.showProgress({ done: 1, total: 3, delay: 1000 });
    expect(animation.loadingCtrl).toEqual({ done: 1, total: 3, percent: 33 });
    vi.advanceTimersByTime(1000);
    expect(animation.loadingCtrl?.showProgress).toBe(true);
    // Texts with units cannot be divided, so the given percentage has to be kept as it is.
    animation.showProgress({ done: '2 MB', total: '5 MB', percent: 40 });
    expect(animation.loadingCtrl?.percent).toBe(40);
  });
});
