/*
 * Checks for four combinations of platform and package version what isUpToDate returns, how many
 * popups it opens and whether a download starts. Platform, popups, versions and loader are
 * replaced by plain objects.
 */
import { TestBed } from '@angular/core/testing';
import { FormFetchAppUpdater } from 'core/module/task/form/ui/FormFetchAppUpdater';
import { Platform } from 'core/utils/platform/Platform';
import { PopupService } from 'core/utils/popup/PopupService';
import { ApkUpdateLoader } from 'core/utils/update/ApkUpdateLoader';
import { VersionService } from 'core/utils/update/VersionService';

describe('Earlier forms', () => {
  it.each([
    { phone: 'isAndroid', version: '8.2.0', isUpToDate: true, downloads: 0 },
    { phone: 'isAndroid', version: '8.1.9', isUpToDate: false, downloads: 1 },
    { phone: 'isIOS', version: '8.1.9', isUpToDate: false, downloads: 0 },
    { phone: 'isBrowser', version: 'NOT_SET', isUpToDate: true, downloads: 0 },
  ])('with package $version, $phone: $isUpToDate', async ({ phone, version, isUpToDate, downloads }) => {
    const download = vi.fn();
    // Stands for both popups, so its count does not tell them apart. As a confirmation it means
    // that the user agrees.
    const ask = vi.fn(() => Promise.resolve(true));
    TestBed.configureTestingModule({
      providers: [
        { provide: Platform, useValue: { [phone]: true, onReady: () => undefined } },
        { provide: ApkUpdateLoader, useValue: { download } },
        { provide: PopupService, useValue: { create: ask, confirm: ask } },
        { provide: VersionService, useValue: { isBaseVersionAtLeast: (wanted: string) => wanted <= version } },
      ],
    });
    expect(TestBed.inject(FormFetchAppUpdater).isUpToDate()).toBe(isUpToDate);
    // The popup is requested synchronously, but the download starts only after its promise has
    // resolved, one microtask later.
    await Promise.resolve();
    expect(ask).toHaveBeenCalledTimes(isUpToDate ? 0 : 1);
    expect(download).toHaveBeenCalledTimes(downloads);
  });
});
