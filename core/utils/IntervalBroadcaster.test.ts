/*
 * Counts the beats of both hooks on fake timers in one continuous run, through a pause, a doubled
 * resume and a clock that is set back, so each expected count includes the earlier ones.
 */
import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { IntervalBroadcaster } from 'core/utils/IntervalBroadcaster';

describe('The interval broadcaster', () => {
  afterEach(() => vi.useRealTimers());

  it('beats every second and about every five, only while the user sees the app', () => {
    vi.useFakeTimers();
    const hooks = TestBed.inject(HookService);
    const [second, five] = [vi.fn(), vi.fn()];
    hooks.register('EVERY_SECOND', second);
    hooks.register('EVERY_FIVE_SECONDS', five);
    TestBed.inject(IntervalBroadcaster).init();

    vi.advanceTimersByTime(7000);
    expect([second, five].map(({ mock }) => mock.calls.length)).toEqual([7, 2]);
    hooks.execute('APP_PAUSED');
    vi.advanceTimersByTime(30_000);
    expect(second).toHaveBeenCalledTimes(7);
    hooks.execute('APP_RESUMED');
    // A second resume without a pause must not leave two timers running, or the next second would
    // count twice.
    hooks.execute('APP_RESUMED');
    vi.advanceTimersByTime(1000);
    expect([second, five].map(({ mock }) => mock.calls.length)).toEqual([8, 3]);
    // The lock of five seconds was taken at the last beat; setting the clock back an hour must not
    // keep it closed for that hour.
    vi.setSystemTime(Date.now() - 3_600_000);
    vi.advanceTimersByTime(1000);
    expect(five).toHaveBeenCalledTimes(4);
    hooks.execute('APP_PAUSED');
  });
});
