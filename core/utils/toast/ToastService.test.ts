/*
 * Checks the toast queue with fake time, so that a minute passes at once. Each test calls `start`
 * for its platform, shows toasts and moves the clock with `pass`; `shown` collects the messages
 * that the service gives to its TOAST hook.
 */
import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { PhoneToast, ToastPlugin } from 'core/utils/toast/ToastPlugin';
import { ToastService } from 'core/utils/toast/ToastService';

describe('Toasts', () => {
  // Rejects each call, so the queue has to go on although the plugin fails.
  const plugin = { show: vi.fn<(toast: PhoneToast) => Promise<void>>(() => Promise.reject(new Error('No toasts'))) };
  const log = { file: { info: vi.fn() } };
  let shown: unknown[];

  function start(platform: { isAndroid?: boolean; isBrowser?: boolean }): ToastService {
    TestBed.configureTestingModule({
      providers: [
        { provide: Log, useValue: log },
        { provide: ToastPlugin, useValue: plugin },
      ],
    });
    Object.assign(TestBed.inject(Platform), { isBrowser: false, ...platform });
    TestBed.inject(HookService).register('TOAST', (message) => shown.push(message));
    return TestBed.inject(ToastService);
  }

  // The async variant also lets promises settle: a toast is queued only after its translation was
  // awaited.
  const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

  beforeEach(() => {
    vi.clearAllMocks();
    vi.useFakeTimers();
    shown = [];
  });

  afterEach(() => vi.useRealTimers());

  it('come one after the other; what waits already is not repeated, and ten wait at most', async () => {
    const toasts = start({});
    // '0' is shown at once and holds its slot for 2100 ms. The second '1' is a duplicate, '1' to
    // '10' fill the ten places, and '11' finds none left.
    for (const text of ['0', '1', '1', '2', '3', '4', '5', '6', '7', '8', '9', '10', '11']) toasts.showShortToast(text);
    await pass(2099);
    expect(shown).toEqual(['0']);
    await pass(1);
    expect(shown).toEqual(['0', '1']);
    await pass(60_000);
    expect(shown).toEqual(['0', '1', '2', '3', '4', '5', '6', '7', '8', '9', '10']);
  });

  it('are translated and drawn by the phone, rounded on Android', async () => {
    const toasts = start({ isAndroid: true });
    toasts.showLongToast('X_TIME_AGO', { i18nParam: { time: '5 minutes' }, style: toasts.STYLE.CALM });
    await pass(0);
    expect(plugin.show).toHaveBeenCalledWith({
      message: '5 minutes ago',
      duration: 'long',
      position: 'center',
      addPixelsY: undefined,
      styling: { ...toasts.STYLE.CALM, cornerRadius: 50, horizontalPadding: 35, verticalPadding: 0 },
    });
    // The shape for Android goes into a copy; the style itself is shared by all toasts.
    expect(toasts.STYLE.CALM).not.toHaveProperty('cornerRadius');
  });

  it('are an element of the page in a browser, without markup', async () => {
    start({ isBrowser: true }).showShortToast('<b>Saved</b><br>twice');
    // The element goes 100 ms before its slot of 2100 ms ends, so at 2000.
    await pass(1999);
    expect(document.querySelector('.fake-toast')?.textContent).toBe('Saved\ntwice');
    await pass(1);
    expect(document.querySelector('.fake-toast')).toBeNull();
  });
});
