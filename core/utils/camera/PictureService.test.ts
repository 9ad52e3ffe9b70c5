/*
 * Drives `PictureService` against a fake phone whose camera is the mock `getPicture`, and looks at
 * what the camera was asked for, what the caller gets and what is left of the tag. `start` builds
 * the phone and the services, so a test calls it before it touches either. The last group plays
 * the other path: a picture arrives with a `resume` event instead of an answer, and
 * `getCachedImage` hands it to the owner of the stored tag.
 */
import { TestBed } from '@angular/core/testing';
import { CameraSettingsDAO } from 'core/module/settings/CameraSettingsDAO';
import { PictureService } from 'core/utils/camera/PictureService';
import { PictureSessionStorage } from 'core/utils/camera/PictureSessionStorage';
import { Config } from 'core/utils/config/Config';
import { UserCanceledException } from 'core/utils/errors/$error';
import { testStorage } from 'core/utils/storage/testing/storage';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { CAMERA_SETTINGS } from 'core/utils/tokens/CAMERA_SETTINGS';
import { VersionService } from 'core/utils/update/VersionService';

const PICTURE = 'file:///data/cache/1.jpg';

type Answer = (path: string) => void;

describe('PictureService', () => {
  const statusBar = { show: vi.fn(), hide: vi.fn() };
  const getPicture = vi.fn<(ok: Answer, err: Answer, options: object) => void>();
  let pictures: PictureService;

  // The order counts. `Config` builds its stage at the first use and then hands out the same
  // object, so `persist` is switched off before `PictureService` and its storage come into being.
  // Injecting the service also creates `InterruptedPicture`, before the phone reports that it is
  // ready.
  function start(kind: 'android' | 'ios' = 'android'): void {
    pickUpPhone(kind, { 'navigator.camera': { getPicture }, StatusBar: statusBar });
    TestBed.configureTestingModule({
      providers: [
        ...testStorage({ user: () => ({ id: 7 }) }),
        { provide: CAMERA_SETTINGS, useExisting: CameraSettingsDAO },
      ],
    });
    TestBed.inject(Config).stage.session.persist = false;
    pictures = TestBed.inject(PictureService);
    phoneIsReady();
  }

  // `vi.clearAllMocks` forgets calls but keeps implementations. Without this a test that lets the
  // camera fail would pass its answer on to the next one.
  beforeEach(() => {
    getPicture.mockImplementation((ok) => ok(PICTURE));
  });

  afterEach(() => {
    vi.clearAllMocks();
    vi.useRealTimers();
    localStorage.clear();
    putPhoneAway();
  });

  // Follows the steps of `limitSize`: 100 and 90 both reach the step from 90 on, which gives 3500
  // pixels and lowers the quality to 80, while 20 falls through to the last step with 1500. A
  // stored text '70' has to arrive as a number. Without compression no size is set at all.
  it.each([
    { stored: {}, quality: 50, size: 2500 },
    { stored: { nQuality: 100 }, quality: 80, size: 3500 },
    { stored: { nQuality: 90 }, quality: 80, size: 3500 },
    { stored: { nQuality: '70' }, quality: 70, size: 3000 },
    { stored: { nQuality: 20 }, quality: 20, size: 1500 },
    { stored: { nQuality: 20, bCompress: false }, quality: 100, size: undefined },
  ])('asks the camera for quality $quality and $size pixels with $stored', async ({ stored, quality, size }) => {
    start();
    TestBed.inject(CameraSettingsDAO).save(stored as never);
    await pictures.select();
    const request = getPicture.mock.calls[0][2];
    expect(request).toMatchObject({ quality, sourceType: 0, destinationType: 1, correctOrientation: true });
    expect(request).toHaveProperty('allowEdit', false);
    // Read on its own because `toMatchObject` would insist on the key being there, even for
    // undefined.
    expect((request as { targetWidth?: number }).targetWidth).toBe(size);
  });

  it('remembers what the picture is for as long as the camera or the library is open', async () => {
    start();
    const tag = TestBed.inject(PictureSessionStorage);
    let during: unknown;
    // Reads the tag at the moment the camera is open, which proves that it was stored before and
    // not merely at some time.
    getPicture.mockImplementation((ok) => {
      during = tag.get();
      ok(PICTURE);
    });
    expect(await pictures.take(17)).toBe(PICTURE);
    expect([during, tag.get()]).toEqual([17, undefined]);
    expect(await pictures.select(18)).toBe(PICTURE);
    expect([during, tag.get()]).toEqual([18, undefined]);
  });

  // The camera waits for the tag or for 1000 ms, whichever ends first: 300 against 1000 gives 300,
  // and 20,000 against 1000 gives 1000.
  it.each([
    { storedAfterMs: 300, opensAfterMs: 300 },
    { storedAfterMs: 20_000, opensAfterMs: 1000 },
  ])('opens the camera after $opensAfterMs ms when the tag is stored after $storedAfterMs ms', async (times) => {
    vi.useFakeTimers();
    start();
    const stored = new Promise<void>((resolve) => setTimeout(resolve, times.storedAfterMs));
    vi.spyOn(TestBed.inject(PictureSessionStorage), 'set').mockReturnValue(stored);
    // Not awaited, since it goes on only when the test moves the clock.
    void pictures.take(17);
    await vi.advanceTimersByTimeAsync(times.opensAfterMs - 1);
    expect(getPicture).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(getPicture).toHaveBeenCalledTimes(1);
  });

  // Both failures leave `open` through its `finally`, so the tag is gone although no picture came.
  it('tells a user who declined from a camera that failed, and cleans up after both', async () => {
    start();
    getPicture.mockImplementation((_ok, err) => err('No Image Selected'));
    await expect(pictures.take(17)).rejects.toBeInstanceOf(UserCanceledException);
    getPicture.mockImplementation((_ok, err) => err('broken'));
    await expect(pictures.take(17)).rejects.toBe('broken');
    expect(TestBed.inject(PictureSessionStorage).get()).toBeUndefined();
  });

  // An unknown version counts as older than 8.1.0, and 8.1.0 itself already belongs to the steady
  // ones. As `show` is counted too, a bar that stays hidden fails the test.
  it.each([
    { kind: 'ios' as const, version: undefined, hidden: 1 },
    { kind: 'ios' as const, version: '8.0.9', hidden: 1 },
    { kind: 'ios' as const, version: '8.1.0', hidden: 0 },
    { kind: 'android' as const, version: '8.0.9', hidden: 0 },
  ])('hides the status bar $hidden times on $kind with package $version', async ({ kind, version, hidden }) => {
    start(kind);
    TestBed.inject(VersionService).baseVersion = version;
    await pictures.select();
    expect(statusBar.hide).toHaveBeenCalledTimes(hidden);
    expect(statusBar.show).toHaveBeenCalledTimes(hidden);
  });

  describe('after Android has ended the app while the camera was open', () => {
    const NOW = new Date('2026-05-04T10:00:00Z').getTime();

    beforeEach(() => {
      vi.useFakeTimers({ now: NOW });
      start();
    });

    // Cordova on Android hands over the result of a plugin call that outlived the app as
    // `pendingResult` of the `resume` event.
    function resume(result: unknown, pluginServiceName = 'Camera', pluginStatus = 'OK'): void {
      const pendingResult = { pluginServiceName, pluginStatus, result };
      document.dispatchEvent(Object.assign(new Event('resume'), { pendingResult }));
    }

    // The clock is moved between the question and the `await`, so that a timer inside
    // `getCachedImage` can run out. The default owner 17 matches the tag that the tests store.
    async function ask(owners: unknown[] = [17]) {
      const answer = pictures.getCachedImage((tag) => owners.find((owner) => owner === tag));
      await vi.advanceTimersByTimeAsync(1000);
      return answer;
    }

    it('gives the picture once, to its owner only, also when it came long before anybody asked', async () => {
      await TestBed.inject(PictureSessionStorage).set(17);
      resume(`file:///cache/${NOW}.jpg`);
      await vi.advanceTimersByTimeAsync(120_000); // the user was asked whether he wants to go on
      // Must come before the right owner asks: a picture whose tag nobody recognises keeps both
      // its path and its tag.
      expect(await ask([16, undefined])).toBeUndefined();
      expect(await ask()).toEqual({ path: `file:///cache/${NOW}.jpg`, owner: 17 });
      resume(PICTURE);
      expect(await ask()).toBeUndefined();
      expect(TestBed.inject(PictureSessionStorage).get()).toBeUndefined();
    });

    // A name that is a time 50 seconds before `NOW` passes and one of 70 seconds before does not.
    // A time that lies years back passes again, as does a name without any, so age alone does not
    // decide.
    it.each([
      { name: `${NOW - 50_000}.jpg`, given: true },
      { name: `${NOW - 70_000}.jpg`, given: false },
      { name: '1630000000000.jpg', given: true },
      { name: 'holiday.jpg', given: true },
    ])('$name is given: $given', async ({ name, given }) => {
      await TestBed.inject(PictureSessionStorage).set(17);
      resume(`file:///cache/${name}`);
      expect(!!(await ask())).toBe(given);
    });

    // With no usable path `getCachedImage` does not wait for an owner: it drops the tag at once,
    // and a later picture cannot be taken for this one.
    it('gives nothing of other apps, of a camera that was closed, or without an answer', async () => {
      await TestBed.inject(PictureSessionStorage).set(17);
      resume(PICTURE, 'Scanner');
      resume({ code: 1 });
      resume('No Image Selected', 'Camera', 'Error');
      expect(await ask()).toBeUndefined();
      expect(TestBed.inject(PictureSessionStorage).get()).toBeUndefined();
    });
  });
});
