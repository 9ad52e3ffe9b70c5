/*
 * Drives the service against a fake Android phone whose `listen` stays silent at first, to see how
 * long `init()` goes on asking; the fake timers let the waiting pass at once.
 */
import { TestBed } from '@angular/core/testing';
import { AlarmButtonService } from 'core/module/alarm/manualAlarm/AlarmButtonService';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

describe('The red key', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => {
    vi.useRealTimers();
    putPhoneAway();
  });

  it('is watched also by a phone that has not answered at first, for as long as a lone worker needs it', async () => {
    const listen = vi.fn();
    pickUpPhone('android', { 'plugins.alarmButton': { listen, setCallback: () => undefined } });
    const key = TestBed.inject(AlarmButtonService);
    phoneIsReady();
    const ready = key.init();
    key.bind(() => undefined);
    await vi.advanceTimersByTimeAsync(5000);
    listen.mockImplementation((ok: () => void) => ok());
    await vi.advanceTimersByTimeAsync(5000);
    await ready;
    expect(listen).toHaveBeenCalledTimes(3);

    listen.mockReset();
    // The rejection is expected before the clock moves on, or it would count as unhandled.
    // `unbind()` then ends the need for the key, so a whole minute brings no second call.
    const overtaken = expect(key.init()).rejects.toBeDefined();
    key.unbind();
    await vi.advanceTimersByTimeAsync(60_000);
    await overtaken;
    expect(listen).toHaveBeenCalledTimes(1);
  });
});
