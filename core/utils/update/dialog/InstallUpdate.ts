/*
 * Shows a downloaded package in a modal and starts its installation on request. What to install
 * comes from the opener through `modal.p`, so this component knows neither the file nor the
 * installer. Where the configuration names a download page, that page can be opened in the
 * external browser as another way to the package.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { Config } from 'core/utils/config/Config';
import { InAppBrowser } from 'core/utils/InAppBrowser';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { Time } from 'core/utils/time/Time';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { NewVersion } from 'core/utils/update/dialog/NewVersion';

export interface DownloadedPackage {
  version: string;
  /**
   * Gives no result back, so the dialog cannot learn from it whether the phone refused.
   */
  install(): void;
}

/** The phone's installer takes a moment to appear. */
const INSTALLER_MS = 3000;

/** Offers to install a package that is on the phone already, and helps when the phone refuses. */
@Component({
  selector: 'install-update',
  imports: [IonButton, ModalHeader, NewVersion, TranslatePipe],
  templateUrl: './InstallUpdate.html',
  styles: `
    .text {
      margin: 0;
      text-align: center;
    }

    .help {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: center;
    }

    .page {
      display: block;
      padding-inline: 0;
      text-align: start;
    }
  `,
})
export class InstallUpdate {
  readonly modal = inject<ModalHandle<DownloadedPackage>>(ModalHandle);
  readonly downloadPage = inject(Config).stage.android.update.downloadPage;
  needsHelp = false;
  controlsLocked = false;
  private readonly browser = inject(InAppBrowser);
  private readonly time = inject(Time);

  install(): void {
    // Installs only when `lockControls` returns something falsy; otherwise the tap is swallowed,
    // so that impatient tapping does not call the installer again.
    if (!this.time.lockControls(this, INSTALLER_MS)) this.modal.p.install();
  }

  openDownloadPage(): void {
    // Without a configured page this does nothing.
    if (this.downloadPage) this.browser.openInExternalBrowser(this.downloadPage);
  }
}
