import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { SentRowsStorage } from 'core/utils/sync/SentRowsStorage';
import { keptReply } from 'core/utils/sync/StoredReplies';
import type { StoredRequest } from 'core/utils/sync/SyncRequestIndexedUserStorage';

interface Writing {
  /** To be tried again. */
  isFailed: boolean;
}

export interface UnwrittenRequest extends Writing {
  request: StoredRequest;
}

/** Of a row that is done, with the reply that is still to be stored. */
export interface UnwrittenEnd extends Writing {
  reply?: HTTPResponse;
}

/** What the database does not know yet. It is kept for its user while the app runs, also over a logout. */
export class Unwritten {
  /** Requests by hash, until they are stored. */
  readonly requests = new Map<string, UnwrittenRequest>();
  /** By the hash of the row, until it is deleted. */
  readonly settled = new Map<string, UnwrittenEnd>();
  /** By the hash of a row whose place another has taken, that of the other: made from a placeholder, or newer. */
  readonly heirs = new Map<string, string>();
  /** Rows that were deleted while somebody reads what is left of earlier logins: he may have read them before. */
  ended?: Set<string>;
  private readonly storage: SentRowsStorage;
  private isNoted: boolean;

  constructor(userId: number) {
    this.storage = new SentRowsStorage(userId);
    const sent = this.storage.entries();
    this.isNoted = !!sent.length;
    for (const { hash, reply } of sent) {
      const kept = reply && keptReply(reply.reqId, reply.data, reply.timestamp);
      this.settled.set(hash, { reply: kept, isFailed: true });
    }
  }

  get isEmpty(): boolean {
    return !this.requests.size && !this.settled.size;
  }

  /** A replaced row is all that a restart finds as long as only the running app has what took its place. */
  isNeeded(hash: string): boolean {
    const heir = this.heirs.get(hash) ?? '';
    return this.requests.has(heir) && (!this.settled.has(heir) || this.isNeeded(heir));
  }

  replacedBy(hash: string): string[] {
    return [...this.heirs].filter(([, heir]) => heir === hash).map(([replaced]) => replaced);
  }

  /** Keeps for a restart which rows must not be sent again. */
  noteSent(): void {
    // What is noted stays so until its row is gone: the app may die while another try is on its way.
    const isLeft = ({ isFailed }: UnwrittenEnd) => isFailed || this.isNoted;
    const left = [...this.settled].filter(([hash, end]) => isLeft(end) && !this.isNeeded(hash));
    if (!left.length && !this.isNoted) return;
    this.isNoted = !!left.length;
    if (!left.length) return this.storage.unset();
    this.storage.set(
      left.map(([hash, { reply }]) => ({
        hash,
        ...(reply && { reply: { reqId: reply.options!.$reqId, data: reply.data, timestamp: reply.timestamp } }),
      })),
    );
  }
}
