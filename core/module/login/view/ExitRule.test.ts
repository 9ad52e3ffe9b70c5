/*
 * Checks the double press of the back button on a faked phone and in a plain browser. The state
 * service always reports the login screen, and fake timers decide whether the second press still
 * falls into the three seconds.
 */
import { TestBed } from '@angular/core/testing';
import { ExitRule } from 'core/module/login/view/ExitRule';
import { StateService } from 'core/utils/navigation/StateService';
import { service } from 'core/utils/service';
import { pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { ToastService } from 'core/utils/toast/ToastService';

describe('The back button at the login screen', () => {
  const exitApp = vi.fn();
  const showShortToast = vi.fn();

  beforeEach(() => {
    vi.useFakeTimers();
    vi.clearAllMocks();
    TestBed.configureTestingModule({
      providers: [
        { provide: StateService, useValue: { is: () => true } },
        { provide: ToastService, useValue: { showShortToast } },
      ],
    });
  });

  afterEach(() => {
    vi.useRealTimers();
    // The faked phone would otherwise stay for the next test, which needs a browser.
    putPhoneAway();
  });

  it('closes the app when it is pressed twice within three seconds', () => {
    pickUpPhone('android', { 'navigator.app': { exitApp } });
    const press = () => service(ExitRule).onBackButton();
    press();
    // One millisecond past the limit: the rule is disarmed again, so the next press counts as a
    // first one.
    vi.advanceTimersByTime(3001);
    press();
    expect(showShortToast.mock.calls).toEqual([['SECOND_CLICK_TO_CLOSE'], ['SECOND_CLICK_TO_CLOSE']]);
    expect(exitApp).not.toHaveBeenCalled();
    // 2900 ms after that press it is still armed, and this one closes the app.
    vi.advanceTimersByTime(2900);
    press();
    expect(exitApp).toHaveBeenCalledOnce();
  });

  it('leaves the app open in a desktop browser, and says why', () => {
    // The first press arms the rule and the second, without a phone, ends in the browser message.
    service(ExitRule).onBackButton();
    service(ExitRule).onBackButton();
    expect(showShortToast).toHaveBeenLastCalledWith('Nicht möglich im Browser');
  });
});
