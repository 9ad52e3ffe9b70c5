/*
 * Tells whether the installed package is new enough for earlier forms, and if not, opens a popup
 * about the update. The answer comes at once, while the popup runs on by itself.
 */
import { Injectable, inject } from '@angular/core';
import { Platform } from 'core/utils/platform/Platform';
import { PopupService } from 'core/utils/popup/PopupService';
import { ApkUpdateLoader } from 'core/utils/update/ApkUpdateLoader';
import { VersionService } from 'core/utils/update/VersionService';

/** Older packages cannot load earlier forms. */
const OLDEST_BASE_VERSION = '8.2.0';

@Injectable({ providedIn: 'root' })
export class FormFetchAppUpdater {
  private readonly packages = inject(ApkUpdateLoader);
  private readonly platform = inject(Platform);
  private readonly popups = inject(PopupService);
  private readonly versions = inject(VersionService);

  /** Otherwise the user learns how to get a newer app. */
  isUpToDate(): boolean {
    if (this.platform.isBrowser || this.versions.isBaseVersionAtLeast(OLDEST_BASE_VERSION)) return true;
    // Not awaited, so callers get their false without waiting for the user. Each call that ends
    // here opens a popup again.
    void this.offerUpdate();
    return false;
  }

  private async offerUpdate(): Promise<void> {
    if (this.platform.isIOS) {
      const templateI18n = 'FUNCTION_LOCKED_BEHIND_IOS_UPDATE';
      await this.popups.create({ isAlert: true, titleI18n: 'FORM_CASES', templateI18n });
      // Ends here so that iOS is never offered the download.
      return;
    }
    const isConfirmed = await this.popups.confirm({
      titleI18n: 'FORM_CASES',
      templateI18n: 'FUNCTION_LOCKED_BEHIND_APK_UPDATE',
    });
    if (isConfirmed) this.packages.download();
  }
}
