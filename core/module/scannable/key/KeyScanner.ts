import { Injectable, inject } from '@angular/core';
import type { KeyRecord } from 'core/module/scannable/key/KeyRecord';
import { PopupService } from 'core/utils/popup/PopupService';

/** Shows the key whose tag was scanned. */
@Injectable({ providedIn: 'root' })
export class KeyScanner {
  private readonly popups = inject(PopupService);

  open({ name, keyNumber }: KeyRecord): void {
    void this.popups.create({ isAlert: true, title: name, subTitle: keyNumber });
  }
}
