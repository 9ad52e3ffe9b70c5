import { TestBed } from '@angular/core/testing';
import { Config } from 'core/utils/config/Config';
import { FileSystem } from 'core/utils/files/FileSystem';
import { InAppBrowser } from 'core/utils/InAppBrowser';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { Log } from 'core/utils/log/Log';
import type { Failure, Success } from 'core/utils/plugin/callbacks';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { ToastService } from 'core/utils/toast/ToastService';
import { ApkUpdateLoader } from 'core/utils/update/ApkUpdateLoader';
import { ApkUpdateDialog } from 'core/utils/update/dialog/ApkUpdateDialog';
import { UpdateDownloads } from 'core/utils/update/UpdateDownloads';
import { VersionService } from 'core/utils/update/VersionService';

const SERVER = 'https://packages.example/';

/** The phone's side: a download ends when the test says so. */
class FakeUpdater {
  readonly calls: string[] = [];
  ready = '';
  finish: () => void = () => undefined;
  private fail?: Failure;

  readonly current = {
    download: (url: string, _observer: object, ok: Success, err: Failure) => this.download(url, ok, err),
    getDownloadedUpdate: (ok: Success<object>) => ok({ app: { version: { name: this.ready } } }),
    ...this.common(),
  };
  readonly older = {
    setObserver: () => undefined,
    check: (_folder: string, ok: Success<object>) => ok({ version: '9.8.0', ready: this.ready === '9.8.0' }),
    ...this.common(),
    download: (ok: Success, err: Failure) => this.download('archive', ok, err),
  };

  private common() {
    return {
      install: (ok: Success) => {
        this.calls.push('install');
        ok();
      },
      stop: (ok: Success) => {
        this.fail?.('Stopped');
        ok();
      },
    };
  }

  private download(from: string, ok: Success, err: Failure): void {
    this.calls.push(`download ${from}`);
    this.fail = err;
    this.finish = () => {
      this.ready = '9.8.0';
      ok();
    };
  }
}

describe('The installation package', () => {
  const open = vi.fn();
  const openInExternalBrowser = vi.fn();
  const showShortToast = vi.fn();
  const warn = vi.fn();
  let updater: FakeUpdater;
  let manifest: object;

  function start(generation?: 'current' | 'older', kind: 'android' | 'ios' = 'android'): ApkUpdateLoader {
    const path = generation === 'current' ? 'plugins.apkUpdater' : 'plugins.apkUpdaterLegacy';
    pickUpPhone(kind, generation && { [path]: updater[generation] });
    const { android, ios } = TestBed.inject(Config).stage;
    Object.assign(android.update, { url: SERVER });
    android.store.url = 'https://store.example/android';
    ios.store.url = 'https://store.example/ios';
    const packages = TestBed.inject(ApkUpdateLoader);
    phoneIsReady();
    return packages;
  }

  const settle = () => vi.advanceTimersByTimeAsync(500);

  beforeEach(() => {
    vi.useFakeTimers();
    vi.clearAllMocks();
    updater = new FakeUpdater();
    manifest = { app: { version: { name: '9.8.0' } } };
    const log = { debug: vi.fn(), info: vi.fn(), warn, file: { info: vi.fn(), debug: vi.fn() } };
    const files = {
      getStandardDirectory: () => '',
      removeFile: () => Promise.reject(new Error('None')),
      readJSON: () => Promise.resolve(manifest),
    };
    const versions = {
      baseVersion: '9.0.0',
      isSigned: false,
      isBaseVersionAtLeast: (wanted: string) => wanted <= '9.0.0',
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: ApkUpdateDialog, useValue: { open } },
        { provide: FileSystem, useValue: files },
        { provide: InAppBrowser, useValue: { openInExternalBrowser } },
        { provide: Log, useValue: log },
        { provide: ToastService, useValue: { showShortToast } },
        { provide: UpdateDownloads, useValue: { download: () => Promise.resolve({}) } },
        { provide: VersionService, useValue: versions },
      ],
    });
  });

  afterEach(() => {
    vi.useRealTimers();
    putPhoneAway();
  });

  it.each([
    ['current', `download ${SERVER}Quillmaren.zip`],
    ['older', 'download archive'],
  ] as const)('that is too old is renewed by the %s updater, loaded once and then offered', async (kind, download) => {
    const packages = start(kind);
    packages.check('9.5.0');
    packages.check('9.5.0');
    await settle();
    expect([packages.downloading, updater.calls, open.mock.calls.length]).toEqual([true, [download], 0]);
    updater.finish();
    await settle();
    expect([packages.downloading, open.mock.calls.length]).toEqual([false, 1]);
    packages.check('9.5.0');
    await settle();
    expect([updater.calls, open.mock.calls.length]).toEqual([[download], 2]);
    (open.mock.lastCall as [{ install(): void }])[0].install();
    expect(updater.calls).toEqual([download, 'install']);
  });

  it.each([
    { what: 'is new enough', minimum: '9.0.0' },
    { what: 'is new enough for the server', minimum: '9.5.0', minVersion: '8.9.0' },
    { what: 'is as new as that of the server', minimum: '9.5.0', offered: '9.0.0' },
  ])('that $what stays', async ({ minimum, minVersion, offered = '9.8.0' }) => {
    manifest = { app: { version: { name: offered } }, minVersion };
    start('current').check(minimum);
    await settle();
    expect([updater.calls, open.mock.calls, warn.mock.calls]).toEqual([[], [], []]);
  });

  it('comes at once for whoever asks, also when it is being loaded already', async () => {
    const packages = start('current');
    packages.check('9.5.0');
    await settle();
    packages.download();
    await settle();
    expect(updater.calls).toHaveLength(2);
    updater.finish();
    await settle();
    expect(updater.calls.at(-1)).toBe('install');
    expect(TestBed.inject(AnimationService).loadingCtrl).toBeNull();
    expect(showShortToast).not.toHaveBeenCalled();
  });

  it('is not installed after the user has given up waiting', async () => {
    start('current').download();
    await vi.advanceTimersByTimeAsync(3500);
    TestBed.inject(AnimationService).loadingCtrl!.abort!();
    await settle();
    updater.finish();
    await settle();
    expect(updater.calls).toEqual([`download ${SERVER}Quillmaren.zip`]);
    expect(showShortToast).toHaveBeenCalledExactlyOnceWith('REQUEST_CANCELED');
  });

  it('that cannot be loaded is told to whoever asked', async () => {
    manifest = {};
    start('current').download();
    await settle();
    expect(showShortToast).toHaveBeenCalledExactlyOnceWith('NO_CONNECTION');
  });

  it.each(['android', 'ios'] as const)('without an updater comes from the store of %s', (kind) => {
    start(undefined, kind).download();
    expect(openInExternalBrowser).toHaveBeenCalledExactlyOnceWith(`https://store.example/${kind}`);
  });
});
