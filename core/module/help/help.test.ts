/*
 * Checks the reset, the about page and the offer of a new package. The reset tests run AppReset
 * together with UnsentWork and the popups on test storage, and stub the animation, the database
 * cleaner and the reload. Questions are answered by tapping the buttons of the open popup. The
 * about tests set the date and the installed versions, and the package tests replace the loader.
 */
import { TestBed } from '@angular/core/testing';
import { AboutController } from 'core/module/help/AboutController';
import { AppReset } from 'core/module/help/AppReset';
import { HelpController } from 'core/module/help/HelpController';
import { OfflineModeStorage } from 'core/module/offlineMode/OfflineModeStorage';
import { registerDataClasses } from 'core/start/models';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { Device } from 'core/utils/platform/Device';
import { PopupService } from 'core/utils/popup/PopupService';
import { ReloadService } from 'core/utils/ReloadService';
import { service } from 'core/utils/service';
import { DBStorageCleaner } from 'core/utils/storage/database/adapter/DBStorageCleaner';
import { testStorage } from 'core/utils/storage/testing/storage';
import { SyncRequestIndexedUserStorage } from 'core/utils/sync/SyncRequestIndexedUserStorage';
import { registerSyncStores } from 'core/utils/sync/syncStores';
import { ApkUpdateLoader } from 'core/utils/update/ApkUpdateLoader';

/** Machines are busy. */
const PATIENCE = { timeout: 60_000 };

describe('The reset of the app', () => {
  const clean = vi.fn(() => Promise.resolve());
  // Runs the removal at once and returns its promise, so awaiting the reset also awaits the
  // removal, without any reload.
  const reloadAfter = vi.fn((removal: () => Promise<void>) => removal());

  beforeAll(() => {
    registerDataClasses();
    registerSyncStores();
  });
  beforeEach(() => {
    // Forgets the recorded calls but keeps the implementations, so `reloadAfter` still runs the
    // removal in the next test.
    vi.clearAllMocks();
    localStorage.clear();
    TestBed.configureTestingModule({
      providers: [
        ...testStorage(),
        { provide: AnimationService, useValue: { startTransition: vi.fn() } },
        { provide: DBStorageCleaner, useValue: { clean } },
        { provide: ReloadService, useValue: { reloadAfter } },
      ],
    });
    // UnsentWork takes the user ids from keys of this form. Without this record it would not look
    // into the queue of user 7, and the cases below would miss their warnings.
    localStorage.setItem('qlm_user_7_theme', '["light"]');
  });
  afterEach(() => localStorage.clear());

  // The popup opens only after the search for unsent work, which may use its full two seconds.
  // Rejecting makes waitFor try again until a popup is there.
  const question = () =>
    vi.waitFor(() => service(PopupService).open[0] ?? Promise.reject(new Error('Nothing asked')), PATIENCE);
  async function answer(text: string): Promise<void> {
    const popup = await question();
    popup.tap(
      popup.buttons.find((button) => button.text === text)!,
      new Event('click'),
    );
  }
  // The id has to match the one in the stored key above.
  const queue = (options: Partial<HTTPReqOptions>) =>
    new SyncRequestIndexedUserStorage({ id: 7 }).add(
      new HTTPRequest({ method: 'POST', url: 'https://x/incident', options: new HTTPReqOptions(options) }),
    );

  // The spy sits on the prototype because UnsentWork creates its own storage object for each
  // search.
  const iterate = () => vi.spyOn(SyncRequestIndexedUserStorage.prototype, 'iterate');

  it('leaves nothing, and starts the app anew also when the databases stay', async () => {
    clean.mockRejectedValueOnce(new Error('locked'));
    // Not awaited yet: `ask` finishes only once the popup has been answered.
    const reset = service(AppReset).ask();
    await answer('Yes');
    await reset;
    expect(reloadAfter).toHaveBeenCalledOnce();
    expect(localStorage).toHaveLength(0);
  });

  it('does nothing without a yes', async () => {
    const reset = service(AppReset).ask();
    await answer('No');
    await reset;
    expect([reloadAfter.mock.calls, clean.mock.calls]).toEqual([[], []]);
  });

  // Work is recognised by the type in its description, so a request with empty options gives no
  // warning. A failed read is caught and counts as work. The read that does not end loses the race
  // against the two-second delay, which also resolves to true.
  it.each<[string, () => unknown, warned: boolean]>([
    ['nothing', () => undefined, false],
    ['what the app sends by itself', () => queue({}), false],
    ["a user's incident", () => queue({ description: { type: 'INCIDENT' } }), true],
    ['a scan without a login', () => service(OfflineModeStorage).set([{ classifier: 'AA' }]), true],
    ['a queue that cannot be read', () => iterate().mockRejectedValueOnce(new Error('damaged')), true],
    ['a queue that does not answer', () => iterate().mockReturnValueOnce(new Promise(() => undefined)), true],
  ])('warns of unsent work: %s', async (_what, prepare, warned) => {
    await prepare();
    void service(AppReset).ask();
    // Without a template the result would be undefined, which fails in both directions instead of
    // passing as "no warning".
    expect((await question()).settings.template?.includes('not yet been transferred')).toBe(warned);
  });
});

