import { dayjs } from 'core/utils/helpers/dayjs';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPResponse } from 'core/utils/http/HTTPResponse';
import type { Stored } from 'core/utils/storage/database/adapter/IDBManager';
import { QueryFilter } from 'core/utils/storage/database/adapter/QueryFilter';
import { service } from 'core/utils/service';
import { SyncResponseIndexedUserStorage } from 'core/utils/sync/SyncResponseIndexedUserStorage';
import type { CurrentUser } from 'core/utils/tokens/CURRENT_USER';
import { LOG } from 'core/utils/tokens/LOG';

export const DATA_RETENTION_IN_DAYS = 21;

const PAGE = 50;

/** What was kept of the replies to queued requests, by the id of the request. */
export class StoredReplies {
  private readonly store: SyncResponseIndexedUserStorage;
  private readonly ids = new Set<string>();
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
        else if (reqId) this.ids.add(reqId);
      }
    };
    await this.store.iterate(read, new QueryFilter({ limit: PAGE }));
    try {
      for (const hash of outdated) await this.store.delete(hash);
    } catch (error) {
      service(LOG).warn('Old replies not removed', error); // the next login tries again
    }
  }

  /** Of a reply that is still to be stored. */
  keep(reply: HTTPResponse): void {
    const { $reqId } = reply.options!;
    this.ids.add($reqId);
    this.unwritten.set($reqId, reply);
  }

  has(reqId: string): boolean {
    return this.ids.has(reqId);
  }

  async get(reqId: string): Promise<Stored<HTTPResponse> | undefined> {
    return this.unwritten.get(reqId) ?? this.store.get(new QueryFilter({ where: { reqId } }));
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
