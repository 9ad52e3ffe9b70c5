import { Injectable, inject } from '@angular/core';
import { dayjs } from 'core/utils/helpers/dayjs';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { isExhausted } from 'core/utils/http/retrySchedule';
import { GivenUpRequests } from 'core/utils/sync/GivenUpRequests';
import type { QueuedRow } from 'core/utils/sync/QueuedRow';
import { isUnreadable } from 'core/utils/sync/readRows';
import { DATA_RETENTION_IN_DAYS } from 'core/utils/sync/StoredReplies';
import type { StoredRequest } from 'core/utils/sync/SyncRequestIndexedUserStorage';
import type { UserQueue } from 'core/utils/sync/UserQueue';

/** Also a phone that lay in a drawer for weeks may meet a server that has just stumbled. */
const TRIES_OF_AN_OLD_REQUEST = 3;

/** Counts the failures of a queued request, and gives it up when there were enough. */
@Injectable({ providedIn: 'root' })
export class FailedRequests {
  private readonly givenUp = inject(GivenUpRequests);

  /**
   * What is stored of a request: nothing when it is gone, or when the database cannot read it, and then its user is told.
   * Rejects when the database cannot read the others either.
   */
  async read(queue: UserQueue, row: QueuedRow): Promise<StoredRequest | undefined> {
    try {
      return await queue.rows.read(row);
    } catch (error) {
      if (!(await isUnreadable(queue.rows.store, row.hash))) throw error;
      await this.setAside(queue, row, row.outline, error);
      return undefined;
    }
  }

  /** A stored request that cannot be rebuilt: the log keeps it, the user is told, and the others go on. */
  async setAside(queue: UserQueue, row: QueuedRow, stored: StoredRequest, failure: unknown): Promise<void> {
    await this.givenUp.report(queue.user, stored, 'Unreadable request', failure);
    queue.forget(row.reqId);
    await queue.rows.settle(row);
  }

  async count(queue: UserQueue, row: QueuedRow, request: HTTPRequest, failure: unknown): Promise<void> {
    const options = request.options!;
    const failures = row.options.failCount ?? 0;
    // A try that the user has asked for does not count. But one that has never failed must not let the next steps pass.
    options.failCount = row.resyncOnce && failures ? failures : failures + 1;
    request.lastTry = new Date().toISOString();
    request.resyncOnce = undefined;

    if (isExhausted(request) || isOutdated(request)) {
      await this.givenUp.report(queue.user, request, 'Given up', failure);
      queue.forget(row.reqId);
      await queue.rows.settle(row);
    } else {
      await queue.rows.noteFailure(row, options.failCount, request.lastTry);
    }
  }
}

function isOutdated({ timestamp, options }: HTTPRequest): boolean {
  const oldest = dayjs().subtract(DATA_RETENTION_IN_DAYS, 'day');
  return !dayjs(timestamp).isAfter(oldest) && (options?.failCount ?? 0) >= TRIES_OF_AN_OLD_REQUEST;
}
