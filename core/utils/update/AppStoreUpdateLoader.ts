import { Injectable, inject } from '@angular/core';
import { AppStoreUpdateDialog } from 'core/utils/update/dialog/AppStoreUpdateDialog';
import { StorePage } from 'core/utils/update/StorePage';
import { VersionService } from 'core/utils/update/VersionService';

/** A package from a store is renewed by the user. */
@Injectable({ providedIn: 'root' })
export class AppStoreUpdateLoader {
  private readonly dialog = inject(AppStoreUpdateDialog);
  private readonly storePage = inject(StorePage);
  private readonly versions = inject(VersionService);

  check(minimum: string): void {
    if (!this.versions.baseVersion || !this.storePage.address) return;
    if (!this.versions.isBaseVersionAtLeast(minimum)) this.dialog.open(minimum);
  }
}
