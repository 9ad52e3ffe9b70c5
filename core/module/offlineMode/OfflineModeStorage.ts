import { Injectable } from '@angular/core';
import type { OfflineScan } from 'core/module/offlineMode/OfflineScan';
import { LocalStorageApp } from 'core/utils/storage/LocalStorageApp';

/** The scans that were recorded without a login and still have to reach the server, newest first. */
@Injectable({ providedIn: 'root' })
export class OfflineModeStorage extends LocalStorageApp<Partial<OfflineScan>[]> {
  constructor() {
    super('scans');
  }
}
