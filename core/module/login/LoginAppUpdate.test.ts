/*
 * Checks isUpToDate() on a faked phone: which versions pass, how long a missing one is waited for,
 * and when the download starts. Log, loader and animation are mocks, while the tests set the
 * version on VersionService and answer through the open popups of PopupService.
 */
import { TestBed } from '@angular/core/testing';
import { LoginAppUpdate } from 'core/module/login/LoginAppUpdate';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { Log } from 'core/utils/log/Log';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';
import { pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { ApkUpdateLoader } from 'core/utils/update/ApkUpdateLoader';
import { VersionService } from 'core/utils/update/VersionService';

const download = vi.fn();
const animation = { startTransition: vi.fn(), stopTransition: vi.fn() };

beforeEach(() => {
  // The mocks are shared by the tests, and some of these count calls.
  vi.clearAllMocks();
  const log = { file: { quiet: vi.fn() }, warn: vi.fn() };
  TestBed.configureTestingModule({
    providers: [
      { provide: Log, useValue: log },
      { provide: ApkUpdateLoader, useValue: { download } },
      { provide: AnimationService, useValue: animation },
    ],
  });
});

afterEach(() => {
  vi.useRealTimers();
  putPhoneAway();
});

describe('The installed package', () => {
  // 8.1.0 is the limit itself and passes; a version that cannot be read counts as too old.
  it.each([
    ['8.1.0', true],
    ['8.10.0', true],
    ['8.0.9', false],
    ['unknown', false],
  ])('%s is new enough: %s', async (version, isUpToDate) => {
    pickUpPhone('android');
    service(VersionService).baseVersion = version;
    expect(await service(LoginAppUpdate).isUpToDate()).toBe(isUpToDate);
    expect(service(PopupService).open).toHaveLength(isUpToDate ? 0 : 1);
  });

  it('does not matter in a desktop browser', async () => {
    // No phone is picked up here, so the platform is a browser and no version is needed.
    expect(await service(LoginAppUpdate).isUpToDate()).toBe(true);
  });

  it('is waited for on a cold phone, but not for ever', async () => {
    vi.useFakeTimers();
    pickUpPhone('android');
    const [update, versions] = [service(LoginAppUpdate), service(VersionService)];
    const found = update.isUpToDate();
    await vi.advanceTimersByTimeAsync(3000);
    // The version turns up after 3000 ms, and 200 ms more are enough for it to be noticed.
    versions.baseVersion = '9.0.0';
    await vi.advanceTimersByTimeAsync(200);
    expect(await found).toBe(true);

    versions.baseVersion = undefined;
    const never = update.isUpToDate();
    // After 10.2 seconds without a version the wait has been given up.
    await vi.advanceTimersByTimeAsync(10_200);
    expect(await never).toBe(false);
    // One stop for each of the two waits, so the animation ends after a failed one too.
    expect(animation.stopTransition).toHaveBeenCalledTimes(2);
  });

  it('is renewed when the user wants it', async () => {
    pickUpPhone('ios');
    service(VersionService).baseVersion = '7.0.0';
    await service(LoginAppUpdate).isUpToDate();
    // isUpToDate() answers without waiting for the popup, so nothing is loaded before the user
    // agrees.
    expect(download).not.toHaveBeenCalled();
    service(PopupService).open[0].close(true);
    await vi.waitFor(() => expect(download).toHaveBeenCalledOnce());
  });
});
