import { UserListStorage } from 'core/utils/storage/UserListStorage';

/** What a user queued and the server did not take, until the user has read it. */
export interface GivenUpEntry {
  /** A translation key. */
  type?: string;
  details?: string;
  /** When it happened, in ms since 1970. */
  time?: number;
}

export class GivenUpStorage extends UserListStorage<GivenUpEntry> {
  constructor(userId: number) {
    super('given_up', userId);
  }
}
