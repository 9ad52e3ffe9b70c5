import { TestBed } from '@angular/core/testing';
import { startButtons } from 'core/utils/buttons/ButtonsListenerService';
import { KeyEvent } from 'core/utils/buttons/ButtonsPlugin';
import { HookService } from 'core/utils/HookService';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

describe('The keys at the side of the phone', () => {
  afterEach(() => putPhoneAway());

  it('count as a sign of life when they go down and when they go up', () => {
    let report = (_event: KeyEvent) => undefined as void;
    pickUpPhone('android', { 'plugins.buttons': { subscribe: (given: typeof report) => (report = given) } });
    const pressed = vi.fn();
    TestBed.inject(HookService).register('BUTTON_PRESS', pressed);
    startButtons();
    phoneIsReady();
    report({ keyCode: 24, finished: false });
    report({ keyCode: 24, finished: true });
    expect(pressed.mock.calls.map(([code]) => code as number)).toEqual([24, 24]);
  });
});
