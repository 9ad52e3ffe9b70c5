import { Injectable } from '@angular/core';
import { forgetCopies } from 'core/utils/storage/recordCopies';

/** Empties the local storage when the app is reset. */
@Injectable({ providedIn: 'root' })
export class StorageCleaner {
  reset(): void {
    localStorage.clear();
    forgetCopies();
  }
}
