/*
 * Checks the countdowns through their callbacks and through the snapshot that each config keeps up
 * to date. The clock is faked, and a test moves the countdowns on by executing TICK after the time
 * has passed.
 */
import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { TimerConfig } from 'core/utils/timer/TimerConfig';
import { TimerService } from 'core/utils/timer/TimerService';

describe('The countdowns', () => {
  const log = { info: vi.fn(), warn: vi.fn(), file: {} };
  let timers: TimerService;
  const [started, ended] = [vi.fn<() => void>(), vi.fn<() => void>()];

  beforeEach(() => {
    vi.clearAllMocks();
    vi.useFakeTimers();
    TestBed.configureTestingModule({ providers: [{ provide: Log, useValue: log }] });
    timers = TestBed.inject(TimerService);
  });

  afterEach(() => vi.useRealTimers());

  // Executes a single TICK however long the time, so `pass(3600)` acts like a phone that slept for
  // an hour.
  function pass(seconds: number): void {
    vi.advanceTimersByTime(seconds * 1000);
    TestBed.inject(HookService).execute('TICK');
  }

  // `more` is spread last: a `callback` in it replaces `started` and `ended` altogether.
  const add = (path: string, start: number, end: number, more: object = {}) =>
    timers.addTimer(
      new TimerConfig({ path, start: { sec: start }, end: { sec: end }, callback: { started, ended }, ...more }),
    );

  it('wait for the start, run to the end and then are gone', () => {
    const { snapshot } = add('AGENDA.1', 60, 120);
    expect(snapshot).toMatchObject({ state: 'not_started', display: { ms: 60_000 } });
    pass(60);
    // Before the start the display shows the time until the start, afterwards the time until the
    // end: 120 - 60 = 60 s.
    expect(snapshot).toMatchObject({ state: 'started', display: { ms: 60_000 }, end: { sec: 60 } });
    pass(60);
    // One tick beyond the end, which would reveal a second call of `ended`.
    pass(1);
    expect(snapshot.state).toBe('expired');
    expect([started.mock.calls.length, ended.mock.calls.length]).toEqual([1, 1]);
    expect(timers.getTimers()).toEqual([]);
  });

  it('end without ever having started when the phone slept through the window', () => {
    add('AGENDA.1', 60, 120);
    pass(3600);
    expect(started).not.toHaveBeenCalled();
    expect(ended).toHaveBeenCalledTimes(1);
  });

  it('count from the time a record was made, and may be over when they are added', () => {
    // The reference lies 10 s back and the end is at 10 s, so the rest is 0, which counts as over.
    // No TICK is executed, so adding must reckon at once.
    const { snapshot } = add('job', 0, 10, { reference: new Date(Date.now() - 10_000).toISOString() });
    expect(snapshot.state).toBe('expired');
    expect(ended).toHaveBeenCalledTimes(1);
  });

  it('tell once when a threshold is passed, also when the callback reckons anew itself', () => {
    // Starts a pass within a pass. Were the threshold still open while its callback runs, the
    // inner pass would call it again.
    const soon = vi.fn(() => timers.tick());
    add('alarm', 0, 10, { callback: { ends: { in: { 3: soon } } } });
    // Leaves exactly 3 s, which is not yet below the threshold; the next second leaves 2.
    pass(7);
    expect(soon).not.toHaveBeenCalled();
    pass(1);
    pass(1);
    expect(soon).toHaveBeenCalledTimes(1);
  });

  it('are taken out one by one or as a group, without callbacks', () => {
    const [first, second, other] = [add('AGENDA.1', 5, 10), add('AGENDA.2', 5, 10), add('ZONE.1', 5, 10)];
    timers.remove('AGENDA.1');
    expect(timers.getTimers()).toEqual([second, other]);
    timers.remove('AGENDA');
    // A path that nobody has added is no error and leaves the others alone.
    timers.remove('NOTIFICATION.7');
    pass(60);
    expect([first, second].map(({ snapshot }) => snapshot.state)).toEqual(['expired', 'expired']);
    // The one call comes from ZONE.1. The removed two read as expired, but their `ended` was not
    // called.
    expect(ended).toHaveBeenCalledTimes(1);
  });

  it('go on when the callback of another one fails', () => {
    add('AGENDA.1', 5, 10, {
      callback: {
        started: () => {
          throw new Error('Fault');
        },
      },
    });
    // Added after the failing one, so the same pass has to get beyond the error to start it.
    const { snapshot } = add('ZONE.1', 5, 10);
    pass(6);
    expect(snapshot.state).toBe('started');
    expect(log.warn).toHaveBeenCalledTimes(1);
  });
});
