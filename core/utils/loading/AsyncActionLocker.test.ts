/*
 * Checks what an action leaves behind on success, abort, failure and takeover. The fake animation
 * records only whether the popup is open and which abort handler is on offer, while toasts and
 * alerts are collected in `told` in the order they appear. Time is faked, because the abort offer
 * and the closing of the popup both hang on timers.
 */
import { TestBed } from '@angular/core/testing';
import { ConnectionFailedException, UserCanceledException } from 'core/utils/errors/$error';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { Log } from 'core/utils/log/Log';
import { PopupService } from 'core/utils/popup/PopupService';
import { ToastService } from 'core/utils/toast/ToastService';

describe('A user action', () => {
  const told: string[] = [];
  const popups = { create: ({ templateI18n }: { templateI18n: string }) => told.push(`alert ${templateI18n}`) };
  const animation = {
    busy: false,
    abort: undefined as (() => void) | undefined,
    startTransition: () => (animation.busy = true),
    stopTransition: () => (animation.busy = false),
    showAbortButton: (abort: () => void) => (animation.abort = abort),
    hideAbortButton: () => (animation.abort = undefined),
  };
  let locker: AsyncActionLocker;

  beforeEach(() => {
    vi.useFakeTimers();
    // Emptied in place, since the fakes hold on to this same array.
    told.length = 0;
    animation.busy = false;
    animation.abort = undefined;
    TestBed.configureTestingModule({
      providers: [
        { provide: AnimationService, useValue: animation },
        { provide: Log, useValue: { warn: vi.fn() } },
        { provide: PopupService, useValue: popups },
        { provide: ToastService, useValue: { showShortToast: (key: string) => told.push(`toast ${key}`) } },
      ],
    });
    locker = TestBed.inject(AsyncActionLocker);
  });

  afterEach(() => vi.useRealTimers());

  it('keeps the wait popup after a success until the next screen, unless told otherwise', async () => {
    expect(await locker.load(() => Promise.resolve(5))).toBe(5);
    // Without `stopProgressOnSuccess` no stop is ever scheduled, so even a long wait leaves the
    // popup open.
    await vi.advanceTimersByTimeAsync(5000);
    expect([animation.busy, animation.abort]).toEqual([true, undefined]);
    await locker.load(() => Promise.resolve(), { stopProgressOnSuccess: true });
    // The popup closes 100 ms after the end, not at once, which is why the tests advance the clock
    // before they look at `busy`.
    await vi.advanceTimersByTimeAsync(100);
    expect(animation.busy).toBe(false);
  });

  it('can be aborted after three seconds, whatever error follows from that', async () => {
    // Fails with a plain text as soon as the canceller resolves. The locker has noted the abort by
    // then and replaces that error with `UserCanceledException`.
    const action = locker.load((canceller) => canceller.then(() => Promise.reject('request cancelled')));
    // Attached before the clock moves, so that the rejection finds a handler when it comes.
    const outcome = expect(action).rejects.toBeInstanceOf(UserCanceledException);
    await vi.advanceTimersByTimeAsync(2999);
    expect(animation.abort).toBeUndefined();
    await vi.advanceTimersByTimeAsync(1);
    animation.abort?.();
    await outcome;
    expect(told).toEqual(['toast REQUEST_CANCELED']);
  });

  it('takes its abort button along when it ends, also while the wait popup stays', async () => {
    // Takes 4000 ms, longer than the 3000 after which the button is offered, so the button is
    // there at 3999 and has to go with the end.
    const action = locker.load(() => new Promise((resolve) => setTimeout(resolve, 4000)));
    await vi.advanceTimersByTimeAsync(3999);
    expect(animation.abort).toBeDefined();
    await vi.advanceTimersByTimeAsync(1);
    await action;
    expect([animation.busy, animation.abort]).toEqual([true, undefined]);
  });

  // Each row holds the name, the error, the options and the expected messages. An empty list means
  // that the user is told nothing, though the caller still receives the very same error object.
  it.each([
    ['an internal error', { stack: 'INTERNAL_ERROR' }, { showLocalOnInternal: 'SORRY' }, ['alert SORRY']],
    ['an internal error nobody wants to show', { stack: 'INTERNAL_ERROR' }, {}, []],
    ['a lost connection', new ConnectionFailedException(), {}, ['toast NO_CONNECTION']],
    ['a rejected request without connection', offline(), { showToastOnLostConnection: true }, ['toast NO_CONNECTION']],
    ['the same, when the caller tells it', offline(), {}, []],
    ['anything else', 'full', { showToastOnLostConnection: true }, []],
  ])('tells the user of %s and hands the error on', async (_name, error, options, expected) => {
    await expect(locker.load(() => Promise.reject(error), options)).rejects.toBe(error);
    expect(told).toEqual(expected);
    await vi.advanceTimersByTimeAsync(100);
    expect(animation.busy).toBe(false);
  });

  it('says nothing of its failure when a newer action has taken over', async () => {
    let fail = (_error: unknown) => {};
    const first = locker.load(() => new Promise((_resolve, reject) => (fail = reject)));
    // Never settles, so it remains the current action. The failure of the first one then resolves
    // with nothing, shows no toast and leaves the popup to the second.
    const second = locker.load(() => new Promise(() => {}));
    fail(new ConnectionFailedException());
    expect(await first).toBeUndefined();
    await vi.advanceTimersByTimeAsync(100);
    expect([told, animation.busy]).toEqual([[], true]);
    void second;
  });

  it('ends at once when it cannot start', async () => {
    // A plain 5 is no promise, so `load` throws before it waits for anything, and still has to
    // schedule the closing of the popup.
    await expect(locker.load(() => 5 as never)).rejects.toThrow();
    await vi.advanceTimersByTimeAsync(100);
    expect(animation.busy).toBe(false);
  });
});

/**
 * Built on the prototype without running the constructor: `instanceof HTTPReject` holds, and
 * `connectionFailed` is the only field set.
 */
function offline(): HTTPReject {
  return Object.assign(Object.create(HTTPReject.prototype) as HTTPReject, { connectionFailed: true });
}
