/*
 * Checks how a file is handed to the phone's viewer and what follows when no viewer takes it. A
 * fake phone with a viewer that accepts PDF alone is put in place before each test, and the
 * services for log, messages and usage are replaced by stubs, so the tests judge by the calls that
 * arrive there.
 */
import { TestBed } from '@angular/core/testing';
import { FileOpenerPlugin } from 'core/utils/files/FileOpenerPlugin';
import { Log } from 'core/utils/log/Log';
import { pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { ToastService } from 'core/utils/toast/ToastService';
import { UsageRecorder } from 'core/utils/usage/UsageRecorder';

interface Callbacks {
  success(): void;
  error(reason: unknown): void;
}

describe('A file for another app', () => {
  const toasts = { showLongToast: vi.fn() };
  const usage = { FEATURE: { FILES: 'files' }, add: vi.fn() };
  /** This phone shows nothing but PDF. */
  const open = vi.fn((_path: string, type: string, { success, error }: Callbacks) =>
    type === 'application/pdf' ? success() : error('No viewer'),
  );

  beforeEach(() => {
    // Forgets the calls of the shared mocks but keeps the behaviour given to `open`.
    vi.clearAllMocks();
    pickUpPhone('android', { 'cordova.plugins.fileOpener2': { open } });
    TestBed.configureTestingModule({
      providers: [
        { provide: Log, useValue: { warn: vi.fn() } },
        { provide: ToastService, useValue: toasts },
        { provide: UsageRecorder, useValue: usage },
      ],
    });
  });

  afterEach(() => putPhoneAway());

  it('is shown by the one for its type', async () => {
    // The ending is in capitals, so the type must be found regardless of case; otherwise the
    // viewer would refuse.
    await TestBed.inject(FileOpenerPlugin).open('file:///data/Site plan.PDF');
    expect(toasts.showLongToast).not.toHaveBeenCalled();
    expect(usage.add).toHaveBeenCalledExactlyOnceWith('files');
  });

  it('that no app can show is told to the user and to the caller', async () => {
    await expect(TestBed.inject(FileOpenerPlugin).open('file:///data/plan.xyz')).rejects.toBe('No viewer');
    const words = { i18nParam: { fileEnding: '.xyz' } };
    expect(toasts.showLongToast).toHaveBeenCalledExactlyOnceWith('FILE_TYPE_IS_NOT_SUPPORTED', words);
    // An attempt counts as usage even when it fails.
    expect(usage.add).toHaveBeenCalledOnce();
  });
});
