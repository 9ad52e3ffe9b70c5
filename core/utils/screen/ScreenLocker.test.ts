import { TestBed } from '@angular/core/testing';
import { NotFound } from 'core/utils/errors/$error';
import { ScreenLocker } from 'core/utils/screen/ScreenLocker';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

describe('The lock of the screen', () => {
  const facility = {
    unlock: vi.fn((ok: () => void) => ok()),
    lock: vi.fn((ok: () => void) => ok()),
  };

  function start(kind: 'android' | 'ios' = 'android'): ScreenLocker {
    vi.clearAllMocks();
    pickUpPhone(kind, { screenLocker: facility });
    const locker = TestBed.inject(ScreenLocker);
    phoneIsReady();
    return locker;
  }

  afterEach(() => {
    vi.useRealTimers();
    putPhoneAway();
  });

  it('belongs to whoever unlocked the screen last', async () => {
    const locker = start();
    const lockAfterFirst = await locker.unlock();
    const lockAfterSecond = await locker.unlock();
    await expect(lockAfterFirst()).rejects.toBe('ScreenLocker - Can not lock, owner changed');
    expect(facility.lock).not.toHaveBeenCalled();
    await lockAfterSecond();
    expect(facility.lock).toHaveBeenCalledOnce();
  });

  it('is given back, also when the phone has answered neither the unlock nor the lock', async () => {
    vi.useFakeTimers();
    const locker = start();
    for (const member of [facility.unlock, facility.lock]) member.mockImplementationOnce(() => undefined);
    const unlocked = locker.unlock();
    await vi.advanceTimersByTimeAsync(5000);
    const lock = await unlocked;
    lock().catch(() => undefined);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(facility.lock).toHaveBeenCalledTimes(2);
  });

  it('gives nothing to lock with when the phone refuses to unlock, or cannot', async () => {
    const locker = start();
    facility.unlock.mockImplementationOnce((...[, err]: unknown[]) => (err as (error: string) => void)('refused'));
    await expect(locker.unlock()).rejects.toBe('refused');
    putPhoneAway();
    TestBed.resetTestingModule();
    await expect(start('ios').unlock()).rejects.toBeInstanceOf(NotFound);
  });
});
