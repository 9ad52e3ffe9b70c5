import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { InAppBrowser } from 'core/utils/InAppBrowser';

/** Brings an Android phone the newest installation package: the phone's browser loads it and asks to install it. */
@Injectable({ providedIn: 'root' })
export class ApkUpdateLoader {
  private readonly browser = inject(InAppBrowser);
  private readonly config = inject(Config);

  download(): void {
    const { store, update } = this.config.stage.android;
    const address = update.downloadPage ?? store.url;
    if (address) this.browser.openInExternalBrowser(address);
  }
}
