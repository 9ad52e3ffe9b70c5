import { dayjs } from 'core/utils/helpers/dayjs';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPResponse } from 'core/utils/http/HTTPResponse';
import type { Stored } from 'core/utils/storage/database/adapter/IDBManager';
import { service } from 'core/utils/service';
import { isUnreadable, readRows } from 'core/utils/sync/readRows';
import { SyncResponseIndexedUserStorage } from 'core/utils/sync/SyncResponseIndexedUserStorage';
import type { CurrentUser } from 'core/utils/tokens/CURRENT_USER';
import { LOG } from 'core/utils/tokens/LOG';

export const DATA_RETENTION_IN_DAYS = 21;

/** What was kept of the replies to queued requests, by the id of the request. */
export class StoredReplies {
  private readonly store: SyncResponseIndexedUserStorage;
  /** Where they lie, by the id of the request. */
  private readonly hashes = new Map<string, string>();
  /** Those that found no room on the phone yet: what waits for them need not wait longer. */
  private readonly unwritten = new Map<string, HTTPResponse>();

  constructor(user: CurrentUser) {
    this.store = new SyncResponseIndexedUserStorage(user);
  }

  /** Forgets the old ones, except those that somebody still waits for. */
  async load(isAwaited: (reqId: string) => boolean): Promise<void> {
    const oldest = dayjs().subtract(DATA_RETENTION_IN_DAYS, 'day').toISOString();
    const outdated: string[] = [];
    const read = (page: Stored<HTTPResponse>[]) => {
      for (const { $s, timestamp, options } of page) {
        const reqId = options?.$reqId;
        if (timestamp <= oldest && !(reqId && isAwaited(reqId))) outdated.push($s.h);
        else if (reqId) this.hashes.set(reqId, $s.h);
      }
    };
    await readRows(this.store, { read, skip: (hash) => outdated.push(hash) });
    try {
      for (const hash of outdated) await this.store.delete(hash);
    } catch (error) {
      service(LOG).warn('Old replies not removed', error); // the next login tries again
    }
  }

  /** Of a reply that is still to be stored. */
  keep(reply: HTTPResponse): void {
    const { $reqId } = reply.options!;
    this.hashes.set($reqId, reply.$s.h);
    this.unwritten.set($reqId, reply);
  }

  has(reqId: string): boolean {
    return this.hashes.has(reqId);
  }

  /** Nothing, and from then on unknown, when the database cannot read it. */
  async get(reqId: string): Promise<Stored<HTTPResponse> | undefined> {
    const hash = this.hashes.get(reqId);
    const unwritten = this.unwritten.get(reqId);
    if (unwritten || !hash) return unwritten;
    try {
      return await this.store.get(hash);
    } catch (error) {
      if (!(await isUnreadable(this.store, hash))) throw error;
      this.hashes.delete(reqId);
      return undefined;
    }
  }

  async add(reply: HTTPResponse): Promise<void> {
    this.keep(reply);
    await this.store.add(reply);
    this.unwritten.delete(reply.options!.$reqId);
  }

  getAll(): Promise<Stored<HTTPResponse>[]> {
    return this.store.getAll();
  }
}

/** The part of a reply that is worth keeping: the data, and which request it belongs to. */
export function keptReply(reqId: string, data: unknown, timestamp?: string): HTTPResponse {
  return new HTTPResponse({ timestamp, data, options: new HTTPReqOptions({ $reqId: reqId }) });
}
