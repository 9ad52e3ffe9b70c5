import { InjectionToken } from '@angular/core';

/** What navigation and root layout need of the tag reader. */
export interface TagReader {
  /** While locked, a scanned tag is refused with a toast. One flag, not a counter. */
  lock(): void;
  unlock(): void;
  isEnabled(): Promise<unknown>;
  /** Starts a reader session on phones that read tags only on demand. */
  startSession(): unknown;
}

export const NFC = new InjectionToken<TagReader>('tag reader');
