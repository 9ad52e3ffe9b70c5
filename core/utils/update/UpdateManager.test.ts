import { TestBed } from '@angular/core/testing';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Screens } from 'core/utils/navigation/Screens';
import { StateService } from 'core/utils/navigation/StateService';
import { Platform } from 'core/utils/platform/Platform';
import { ApkUpdateLoader } from 'core/utils/update/ApkUpdateLoader';
import { AppStoreUpdateLoader } from 'core/utils/update/AppStoreUpdateLoader';
import { AutoUpdateLoader } from 'core/utils/update/AutoUpdateLoader';
import { ClientStorage } from 'core/utils/update/ClientStorage';
import { UpdateManager } from 'core/utils/update/UpdateManager';
import { VersionService } from 'core/utils/update/VersionService';

const HOUR_MS = 60 * 60 * 1000;

describe('The search for updates', () => {
  const scripts = { check: vi.fn() };
  const packages = { check: vi.fn(), pluginInstalled: () => hasUpdater };
  const store = { check: vi.fn() };
  const versions = { baseVersion: '9.0.0', isSigned: false };
  let hasUpdater: boolean;
  let isLoggedIn: boolean;
  let platform: { isAndroid: boolean; isBrowser: boolean; majorVersion: number; onReady(): void };

  beforeEach(() => {
    vi.useFakeTimers();
    vi.clearAllMocks();
    hasUpdater = true;
    isLoggedIn = false;
    platform = {
      isAndroid: true,
      isBrowser: false,
      majorVersion: 9,
      onReady: () => undefined,
      ...{ onPause: vi.fn(), onResume: vi.fn() },
    };
    Object.assign(versions, { baseVersion: '9.0.0', isSigned: false });
    delete window.BOOTSTRAP_OK;
    TestBed.configureTestingModule({
      providers: [
        { provide: ApkUpdateLoader, useValue: packages },
        { provide: AppStoreUpdateLoader, useValue: store },
        { provide: AutoUpdateLoader, useValue: scripts },
        { provide: Log, useValue: { file: { info: vi.fn() } } },
        { provide: Platform, useFactory: () => platform },
        { provide: Screens, useValue: { firstScreenDrawn: Promise.resolve() } },
        { provide: StateService, useValue: { isLoggedIn: () => isLoggedIn } },
        { provide: VersionService, useValue: versions },
      ],
    });
    TestBed.inject(Config).stage.update.url = 'https://updates.example/';
  });

  afterEach(() => {
    vi.useRealTimers();
    localStorage.clear();
  });

  async function start(): Promise<void> {
    void TestBed.inject(UpdateManager).start();
    await vi.advanceTimersByTimeAsync(1000);
    expect(window.BOOTSTRAP_OK).toBe(true); // whatever else is switched off
  }

  it('begins with the first screen, and disturbs a guard at work only every four hours', async () => {
    await start();
    const hooks = TestBed.inject(HookService);
    const checksAfter = async (ms: number, hook: 'RESET_APP' | 'APP_RESUMED') => {
      const before = scripts.check.mock.calls.length;
      await vi.advanceTimersByTimeAsync(ms);
      hooks.execute(hook);
      return scripts.check.mock.calls.length - before;
    };
    expect(scripts.check).toHaveBeenCalledOnce();
    expect(await checksAfter(10_000, 'RESET_APP')).toBe(0);
    expect(await checksAfter(20_000, 'APP_RESUMED')).toBe(1);
    isLoggedIn = true;
    expect(await checksAfter(3 * HOUR_MS, 'APP_RESUMED')).toBe(0);
    expect(await checksAfter(2 * HOUR_MS, 'APP_RESUMED')).toBe(1);
  });

  it('waits after a pause, and comes at once when somebody asks', async () => {
    const updates = TestBed.inject(UpdateManager);
    updates.pause();
    updates.check(15_000);
    expect(scripts.check).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(2000);
    updates.check();
    expect(scripts.check).toHaveBeenCalledOnce();
  });

  it.each([
    ['in a desktop browser', () => (platform.isBrowser = true)],
    ['without an update server', () => (TestBed.inject(Config).stage.update.url = undefined)],
    ['when it is switched off', () => (TestBed.inject(Config).stage.update.automatic = false)],
  ])('does not happen %s', async (_, prepare) => {
    prepare();
    await start();
    TestBed.inject(HookService).execute('RESET_APP');
    expect(scripts.check).not.toHaveBeenCalled();
  });

  it.each([
    { minimum: '8.1.0', needed: '8.1.0' },
    { minimum: '8.1.0', android: 13, needed: '9.1.5' },
    { minimum: '8.1.0', client: 7, needed: '9.1.5' },
    { minimum: '8.1.0', isSigned: true, needed: '8.9.10' },
    { minimum: '9.8.0', android: 13, client: 7, isSigned: true, needed: '9.8.0' },
    { minimum: 'NOT_SET', android: 13, needed: 'NOT_SET' },
  ])('wants package $needed: $minimum, Android $android, client $client, signed $isSigned', async (given) => {
    const { stage } = TestBed.inject(Config);
    stage.minBaseVersion = given.minimum;
    stage.android.update.testClients = [7];
    if (given.client) TestBed.inject(ClientStorage).set(given.client);
    platform.majorVersion = given.android ?? 9;
    versions.isSigned = !!given.isSigned;
    await start();
    expect(packages.check).toHaveBeenCalledExactlyOnceWith(given.needed);
    expect(store.check).not.toHaveBeenCalled();
  });

  it('sends to the store who has no updater, and nobody whose package cannot be renewed', async () => {
    hasUpdater = false;
    await start();
    expect(store.check).toHaveBeenCalledOnce();
    versions.baseVersion = '8.15.6';
    TestBed.inject(UpdateManager).check();
    await vi.advanceTimersByTimeAsync(1000);
    expect(store.check).toHaveBeenCalledOnce();
    expect(packages.check).not.toHaveBeenCalled();
  });
});
