/*
 * Checks with fake time when `AppStatus` reports the app as loaded, with the first screen replaced
 * by a promise that the test resolves itself.
 */
import { TestBed } from '@angular/core/testing';
import { AppStatus } from 'core/utils/AppStatus';
import { HookService } from 'core/utils/HookService';
import { Screens } from 'core/utils/navigation/Screens';

describe('The app status', () => {
  afterEach(() => vi.useRealTimers());

  it('says that the app is loaded shortly after its first screen has come in', async () => {
    vi.useFakeTimers();
    let showScreen = () => undefined as void;
    const firstScreenShown = new Promise<void>((resolve) => (showScreen = resolve));
    TestBed.configureTestingModule({ providers: [{ provide: Screens, useValue: { firstScreenShown } }] });
    const status = TestBed.inject(AppStatus);
    // Returns the flag as it stands when the hook runs, so the last check also proves that
    // `loaded` is set before the handlers are called.
    const loaded = vi.fn(() => status.loaded);
    TestBed.inject(HookService).register('APP_LOADED', loaded);

    // Five seconds without a screen must not count: the delay of 100 ms begins only after the
    // screen is there. Hence still false at 99 ms and true one later.
    await vi.advanceTimersByTimeAsync(5000);
    showScreen();
    await vi.advanceTimersByTimeAsync(99);
    expect(status.loaded).toBe(false);
    await vi.advanceTimersByTimeAsync(1);
    expect(loaded).toHaveReturnedWith(true);
  });
});
