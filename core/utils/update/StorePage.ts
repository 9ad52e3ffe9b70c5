import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { InAppBrowser } from 'core/utils/InAppBrowser';
import { Platform } from 'core/utils/platform/Platform';

/** The app's page in the phone's store. Some deployments have only a page of their own. */
@Injectable({ providedIn: 'root' })
export class StorePage {
  private readonly browser = inject(InAppBrowser);
  private readonly config = inject(Config);
  private readonly platform = inject(Platform);

  get address(): string | undefined {
    const { android, ios } = this.config.stage;
    return this.platform.isIOS ? ios.store.url : (android.store.url ?? android.update.downloadPage);
  }

  open(): void {
    if (this.address) this.browser.openInExternalBrowser(this.address);
  }
}
