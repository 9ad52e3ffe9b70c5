import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { UserListStorage } from 'core/utils/storage/UserListStorage';

/**
 * A row that is done with and could not be deleted. Its `hash` tells which one: a placeholder shares its request id with
 * the request that was made from it.
 */
export interface SentRow {
  hash: string;
  /** What later requests need of the reply. */
  reply?: Pick<HTTPResponse, 'timestamp' | 'data'> & { reqId: string };
}

/** Outside the database, which a full phone no longer changes: the next start must not send those rows again. */
export class SentRowsStorage extends UserListStorage<SentRow> {
  constructor(userId: number) {
    super('sent_rows', userId);
  }
}