describe('The about screen', () => {
  beforeAll(registerIcons);
  afterEach(() => {
    vi.useRealTimers();
    // The versions live in an object shared by the whole module, so they must not leak into later
    // tests.
    Device.installedVersion.js = Device.installedVersion.base = undefined;
  });

  // In the first row the clock lags behind, so 2021 is shown, and two equal versions appear as
  // one. In the second they differ, and the base version follows in brackets.
  it.each([
    { today: '2019-05-01', js: '9.8.0', base: '9.8.0', version: 'Version: 9.8.0 ©', years: '2014–2021' },
    { today: '2026-05-01', js: '9.9.1', base: '9.8.0', version: 'Version: 9.9.1 (9.8.0) ©', years: '2014–2026' },
  ])('tells $version $years', ({ today, js, base, version, years }) => {
    // Only Date is replaced; timers keep running for real.
    vi.useFakeTimers({ now: new Date(today), toFake: ['Date'] });
    Object.assign(Device.installedVersion, { js, base });
    const page = TestBed.createComponent(AboutController);
    page.detectChanges();
    const text = (page.nativeElement as HTMLElement).textContent.replace(/\s+/g, ' ');
    expect(text).toContain(version);
    expect(text).toContain(years);
  });
});

describe('A new installation package', () => {
  const updater = { pluginInstalled: vi.fn(), download: vi.fn() };

  beforeEach(() => {
    vi.clearAllMocks();
    TestBed.configureTestingModule({ providers: [...testStorage(), { provide: ApkUpdateLoader, useValue: updater }] });
  });
  // Creates a new component each time, because the entries are fixed at creation and would not
  // follow a changed answer of `pluginInstalled`.
  const reinstall = () => {
    const { entries } = TestBed.createComponent(HelpController).componentInstance;
    return entries.find(({ label }) => label === 'UPDATE_APP')?.run;
  };

  it('is offered where the phone can install one, and asked for once', async () => {
    updater.pluginInstalled.mockReturnValue(false);
    expect(reinstall()).toBeUndefined();

    updater.pluginInstalled.mockReturnValue(true);
    const run = reinstall()!;
    // Two runs without waiting act as a quick double tap, which must leave a single question open.
    void run();
    void run();
    const { open } = service(PopupService);
    await vi.waitFor(() => expect(open).toHaveLength(1));
    expect(updater.download).not.toHaveBeenCalled();
    open[0].tap(
      open[0].buttons.find(({ text }) => text === 'Yes')!,
      new Event('click'),
    );
    // The download starts only after the confirmation promise has resolved, so it cannot be
    // expected right after the tap.
    await vi.waitFor(() => expect(updater.download).toHaveBeenCalledOnce());
  });
});
