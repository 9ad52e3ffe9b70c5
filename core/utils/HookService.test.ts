/*
 * Drives a real `HookService` with a fake platform and a fake log, and reads the outcome mostly
 * from `calls`, into which handlers made by `note` write their names as they run. The service
 * hands its pause and resume callbacks to the platform while it is constructed; `signals` catches
 * them, so that a test can send the app to the background and back. Each test starts with a new
 * service, an empty list and cleared mocks, so neither registrations nor counted errors carry
 * over.
 */
import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { Platform } from 'core/utils/platform/Platform';
import { LOG } from 'core/utils/tokens/LOG';

describe('The hook service', () => {
  const log = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() };
  let signals: Record<'pause' | 'resume', () => void>;
  let hooks: HookService;
  let calls: string[];

  beforeEach(() => {
    vi.clearAllMocks();
    calls = [];
    // Has no `hasStartedUnseen`, which therefore reads as undefined, so the service starts in the
    // foreground.
    const platform = {
      onPause: (callback: () => void) => (signals.pause = callback),
      onResume: (callback: () => void) => (signals.resume = callback),
      // Calls back at once, so the check of the hook names runs within the constructor, and a
      // corrupted name would fail at `inject`.
      onReady: (callback: () => void) => callback(),
    };
    signals = { pause: () => undefined, resume: () => undefined };
    TestBed.configureTestingModule({
      providers: [
        { provide: Platform, useValue: platform },
        { provide: LOG, useValue: log },
      ],
    });
    hooks = TestBed.inject(HookService);
  });

  const note = (text: string) => () => void calls.push(text);

  it('runs handlers by priority, then in the order in which they were registered', () => {
    hooks.register('TICK', note('low'), { priority: hooks.PRIORITY.LOW });
    hooks.register('TICK', note('high'), { priority: hooks.PRIORITY.HIGH });
    hooks.register('TICK', note('default'));
    // Zero is falsy and falls back to `LOW`, which is 10, as does a missing priority. So three
    // handlers share one priority and run in the order of their registration.
    hooks.register('TICK', note('zero'), { priority: 0 });
    hooks.execute('TICK');
    expect(calls).toEqual(['high', 'low', 'default', 'zero']);
  });

  it('hands both arguments over', () => {
    const handler = vi.fn();
    hooks.register('ZONE_ENTER', handler);
    hooks.execute('ZONE_ENTER', 'gate', 7);
    expect(handler).toHaveBeenCalledExactlyOnceWith('gate', 7);
  });

  it('ends registrations by their clean-up hook before any handler runs', () => {
    hooks.register('ZONE_ENTER', note('until logout'), { cleanupHook: 'LOGOUT' });
    // Ended by the very hook it listens to, so it can never run: the clean-up comes before the
    // handlers.
    hooks.register('LOGOUT', note('never'), { cleanupHook: 'LOGOUT' });
    hooks.register('LOGOUT', () => hooks.execute('ZONE_ENTER'));
    hooks.execute('ZONE_ENTER');
    hooks.execute('LOGOUT');
    expect(calls).toEqual(['until logout']);
  });

  it('keeps a registration for one run that was passed over in the background', () => {
    // Being passed over does not use up the one run, because only a handler whose turn really
    // comes is marked for removal.
    hooks.register('APP_RESUMED', note('seen'), { foregroundOnly: true, cleanupOnExecution: true });
    signals.pause();
    hooks.execute('APP_RESUMED');
    expect(calls).toEqual([]);
    signals.resume();
    hooks.execute('APP_RESUMED');
    hooks.execute('APP_RESUMED');
    expect(calls).toEqual(['seen']);
  });

  it('calls every handler that is still registered exactly once, whoever leaves meanwhile', () => {
    const leaveFirst = hooks.register('PHONE_CALL_STATUS_CHANGE', note('first'));
    const leaveSecond = hooks.register('PHONE_CALL_STATUS_CHANGE', () => {
      calls.push('second');
      // The three that leave are at different points: the first has already run, the second is
      // running, and the fourth is still ahead in the copied list, where the check for membership
      // skips it. The second execution finds only the third.
      leaveFirst();
      leaveSecond();
      leaveFourth();
    });
    hooks.register('PHONE_CALL_STATUS_CHANGE', note('third'));
    const leaveFourth = hooks.register('PHONE_CALL_STATUS_CHANGE', note('fourth'));
    hooks.execute('PHONE_CALL_STATUS_CHANGE');
    hooks.execute('PHONE_CALL_STATUS_CHANGE');
    expect(calls).toEqual(['first', 'second', 'third', 'third']);
  });

  it('leaves what is registered by a handler at the same priority to the next execution', () => {
    const renew = () => {
      calls.push('run');
      // Adds to the set that is being worked through. The loop goes over a copy, or it would never
      // end; the removal afterwards hits only the old registration object, so the new one is there
      // for the next execution.
      hooks.register('TICK', renew, { cleanupOnExecution: true });
    };
    hooks.register('TICK', renew, { cleanupOnExecution: true });
    hooks.execute('TICK');
    expect(calls).toEqual(['run']);
    hooks.execute('TICK');
    expect(calls).toEqual(['run', 'run']);
  });

  it('runs a hook that a handler executes to its end before it goes on', () => {
    hooks.register('LOGOUT', () => {
      hooks.execute('RESET_APP');
      calls.push('logout');
    });
    hooks.register('RESET_APP', note('reset'));
    hooks.register('LOGOUT', note('after'));
    hooks.execute('LOGOUT');
    expect(calls).toEqual(['reset', 'logout', 'after']);
  });

  describe('when handlers fail', () => {
    const fail = (text: string) => () => {
      throw new Error(text);
    };

    it('runs all others, logs each error and gives the first to the caller', () => {
      hooks.register('LOGIN_COMPLETE', fail('one'), { cleanupOnExecution: true });
      hooks.register('LOGIN_COMPLETE', fail('two'), { cleanupOnExecution: true });
      hooks.register('LOGIN_COMPLETE', note('still runs'));
      expect(() => hooks.execute('LOGIN_COMPLETE')).toThrow('one');
      expect(calls).toEqual(['still runs']);
      expect(log.error).toHaveBeenCalledTimes(2);
      // Throws no more, because the two failing handlers were removed although they threw. Had one
      // stayed, its error would fail the test here.
      hooks.execute('LOGIN_COMPLETE');
    });

    // These belong to `NEVER_FAIL`: the error is logged but not thrown to the caller, unlike that
    // of `LOGIN_COMPLETE` above.
    it.each(['TICK', 'ALARM', 'REQUEST', 'RESPONSE', 'LOGOUT'])('never lets %s fail', (hook) => {
      hooks.register(hook, fail('broken feature'));
      hooks.register(hook, note('siren'));
      hooks.execute(hook);
      expect(calls).toEqual(['siren']);
      expect(log.error).toHaveBeenCalledOnce();
    });

    it('names the hook whose handler is missing, and runs the others', () => {
      hooks.register('TOAST', undefined);
      hooks.register('TOAST', note('shown'));
      hooks.execute('TOAST');
      expect(log.error.mock.calls[0][0]).toBe('HookService callback is undefined: TOAST');
      expect(calls).toEqual(['shown']);
    });
  });
});
