import type { PhoneKind } from 'phone/bridge/platform';
import type { connectFacilities } from 'phone/facilities';

/** The global `phone`: what tests and the panel do with the simulated phone, and what the app did with it. */
export interface Phone extends ReturnType<typeof connectFacilities> {
  readonly kind: PhoneKind;
  /** Resolves when the phone has told the app that it is ready. */
  readonly ready: Promise<void>;
  /** The hardware back button. */
  back(): void;
  /**
   * Makes the next calls of a member fail with the error. The member is named as the app finds it, for example
   * `nativeTimer.start` or `sqlitePlugin.executeSql`; members of file entries are named `file.getFile`.
   */
  fail(call: string, error?: unknown, times?: number): void;
  /** Leaves the next calls undone and unanswered. */
  ignore(call: string, times?: number): void;
  /** Takes `fail` and `ignore` back, for one call or for all. */
  mend(call?: string): void;
  /** Makes a new phone of it: no databases, no files, no permissions. The page has to be loaded again. */
  erase(): Promise<void>;
}

declare global {
  interface Window {
    /** Only on a page that was opened as a phone. */
    phone: Phone;
  }
}
