import * as _ from 'core/utils/_';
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
    while (this.index.get(request.$s.h) || this.unwritten.settled.has(request.$s.h)) request.$s.h = modelHash();
    this.keepOrder(request);
    const entry = { request: serialisableCopy<StoredRequest>(request), isFailed: false };
    const row = new QueuedRow(entry.request);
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

  /** Whether a row of the database is left from an earlier login, and still to be sent. */
  isEarlier(hash: string): boolean {
    const { settled, ended } = this.unwritten;
    return !this.index.get(hash) && !settled.has(hash) && !ended?.has(hash);
  }

  /** What is left of earlier logins: the given rows of the database, and requests that never got there. */
  addEarlier(stored: QueuedRow[]): void {
    const rows = stored.filter(({ hash }) => !this.unwritten.ended?.has(hash));
    this.unwritten.ended = undefined;
    const known = new Set(rows.map(({ hash }) => hash));
    for (const [hash, { request }] of this.unwritten.requests) {
      if (known.has(hash) || this.index.get(hash)) continue;
      const row = new QueuedRow(request);
      if (row.isSessionBound) this.unwritten.requests.delete(hash);
      else rows.push(row);
    }
    for (const { reply } of this.unwritten.settled.values()) if (reply) this.replies.keep(reply);
    for (const row of rows) {
      row.isSettled = this.unwritten.settled.has(row.hash);
      if (row.timestamp > this.latest) this.latest = row.timestamp;
    }
    this.index.addEarlier(_.sortBy(rows, ['timestamp']));
  }

  /** A record of its own for whoever reads it. */
  async read({ hash, atHand }: QueuedRow): Promise<StoredRequest | undefined> {
    const known = this.unwritten.requests.get(hash)?.request ?? atHand;
    return known ? serialisableCopy(known) : this.store.get(hash);
  }

  /** Only the count changes: the request may have got its position while it was on its way. */
  async noteFailure(row: QueuedRow, failCount: number, lastTry: string): Promise<void> {
    row.options.failCount = failCount;
    row.comeBack(); // it has got an answer, and from now on its failures decide who waits for it
    const written = this.change(row, { lastTry, resyncOnce: undefined });
    if (!row.isUrgent) await written;
  }

  tryAgain(row: QueuedRow): Promise<void> {
    row.comeBack();
    return this.change(row, { resyncOnce: true });
  }

  /** Ends a row; it never goes out again, whatever the database says. */
  async settle(row: QueuedRow, reply?: HTTPResponse): Promise<void> {
    row.isSettled = true;
    this.index.noteChange(row);
    this.forgetPhoto(row);
    const heir = row.reqId ? this.index.find(row.reqId) : undefined;
    if (heir && heir !== row) this.unwritten.heirs.set(row.hash, heir.hash);
    else this.unwritten.heirs.delete(row.hash);
    const written = this.remove(row.hash, reply);
    if (!row.isUrgent) await written;
  }

  /**
   * Another takes its place, and from now on only that one goes out. But the row stays until the other is stored, so that
   * a restart finds one of them. Rejects when the other could not be stored yet.
   */
  async replace(row: QueuedRow, heir: string, storing = Promise.resolve()): Promise<void> {
    row.isSettled = true;
    this.index.noteChange(row);
    this.unwritten.heirs.set(row.hash, heir);
    this.unwritten.settled.set(row.hash, { isFailed: true });
    await storing;
    const written = this.end(row.hash);
    if (!row.isUrgent) await written;
  }

  /** Takes a row out of the database, now or when that works again. Never fails. */
  async remove(hash: string, reply?: HTTPResponse): Promise<void> {
    this.unwritten.settled.set(hash, { reply, isFailed: true });
    await this.end(hash);
  }

  /** Tries again what the database has refused. */
  async catchUp(): Promise<void> {
    const { requests, settled } = this.unwritten;
    try {
      for (const hash of settled.keys()) await this.writeEnd(hash);
      for (const [hash, entry] of requests) if (entry.isFailed) await this.write(hash, entry);
    } catch (error) {
      // It is tried again in a moment; sending goes on meanwhile.
      service(LOG).warn('Queue not written yet', error);
    }
    this.unwritten.noteSent();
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

  private async end(hash: string): Promise<void> {
    try {
      await this.writeEnd(hash);
    } catch (error) {
      service(LOG).warn('Sent request not removed yet', error);
    }
    this.unwritten.noteSent();
  }

  /** Whether the row is there or not: an update of a row that could never be stored would change nothing. */
  private async write(hash: string, entry: UnwrittenRequest): Promise<void> {
    const { requests, settled } = this.unwritten;
    if (settled.has(hash)) return;
    entry.isFailed = false;
    try {
      await this.store.addOrUpdateBatch([entry.request as HTTPRequest]);
      if (requests.get(hash) === entry) requests.delete(hash);
    } catch (error) {
      entry.isFailed = true;
      throw error;
    }
  }

  private async writeEnd(hash: string): Promise<void> {
    const { unwritten } = this;
    const end = unwritten.settled.get(hash);
    if (!end?.isFailed || unwritten.isNeeded(hash)) return;
    end.isFailed = false;
    try {
      for (const replaced of unwritten.replacedBy(hash)) await this.writeEnd(replaced);
      if (end.reply) await this.replies.add(end.reply);
      end.reply = undefined;
      await this.store.delete(hash);
    } catch (error) {
      end.isFailed = true;
      if (end.reply) end.reply.$s.h = modelHash(); // in case another reply has the same hash
      throw error;
    }
    unwritten.ended?.add(hash);
    for (const left of [unwritten.settled, unwritten.requests, unwritten.heirs]) left.delete(hash);
    const row = this.index.get(hash);
    if (!row) return;
    this.forgetPhoto(row);
    this.index.remove(row);
  }

  /** A placeholder leaves its photo to the request that was made from it. */
  private forgetPhoto({ reqId, hash }: QueuedRow): void {
    if (reqId && this.index.find(reqId)?.hash === hash) void service(QueuedFiles).forget(reqId);
  }

  /** Rows are found by their dates after a restart. So none is older than the one before it, whatever the clock does. */
  private keepOrder(request: HTTPRequest): void {
    if (request.timestamp <= this.latest) request.timestamp = new Date(Date.parse(this.latest) + 1).toISOString();
    this.latest = request.timestamp;
  }
}
