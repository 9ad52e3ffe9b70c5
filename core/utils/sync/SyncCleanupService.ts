import { Injectable, inject } from '@angular/core';
import { Identified, instanceOf } from 'core/utils/helpers/models';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { isExhausted } from 'core/utils/http/retrySchedule';
import type { ModelName } from 'core/utils/storage/SerializerMapping';
import { GivenUpRequests } from 'core/utils/sync/GivenUpRequests';
import { QueuedRow } from 'core/utils/sync/QueuedRow';
import { readRows } from 'core/utils/sync/readRows';
import type { RequestRows } from 'core/utils/sync/RequestRows';
import type { StoredRequest } from 'core/utils/sync/SyncRequestIndexedUserStorage';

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
    const earlier = new Map<string, QueuedRow>();
    rows.unwritten.ended = new Set();
    const read = async (page: StoredRequest[]) => {
      for (const request of page) {
        const { h: hash } = request.$s;
        if (!rows.isEarlier(hash) || earlier.has(hash)) continue;
        if (!this.isValidRequest(request)) await this.drop(rows, request, 'Invalid request');
        else if (isExhausted(request)) await this.drop(rows, request, 'Given up');
        else if (request.options!.isSessionBound) await rows.remove(hash);
        else await this.take(rows, request, earlier);
      }
    };
    const skip = async (hash: string, error: unknown) => {
      await this.givenUp.report(rows.user, new HTTPRequest({ options: damagedEntry }), 'Unreadable request', error);
      await rows.remove(hash);
    };
    await readRows(rows.store, { read, skip, isWanted: (hash) => rows.isEarlier(hash) });

    const found = [...earlier.values()];
    const awaited = new Set(found.map(({ waitsFor }) => waitsFor?.reqId));
    await rows.replies.load((reqId) => awaited.has(reqId));
    rows.addEarlier(found);
    for (const { row, newest } of findFinished(found, rows)) {
      await (newest ? rows.replace(row, newest.hash) : rows.settle(row));
    }
  }

  private async take(rows: RequestRows, request: StoredRequest, earlier: Map<string, QueuedRow>): Promise<void> {
    try {
      earlier.set(request.$s.h, new QueuedRow(request));
    } catch {
      await this.drop(rows, request, 'Unreadable request');
    }
  }

  private async drop(rows: RequestRows, request: StoredRequest, reason: string): Promise<void> {
    const isDamaged = !request.options?.description && 'damagedText' in request;
    const told = isDamaged ? { ...request, data: request, options: damagedEntry } : request;
    await this.givenUp.report(rows.user, told as StoredRequest, reason);
    await rows.remove(request.$s.h);
  }
}

/** Rows that were done when the app was killed, a moment before they were deleted; or a newer one has their marker. */
function findFinished(found: QueuedRow[], { index, replies }: RequestRows): { row: QueuedRow; newest?: QueuedRow }[] {
  const madeFrom = new Set(found.filter(({ waitsFor }) => !waitsFor).map(({ spot }) => spot));
  return found.flatMap((row) => {
    if (row.isSettled) return [];
    const isAnswered = row.hasMapper && !!row.reqId && replies.has(row.reqId);
    const isResolved = !!row.waitsFor && madeFrom.has(row.spot);
    if (isAnswered || isResolved) return [{ row }];
    const newest = row.marker ? index.newestOf(row.marker) : undefined;
    return newest && newest !== row ? [{ row, newest }] : [];
  });
}

/** The record of a request may name its class in place of the type id. */
function isOf(record: Partial<Identified> | undefined, type: ModelName): boolean {
  return instanceOf(record, type) || String(record?.$s?.n) === type;
}

function isFilled(text: unknown): boolean {
  return typeof text === 'string' && text !== '';
}
