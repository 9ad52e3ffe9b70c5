/*
 * Checks which call the service makes, `navigator.vibrate` or the haptic `impact`, with a mock for
 * each. The platform is a plain object, so a flag that a test leaves out counts as false. Fake
 * timers drive the pauses between the steps of a pattern.
 */
import { TestBed } from '@angular/core/testing';
import { Platform } from 'core/utils/platform/Platform';
import { VibrationService } from 'core/utils/phone/VibrationService';

describe('Vibration', () => {
  const [vibrate, impact] = [vi.fn(), vi.fn()];

  beforeEach(() => {
    vi.clearAllMocks();
    vi.useFakeTimers();
    Object.assign(navigator, { vibrate });
    window.TapticEngine = { impact };
  });

  afterEach(() => {
    vi.useRealTimers();
    delete window.TapticEngine;
    delete (navigator as { vibrate?: unknown }).vibrate;
  });

  function start(platform: object): VibrationService {
    TestBed.configureTestingModule({ providers: [{ provide: Platform, useValue: platform }] });
    return TestBed.inject(VibrationService);
  }

  it('on Android gets the whole pattern of an alarm at once, which no message ends but who began it', () => {
    const vibration = start({ isAndroid: true });
    vibration.alarm();
    // 18 pairs of on and off give 36 entries, together 18 × 3500 = 63,000 ms; for that long other
    // calls are ignored.
    expect(vibrate.mock.calls[0][0]).toHaveLength(36);
    vibration.short();
    expect(vibrate).toHaveBeenCalledOnce();
    // Cancelling lifts the alarm's guard first, or its own 0 would be ignored as well.
    vibration.cancel();
    expect(vibrate).toHaveBeenLastCalledWith(0);
    vibration.short();
    expect(vibrate).toHaveBeenLastCalledWith(100);
  });

  it('on an iPhone is played step by step, and short ones are taps', async () => {
    const vibration = start({ isIOS: true });
    vibration.vibrate([70, 100, 600]);
    // 70 ms is below the 500 ms an iPhone needs and becomes a tap. The 600 follows after 70 + 100
    // = 170 ms, one more than this.
    await vi.advanceTimersByTimeAsync(169);
    expect([impact.mock.calls.length, vibrate.mock.calls.length]).toEqual([1, 0]);
    await vi.advanceTimersByTimeAsync(1);
    expect(vibrate).toHaveBeenCalledWith(600);
    vibration.cancel();
    expect(impact).toHaveBeenCalledTimes(1);
  });

  it('is left out in a browser', () => {
    start({ isBrowser: true }).short();
    expect(vibrate).not.toHaveBeenCalled();
  });
});
