import { Injectable, inject } from '@angular/core';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { Platform } from 'core/utils/platform/Platform';
import { PopupService } from 'core/utils/popup/PopupService';
import { Time } from 'core/utils/time/Time';
import { ApkUpdateLoader } from 'core/utils/update/ApkUpdateLoader';
import { VersionService } from 'core/utils/update/VersionService';

/** Older packages lack what the app needs of the phone. */
const OLDEST_BASE_VERSION = '8.1.0';

/** Lets nobody log in with an installed package that is too old. */
@Injectable({ providedIn: 'root' })
export class LoginAppUpdate {
  private readonly animation = inject(AnimationService);
  private readonly packages = inject(ApkUpdateLoader);
  private readonly platform = inject(Platform);
  private readonly popups = inject(PopupService);
  private readonly time = inject(Time);
  private readonly versions = inject(VersionService);

  /** Otherwise the user is offered the update. */
  async isUpToDate(): Promise<boolean> {
    if (this.platform.isBrowser) return true;
    if (!this.versions.baseVersion) await this.waitForVersion();
    if (this.versions.isBaseVersionAtLeast(OLDEST_BASE_VERSION)) return true;
    void this.offerUpdate();
    return false;
  }

  /** On a cold phone the user may be faster than the file with the version. */
  private async waitForVersion(): Promise<void> {
    this.animation.startTransition();
    await this.time.waitToLoad(this.versions, 'baseVersion').catch(() => undefined); // then it counts as too old
    this.animation.stopTransition();
  }

  private async offerUpdate(): Promise<void> {
    const { isIOS } = this.platform;
    const isConfirmed = await this.popups.confirm({
      titleI18n: 'UPDATE_NEEDED',
      templateI18n: isIOS ? 'APP_BASE_VERSION_TOO_OLD_IOS' : 'APP_BASE_VERSION_TOO_OLD',
      okTextI18n: 'UPDATE_APPLICATION',
      cancelTextI18n: 'ABORT_FORM',
    });
    if (isConfirmed) this.packages.download();
  }
}
