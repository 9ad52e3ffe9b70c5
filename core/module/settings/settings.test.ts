/*
 * Tests the settings menu, the camera settings and the sound settings on their component classes,
 * mostly without looking at the page. The camera part uses the real DAO and storage, so it covers
 * the way from an edit to the stored record and back. The sound part replaces volume control,
 * audio and tag reader by mocks and runs on a fake clock, because the screen waits before it sets
 * the volume and plays the sample.
 */
import { TestBed } from '@angular/core/testing';
import { CameraSettingsController } from 'core/module/settings/camera/CameraSettingsController';
import { CameraSettingsStorage } from 'core/module/settings/CameraSettingsStorage';
import { SettingsController } from 'core/module/settings/SettingsController';
import { SoundSettingsController } from 'core/module/settings/sound/SoundSettingsController';
import { AudioService } from 'core/utils/audio/AudioService';
import { VolumeControlPlugin } from 'core/utils/audio/VolumeControlPlugin';
import { StateService } from 'core/utils/navigation/StateService';
import { NFCService } from 'core/utils/nfc/NFCService';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';
import { VersionService } from 'core/utils/update/VersionService';

const user = () => ({ id: 7 });

// The mocks of the sound settings are made once for all tests, and localStorage outlives the
// injector. Without clearing both, call counts and stored settings would leak into the next test.
beforeEach(() => {
  vi.clearAllMocks();
  localStorage.clear();
});

it('The settings lead only to screens of a session: on others a lone worker has no alarm', () => {
  TestBed.configureTestingModule({ providers: testStorage({ user }) });
  const { groups } = TestBed.createComponent(SettingsController).componentInstance;
  const screens = groups.flat().map(({ screen }) => screen);
  // All four entries appear only where the platform is not iOS; there the first two would be
  // missing.
  expect(screens).toEqual(['CAMERA_SETTINGS', 'SOUND_SETTINGS', 'FEEDBACK', 'ABOUT']);
  expect(screens.filter((screen) => !service(StateService).isLoggedIn(screen))).toEqual([]);
});

describe('The camera settings', () => {
  const open = (): CameraSettingsController => {
    const screen = TestBed.createComponent(CameraSettingsController).componentInstance;
    // No navigation takes place in the test, so the step that comes before entering the screen is
    // called by hand.
    screen.beforeEnter();
    return screen;
  };
  beforeEach(() => TestBed.configureTestingModule({ providers: testStorage({ user }) }));

  it('are stored when they are applied, and forgotten when the screen is left', () => {
    const screen = open();
    expect(screen.isChanged).toBe(false);
    screen.settings.nQuality = 80;
    expect(screen.isChanged).toBe(true);
    screen.beforeEnter();
    // Nothing was stored yet, so the default quality of 50 is back.
    expect(screen.settings.nQuality).toBe(50);

    screen.settings.nQuality = 80;
    screen.apply();
    expect([screen.isChanged, service(CameraSettingsStorage).get()]).toEqual([
      false,
      expect.objectContaining({ nQuality: 80 }),
    ]);
    screen.showDefaults();
    // The defaults are only shown: the screen has 50 again and differs from the applied 80, which
    // remains in the storage.
    expect([screen.isChanged, service(CameraSettingsStorage).get()?.nQuality]).toEqual([true, 80]);
  });

  it('of older versions are understood', () => {
    // The quality is stored as a text and must come out as a number, while bCompress is missing
    // and comes from the defaults.
    service(CameraSettingsStorage).set({ nQuality: '60', bAllowEdit: true });
    expect(open().settings).toMatchObject({ nQuality: 60, bCompress: true, bAllowEdit: true });
    // The limit itself already counts as without editing. The stored bAllowEdit is still true, but
    // load overrides it.
    service(VersionService).baseVersion = '8.13.0';
    expect([open().settings.bAllowEdit, open().canEditPictures]).toEqual([false, false]);
  });
});

describe('The sound settings', () => {
  const control = { getVolume: vi.fn(), setVolume: vi.fn() };
  const audio = { SOUNDS: { BEEP: 'beep' }, play: vi.fn() };
  const nfc = { restart: vi.fn() };
  let screen: SoundSettingsController;

  beforeEach(() => {
    // The fake clock has to be there before the screen starts any delay, or that delay would run
    // in real time.
    vi.useFakeTimers();
    TestBed.configureTestingModule({
      providers: [
        ...testStorage({ user }),
        { provide: AudioService, useValue: audio },
        { provide: NFCService, useValue: nfc },
        { provide: VolumeControlPlugin, useValue: control },
      ],
    });
    // Set again for every test, because one of them makes it reject and clearing the calls is not
    // meant to undo that.
    control.setVolume.mockResolvedValue(undefined);
    screen = TestBed.createComponent(SoundSettingsController).componentInstance;
  });
  afterEach(() => vi.useRealTimers());

  async function open(volume: Promise<number>): Promise<void> {
    control.getVolume.mockReturnValue(volume);
    screen.beforeEnter();
    // Moving on by 0 ms lets the promise of the volume settle without using up any of the delays.
    await vi.advanceTimersByTimeAsync(0);
  }

  // The volume is shown in steps of ten, and a half goes up: 44 becomes 40, 45 becomes 50.
  it.each([
    [44, 40],
    [45, 50],
  ])('show the volume %i as %i', async (volume, shown) => {
    await open(Promise.resolve(volume));
    expect(screen.volume).toBe(shown);
  });

  it('set the volume once, when the user has found it, and let him hear it', async () => {
    await open(Promise.resolve(50));
    // Each change comes 500 ms after the one before and starts the wait anew, so 60 and 70 are
    // never set.
    for (const volume of [60, 70, 80]) {
      screen.changeVolume(volume);
      await vi.advanceTimersByTimeAsync(500);
    }
    expect(control.setVolume).not.toHaveBeenCalled();
    // Now 900 ms have passed since the change to 80: the volume is set, but the sample is still to
    // come. It has played by 1000 ms.
    await vi.advanceTimersByTimeAsync(400);
    expect(control.setVolume).toHaveBeenCalledExactlyOnceWith(80);
    expect(audio.play).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(100);
    expect(audio.play).toHaveBeenCalledExactlyOnceWith('beep');

    screen.changeVolume(90);
    // Back at the volume that is already set before the wait is over, so no second call follows.
    screen.changeVolume(80);
    await vi.advanceTimersByTimeAsync(2000);
    expect(control.setVolume).toHaveBeenCalledOnce();
  });

  it('play the sample also where the phone does not let the volume be changed', async () => {
    control.setVolume.mockRejectedValue('No volume');
    await open(Promise.reject(new Error('No volume')));
    // When the volume cannot be read, the screen shows 50.
    expect(screen.volume).toBe(50);
    screen.changeVolume(60);
    await vi.advanceTimersByTimeAsync(1000);
    // Setting the volume fails as well, yet the sample must still be heard.
    expect(audio.play).toHaveBeenCalledOnce();
  });

  it('reach the tag reader at once', async () => {
    await open(Promise.resolve(50));
    screen.saveScan(false);
    expect(nfc.restart).toHaveBeenCalledOnce();
    // Changed on the screen but not saved, so entering again brings back the stored false. The
    // other two were never stored and are on.
    screen.scan = true;
    screen.beforeEnter();
    expect([screen.scan, screen.geofence, screen.job]).toEqual([false, true, true]);
  });
});
