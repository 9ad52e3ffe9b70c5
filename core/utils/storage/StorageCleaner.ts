import { Injectable } from '@angular/core';
import { forgetCopies } from 'core/utils/storage/recordCopies';

/** Empties the local storage when the app is reset. */
@Injectable({ providedIn: 'root' })
export class StorageCleaner {
  /** Resolves when no copy is left that the next start would bring back. */
  async reset(): Promise<void> {
    localStorage.clear();
    await forgetCopies();
  }
}
