import { LocalStorageUser } from 'core/utils/storage/LocalStorageUser';

/** What a user queued and the server did not take, until the user has read it. */
export interface GivenUpEntry {
  /** A translation key. */
  type?: string;
  details?: string;
  /** When it happened, in ms since 1970. */
  time?: number;
}

export class GivenUpStorage extends LocalStorageUser<GivenUpEntry[]> {
  constructor(userId: number) {
    super('given_up', userId);
  }

  /** Without what cannot be read any more: nobody's queue may stop at it. */
  entries(): GivenUpEntry[] {
    try {
      const entries: unknown = this.get();
      return Array.isArray(entries) ? (entries as GivenUpEntry[]).filter((entry) => !!entry) : [];
    } catch {
      return [];
    }
  }
}
