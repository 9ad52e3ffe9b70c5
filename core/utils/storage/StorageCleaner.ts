import { Injectable } from '@angular/core';

/** Empties the local storage when the app is reset. */
@Injectable({ providedIn: 'root' })
export class StorageCleaner {
  reset(): void {
    localStorage.clear();
  }
}
