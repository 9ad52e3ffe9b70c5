import { Injectable, inject } from '@angular/core';
import { DiagnosticService } from 'core/utils/permissions/DiagnosticService';
import { PopupService } from 'core/utils/popup/PopupService';

/** Asks the user to let the app at the storage that all apps share. */
@Injectable({ providedIn: 'root' })
export class StoragePermissionsDialog {
  private readonly diagnostics = inject(DiagnosticService);
  private readonly popups = inject(PopupService);

  hasPermission(): Promise<boolean> {
    return this.diagnostics.isExternalStorageAuthorized();
  }

  /** Tells in the end whether the app has the permission. */
  async askForPermission(): Promise<boolean> {
    const { GRANTED, DENIED_ALWAYS } = this.diagnostics.PERMISSION_STATUS;
    let status = await this.diagnostics.getExternalStorageAuthorizationStatus();
    if (status === DENIED_ALWAYS) {
      await this.offerSettings();
    } else {
      while (status !== GRANTED && status !== DENIED_ALWAYS && (await this.explain())) {
        status = await this.diagnostics.requestExternalStorageAuthorization();
      }
    }
    return this.hasPermission();
  }

  /** The phone asks no more; only its settings can give the permission. */
  private async offerSettings(): Promise<void> {
    const answer = await this.popups.create({
      isConfirm: true,
      titleI18n: 'SETUP',
      templateI18n: 'STORAGE_PERMISSIONS_DENIED',
      okTextI18n: 'SETTINGS',
      cancelTextI18n: 'ABORT_FORM',
    });
    if (answer?.confirmed) await this.diagnostics.switchToSettings();
  }

  /** False when a more important popup came in between. */
  private async explain(): Promise<boolean> {
    const answer = await this.popups.create({
      isAlert: true,
      titleI18n: 'SETUP',
      templateI18n: 'STORAGE_PERMISSIONS_NOT_AUTHORIZED',
      okTextI18n: 'GRANT_PERMISSION',
    });
    return !!answer?.confirmed;
  }
}
