import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { modelHash } from 'core/utils/model/modelHash';
import { service } from 'core/utils/service';
import { serialisableCopy } from 'core/utils/storage/database/adapter/serialisableCopy';
import { QueuedFiles } from 'core/utils/sync/QueuedFiles';
import { QueuedRow } from 'core/utils/sync/QueuedRow';
import { RowIndex } from 'core/utils/sync/RowIndex';
import { StoredReplies } from 'core/utils/sync/StoredReplies';
import { StoredRequest, SyncRequestIndexedUserStorage } from 'core/utils/sync/SyncRequestIndexedUserStorage';
import type { Unwritten, UnwrittenRequest } from 'core/utils/sync/Unwritten';
import { CurrentUser } from 'core/utils/tokens/CURRENT_USER';
import { LOG } from 'core/utils/tokens/LOG';

/**
 * The waiting requests of one user. Each is a row of his database; what decides about it is kept in memory as well, so
 * nothing is read twice. A row ends in one order: first the reply that others need is stored, then the row goes. After
 * a kill in between, the stored reply tells that the request must not be sent again.
 */
export class RequestRows {
  readonly index = new RowIndex();
  readonly replies: StoredReplies;
  readonly store: SyncRequestIndexedUserStorage;
  private latest = '';

  constructor(
    readonly user: CurrentUser,
    readonly unwritten: Unwritten,
  ) {
    this.store = new SyncRequestIndexedUserStorage(user);
    this.replies = new StoredReplies(user);
  }

  /** Rejects when the request could not be stored; it is sent all the same, and stored as soon as that works. */
  async add(request: HTTPRequest): Promise<void> {
    // Short hashes can meet one of an earlier start, and a request must never take the place of another.
    while (this.index.get(request.$s.h)) request.$s.h = modelHash();
    this.keepOrder(request);
    const row = new QueuedRow(request);
    const entry = { request: serialisableCopy<StoredRequest>(request), isFailed: false };
    this.index.add(row);
    this.unwritten.requests.set(row.hash, entry);
    try {
      await this.store.add(request);
      if (this.unwritten.requests.get(row.hash) === entry) this.unwritten.requests.delete(row.hash);
    } catch (error) {
      entry.isFailed = true;
      throw error;
    }
  }

  async update(row: QueuedRow, request: StoredRequest): Promise<void> {
    const entry = { request: serialisableCopy(request), isFailed: false };
    row.update(entry.request);
    this.index.noteChange(row);
    this.unwritten.requests.set(row.hash, entry);
    await this.write(row.hash, entry);
  }

  /** What is left of earlier logins: the given rows of the database, and requests that never got there. */
  addEarlier(stored: QueuedRow[]): void {
    const known = new Set(stored.map(({ hash }) => hash));
    const rows = [...stored];
    for (const [hash, { request }] of this.unwritten.requests) {
      if (known.has(hash) || this.index.get(hash)) continue;
      const row = new QueuedRow(request);
      if (row.isSessionBound) this.unwritten.requests.delete(hash);
      else rows.push(row);
    }
    for (const row of rows) {
      row.isSettled = this.unwritten.settled.has(row.hash);
      if (row.timestamp > this.latest) this.latest = row.timestamp;
    }
    this.index.addEarlier(rows);
  }

  /** A record of its own for whoever reads it. */
  async read({ hash }: QueuedRow): Promise<StoredRequest | undefined> {
    const unwritten = this.unwritten.requests.get(hash);
    return unwritten ? serialisableCopy(unwritten.request) : this.store.get(hash);
  }

  /** Only the count changes: the request may have got its position while it was on its way. */
  async noteFailure(row: QueuedRow, failCount: number, lastTry: string): Promise<void> {
    row.options.failCount = failCount;
    row.comeBack(); // it has got an answer, and from now on its failures decide who waits for it
    await this.change(row, { lastTry, resyncOnce: undefined });
  }

  tryAgain(row: QueuedRow): Promise<void> {
    row.comeBack();
    return this.change(row, { resyncOnce: true });
  }

  /** Ends a row; it never goes out again, whatever the database says. */
  async settle(row: QueuedRow, reply?: HTTPResponse): Promise<void> {
    row.isSettled = true;
    this.index.noteChange(row);
    // A placeholder leaves its photo to the request that was made from it.
    if (row.reqId && this.index.find(row.reqId) === row) void service(QueuedFiles).forget(row.reqId);
    this.unwritten.settled.set(row.hash, reply);
    const heir = row.reqId ? this.index.find(row.reqId) : undefined;
    if (heir && heir !== row) this.unwritten.heirs.set(row.hash, heir.hash);
    try {
      await this.writeEnd(row.hash, reply);
    } catch (error) {
      service(LOG).warn('Sent request not removed yet', error);
    }
  }

  /** Tries again what the database has refused. */
  async catchUp(): Promise<void> {
    const { requests, settled } = this.unwritten;
    try {
      for (const [hash, reply] of settled) {
        if (reply) reply.$s.h = modelHash(); // in case another reply has the same hash
        await this.writeEnd(hash, reply);
      }
      for (const [hash, entry] of requests) if (entry.isFailed) await this.write(hash, entry);
    } catch (error) {
      // The next pass comes back to it; sending goes on meanwhile.
      service(LOG).warn('Queue not written yet', error);
    }
  }

  private async change(row: QueuedRow, changes: Pick<Partial<StoredRequest>, 'lastTry' | 'resyncOnce'>): Promise<void> {
    const { failCount } = row.options;
    Object.assign(row, changes);
    this.index.noteChange(row);
    try {
      const stored = await this.read(row);
      if (!stored?.options || row.isSettled) return;
      stored.options.failCount = failCount;
      await this.update(row, { ...stored, ...changes });
    } catch (error) {
      // The memory knows, and that is enough until the app starts again.
      service(LOG).warn('Change of a request not stored', error);
    }
  }

  /** Whether the row is there or not: an update of a row that could never be stored would change nothing. */
  private async write(hash: string, entry: UnwrittenRequest): Promise<void> {
    const { requests, settled } = this.unwritten;
    entry.isFailed = false;
    try {
      const isStored = await this.store.get(hash);
      if (requests.get(hash) !== entry || settled.has(hash)) return;
      if (isStored) await this.store.update(entry.request);
      else await this.store.add(entry.request as HTTPRequest);
      if (requests.get(hash) === entry) requests.delete(hash);
    } catch (error) {
      entry.isFailed = true;
      throw error;
    }
  }

  private async writeEnd(hash: string, reply?: HTTPResponse): Promise<void> {
    // A placeholder is all that a restart finds as long as there is no room for its request.
    if (this.unwritten.requests.has(this.unwritten.heirs.get(hash) ?? '')) return;
    this.unwritten.heirs.delete(hash);
    if (reply) await this.replies.add(reply);
    this.unwritten.settled.set(hash, undefined);
    await this.store.delete(hash);
    this.unwritten.settled.delete(hash);
    this.unwritten.requests.delete(hash);
    const row = this.index.get(hash);
    if (row) this.index.remove(row);
  }

  /** Rows are found by their dates after a restart. So none is older than the one before it, whatever the clock does. */
  private keepOrder(request: HTTPRequest): void {
    if (request.timestamp <= this.latest) request.timestamp = new Date(Date.parse(this.latest) + 1).toISOString();
    this.latest = request.timestamp;
  }
}
