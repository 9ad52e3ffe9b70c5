import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import type { StoredRequest } from 'core/utils/sync/SyncRequestIndexedUserStorage';

export interface UnwrittenRequest {
  request: StoredRequest;
  /** To be written at the next pass. */
  isFailed: boolean;
}

/** What the database does not know yet. It is kept for its user while the app runs, also over a logout. */
export class Unwritten {
  /** Requests by hash, until they are stored. */
  readonly requests = new Map<string, UnwrittenRequest>();
  /** Rows by hash that are done, with the reply that is still to be stored. */
  readonly settled = new Map<string, HTTPResponse | undefined>();

  /** By the hash of a settled placeholder, that of the request that was made from it. */
  readonly heirs = new Map<string, string>();

  get isEmpty(): boolean {
    return !this.requests.size && !this.settled.size;
  }
}
