import { TestBed } from '@angular/core/testing';
import { FormFetchAppUpdater } from 'core/module/task/form/ui/FormFetchAppUpdater';
import { Config } from 'core/utils/config/Config';
import { InAppBrowser } from 'core/utils/InAppBrowser';
import { Platform } from 'core/utils/platform/Platform';
import { PopupService } from 'core/utils/popup/PopupService';
import { VersionService } from 'core/utils/update/VersionService';

describe('Earlier forms', () => {
  it.each([
    { phone: 'isAndroid', version: '8.2.0', isUpToDate: true, opened: [] },
    { phone: 'isAndroid', version: '8.1.9', isUpToDate: false, opened: ['https://apk'] },
    { phone: 'isIOS', version: '8.1.9', isUpToDate: false, opened: [] },
    { phone: 'isBrowser', version: 'NOT_SET', isUpToDate: true, opened: [] },
  ])('with package $version, $phone: $isUpToDate', async ({ phone, version, isUpToDate, opened }) => {
    const openInExternalBrowser = vi.fn();
    const create = vi.fn(() => Promise.resolve({ confirmed: true }));
    TestBed.configureTestingModule({
      providers: [
        { provide: Platform, useValue: { [phone]: true, onReady: () => undefined } },
        { provide: InAppBrowser, useValue: { openInExternalBrowser } },
        { provide: PopupService, useValue: { create } },
        { provide: VersionService, useValue: { isBaseVersionAtLeast: (wanted: string) => wanted <= version } },
      ],
    });
    TestBed.inject(Config).stage.android.update.downloadPage = 'https://apk';
    expect(TestBed.inject(FormFetchAppUpdater).isUpToDate()).toBe(isUpToDate);
    await Promise.resolve();
    expect(create).toHaveBeenCalledTimes(isUpToDate ? 0 : 1);
    expect(openInExternalBrowser.mock.calls.flat()).toEqual(opened);
  });
});
