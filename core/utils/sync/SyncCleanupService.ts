import { Injectable, inject } from '@angular/core';
import { Identified, instanceOf } from 'core/utils/helpers/models';
import { isExhausted } from 'core/utils/http/retrySchedule';
import type { ModelName } from 'core/utils/storage/SerializerMapping';
import { QueryFilter } from 'core/utils/storage/database/adapter/QueryFilter';
import { GivenUpRequests } from 'core/utils/sync/GivenUpRequests';
import { QueuedRow } from 'core/utils/sync/QueuedRow';
import type { RequestRows } from 'core/utils/sync/RequestRows';
import type { StoredRequest } from 'core/utils/sync/SyncRequestIndexedUserStorage';

const PAGE = 50;
/** Nobody can tell any more what it was, but its user must know that something is missing. */
const damagedEntry = { description: { type: 'DAMAGED_ENTRY' } };

/** Finds out, at the start of a login, what an earlier one has left in the queue. */
@Injectable({ providedIn: 'root' })
export class SyncCleanupService {
  private readonly givenUp = inject(GivenUpRequests);

  isValidRequest(request: Partial<StoredRequest>): boolean {
    const { url, method, options } = request;
    return isOf(request, 'HTTPRequest') && isOf(options, 'HTTPReqOptions') && isFilled(url) && isFilled(method);
  }

  /** Reads the database once. Whatever can still be sent goes into the index of the rows. */
  async cleanup(rows: RequestRows): Promise<void> {
    const earlier: QueuedRow[] = [];
    const read = async (page: StoredRequest[]) => {
      for (const request of page) {
        if (rows.index.get(request.$s.h)) continue; // queued a moment ago, in this login
        if (!this.isValidRequest(request)) await this.drop(rows, request, 'Invalid request');
        else if (isExhausted(request)) await this.drop(rows, request, 'Given up');
        else if (request.options!.isSessionBound) await rows.store.delete(request.$s.h);
        else await this.take(rows, request, earlier);
      }
    };
    await rows.store.iterate(read, new QueryFilter({ limit: PAGE }));

    const awaited = new Set(earlier.map(({ waitsFor }) => waitsFor?.reqId));
    await rows.replies.load((reqId) => awaited.has(reqId));
    rows.addEarlier(earlier);
    for (const row of findFinished(earlier, rows)) await rows.settle(row);
  }

  private async take(rows: RequestRows, request: StoredRequest, earlier: QueuedRow[]): Promise<void> {
    try {
      earlier.push(new QueuedRow(request));
    } catch {
      await this.drop(rows, request, 'Unreadable request');
    }
  }

  private async drop(rows: RequestRows, request: StoredRequest, reason: string): Promise<void> {
    const isDamaged = !request.options?.description && 'damagedText' in request;
    const told = isDamaged ? { ...request, data: request, options: damagedEntry } : request;
    await this.givenUp.report(rows.user, told as StoredRequest, reason);
    await rows.store.delete(request.$s.h);
  }
}

/** Rows that were done when the app was killed, a moment before they were deleted. */
function findFinished(rows: QueuedRow[], { replies }: RequestRows): QueuedRow[] {
  const madeFrom = new Set(rows.filter(({ waitsFor }) => !waitsFor).map(({ spot }) => spot));
  const newest = new Map(rows.map((row) => [row.marker, row]));
  return rows.filter((row) => {
    const isAnswered = row.hasMapper && !!row.reqId && replies.has(row.reqId);
    const isReplaced = !!row.marker && newest.get(row.marker) !== row;
    const isResolved = !!row.waitsFor && madeFrom.has(row.spot);
    return isAnswered || isReplaced || isResolved;
  });
}

/** The record of a request may name its class in place of the type id. */
function isOf(record: Partial<Identified> | undefined, type: ModelName): boolean {
  return instanceOf(record, type) || String(record?.$s?.n) === type;
}

function isFilled(text: unknown): boolean {
  return typeof text === 'string' && text !== '';
}
