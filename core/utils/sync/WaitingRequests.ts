/*
 * Turns a waiting placeholder into its real request once the reply to its parent is in the reply
 * store. A visit leaves the row alone while the parent is still on its way, resolves it when the
 * reply is there, or drops it with a report when no parent can be found. Trouble while resolving
 * is either thrown on, when the session is the cause, or left to the failure bookkeeping.
 */
import { Injectable, inject } from '@angular/core';
import { ClosedException, NoUserSession, NotLoaded } from 'core/utils/errors/$error';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { Log } from 'core/utils/log/Log';
import { Serializer } from 'core/utils/storage/Serializer';
import { FailedRequests } from 'core/utils/sync/FailedRequests';
import { GivenUpRequests } from 'core/utils/sync/GivenUpRequests';
import type { QueuedRow } from 'core/utils/sync/QueuedRow';
import type { UserQueue } from 'core/utils/sync/UserQueue';

/** Looks after the placeholders of requests that need the server's id of something queued before them. */
@Injectable({ providedIn: 'root' })
export class WaitingRequests {
  private readonly failed = inject(FailedRequests);
  private readonly givenUp = inject(GivenUpRequests);
  private readonly log = inject(Log);
  private readonly serializer = inject(Serializer);

  /** Puts the real request into the queue once the reply is there, then the placeholder goes. */
  async visit(queue: UserQueue, row: QueuedRow): Promise<void> {
    const { index, replies } = queue.rows;
    const parent = row.waitsFor?.reqId;
    if (!parent) return this.drop(queue, row, 'Request id missing');
    // Replies are asked before the index, so an answered parent counts as found even when it has
    // no row any more.
    if (replies.has(parent)) return this.resolve(queue, row, parent);
    // Before that it may lie in the database.
    if (queue.isLoaded && !index.find(parent)) return this.drop(queue, row, 'Request dependency missing');
  }

  private async resolve(queue: UserQueue, row: QueuedRow, parent: string): Promise<void> {
    const stored = await this.failed.read(queue, row);
    if (!stored) return queue.rows.index.remove(row);
    const reply = await queue.rows.replies.get(parent);
    if (!reply) return this.drop(queue, row, 'Request dependency missing');
    let request: HTTPRequest;
    try {
      request = this.serializer.deserialize(stored) as HTTPRequest;
    } catch (error) {
      return this.failed.setAside(queue, row, stored, error);
    }
    // The login may have ended during the two reads above. Thrown outside the try blocks, the
    // exception reaches the caller and the row stays as it is.
    queue.check();
    try {
      // Awaited before the row is settled, so a failure here leaves the placeholder in place.
      await request.options!.ticketLineSpot!.resolve(reply.data, request.data);
    } catch (error) {
      // These speak of the session, not of the request, so they must not raise its failure count.
      if ([ClosedException, NoUserSession, NotLoaded].some((kind) => error instanceof kind)) throw error;
      this.log.error('Resolving TLS failed', [error, reply]);
      return this.failed.count(queue, row, request, error);
    }
    // A newer one may have taken its place meanwhile.
    if (!row.isSettled) await queue.rows.settle(row);
  }

  private async drop(queue: UserQueue, row: QueuedRow, reason: string): Promise<void> {
    const stored = await this.failed.read(queue, row);
    if (stored) await this.givenUp.report(queue.user, stored, reason);
    // Removes the callback without calling it: whoever waits for this id gets no answer.
    queue.forget(row.reqId);
    await queue.rows.settle(row);
  }
}
