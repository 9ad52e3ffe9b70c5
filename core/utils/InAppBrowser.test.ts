/*
 * Follows addresses out of the app by two exits: `open` takes the place of the Cordova plugin on a
 * phone, `openWindow` watches `window.open` in a desktop browser. `start` sets the phone up before
 * the service is injected and reports it ready afterwards. The waits run on fake timers, so a test
 * decides how much time passes between a call and what answers it.
 */
import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { InAppBrowser } from 'core/utils/InAppBrowser';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { ToastService } from 'core/utils/toast/ToastService';
import { VersionService } from 'core/utils/update/VersionService';

describe('The way out of the app', () => {
  const open = vi.fn<(address: string, target: string, options: string) => void>();
  const openWindow = vi.spyOn(window, 'open');

  /** Without a kind in a desktop browser. */
  function start(kind?: 'android' | 'ios'): InAppBrowser {
    if (kind) pickUpPhone(kind, { 'cordova.InAppBrowser': { open } });
    const browser = TestBed.inject(InAppBrowser);
    if (kind) phoneIsReady();
    return browser;
  }

  beforeEach(() => {
    vi.useFakeTimers();
    open.mockReset();
    // Both mocks live as long as the suite, so the calls of an earlier test must go, or
    // `mock.calls[0]` would show an old address.
    openWindow.mockReset().mockReturnValue(null);
  });

  afterEach(() => {
    vi.useRealTimers();
    putPhoneAway();
    document.body.replaceChildren();
  });

  it.each<['android' | 'ios' | undefined, string, string]>([
    ['android', '52.52,13.40', 'geo:0,0?q=52.52,13.40'],
    ['android', 'Tor 2? & Büro #4', 'geo:0,0?q=Tor%202%3F%20%26%20B%C3%BCro%20%234'],
    ['ios', 'Am Ring 3, Kassel', 'maps://?q=Am%20Ring%203,%20Kassel'],
    [undefined, 'A&B', 'https://maps.google.com/maps?q=loc:A%26B'],
  ])('leads on %s to the place %s on a map', (kind, place, address) => {
    start(kind).openAddress(place);
    expect((kind ? open : openWindow).mock.calls[0][0]).toBe(address);
  });

  it.each([
    ['8.0.9', 'usewkwebview=no'],
    ['8.1.0', 'usewkwebview=yes'],
  ])('shows a page over the app, with package %s: %s', async (version, engine) => {
    start('ios').open('https://example.com/help');
    // No version is known yet, so the page has to wait: the engine to ask for depends on it.
    await vi.advanceTimersByTimeAsync(1000);
    expect(open).not.toHaveBeenCalled();
    // 8.0.9 lies just below the limit, while 8.1.0 is the limit itself and already counts as
    // modern.
    TestBed.inject(VersionService).baseVersion = version;
    await vi.advanceTimersByTimeAsync(100);
    const options = `location=no,footer=yes,hardwareback=no,hidenavigationbuttons=yes,hideurlbar=yes,${engine}`;
    expect(open.mock.calls).toEqual([['https://example.com/help', '_blank', options]]);
  });

  it.each([
    ['opens', ['APP_PAUSED'], []],
    ['is missing', [], ['NO_EMAIL_APP']],
  ])('leads to the mail app, and tells when it %s', async (_how, hooks, told) => {
    const browser = start('android');
    const toast = vi.spyOn(TestBed.inject(ToastService), 'showLongToast').mockReturnValue();
    browser.mail('help@example.com');
    expect(open.mock.calls[0][0]).toBe('mailto:help@example.com');
    // The pause clears the timeout of 1000 ms. Without it that timeout runs out in the next line
    // and shows the toast.
    for (const hook of hooks) TestBed.inject(HookService).execute(hook);
    await vi.advanceTimersByTimeAsync(1000);
    expect(toast.mock.calls.flat()).toEqual(told);
  });

  it('takes over the links of a text that shows up in time, and no later ones', async () => {
    const browser = start('android');
    const show = (name: string): HTMLAnchorElement => {
      const link = Object.assign(document.createElement('a'), { href: `https://example.com/${name}`, className: name });
      document.body.append(link);
      return link;
    };
    const followed = vi.fn((event: Event) => event.preventDefault());
    // Hears only links that were not taken over; the others stop the event at the link, before it
    // bubbles up to the body.
    document.body.addEventListener('click', followed);

    browser.replaceLinks('.soon');
    browser.replaceLinks('.late');
    // The wait for links ends after 500 ms: `soon` appears at 300 ms and is taken over, `late` at
    // 700 ms and keeps its normal behaviour.
    await vi.advanceTimersByTimeAsync(300);
    const soon = show('soon');
    await vi.advanceTimersByTimeAsync(400);
    const late = show('late');
    await vi.advanceTimersByTimeAsync(1000);
    soon.click();
    expect(open.mock.calls).toEqual([['https://example.com/soon', '_system', 'location=yes']]);
    expect(followed).not.toHaveBeenCalled();
    late.click();
    expect(followed).toHaveBeenCalledOnce();
    document.body.removeEventListener('click', followed);
  });
});
