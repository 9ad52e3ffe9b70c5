import { Injectable, inject } from '@angular/core';
import { instanceOf } from 'core/utils/helpers/models';
import { isExhausted } from 'core/utils/http/retrySchedule';
import { QueryFilter } from 'core/utils/storage/database/adapter/QueryFilter';
import { GivenUpRequests } from 'core/utils/sync/GivenUpRequests';
import { QueuedRow } from 'core/utils/sync/QueuedRow';
import type { RequestRows, Row } from 'core/utils/sync/RequestRows';

const PAGE = 50;

/** Finds out, at the start of a login, what an earlier one has left in the queue. */
@Injectable({ providedIn: 'root' })
export class SyncCleanupService {
  private readonly givenUp = inject(GivenUpRequests);

  isValidRequest(row: Partial<Row>): boolean {
    const { url, method, options } = row;
    return instanceOf(row, 'HTTPRequest') && instanceOf(options, 'HTTPReqOptions') && isFilled(url) && isFilled(method);
  }

  /** Reads the database once. Whatever can still be sent goes into the index of the rows. */
  async cleanup(rows: RequestRows): Promise<void> {
    const earlier: QueuedRow[] = [];
    const read = async (page: Row[]) => {
      for (const row of page) {
        if (rows.index.get(row.$s.h)) continue; // queued a moment ago, in this login
        if (!this.isValidRequest(row)) await this.drop(rows, row, 'Invalid request');
        else if (isExhausted(row)) await this.drop(rows, row, 'Given up');
        else if (row.options!.isSessionBound) await rows.store.delete(row.$s.h);
        else earlier.push(new QueuedRow(row));
      }
    };
    await rows.store.iterate(read, new QueryFilter({ limit: PAGE }));

    const awaited = new Set(earlier.map(({ waitsFor }) => waitsFor?.reqId));
    await rows.replies.load((reqId) => awaited.has(reqId));
    rows.addEarlier(earlier);
    for (const row of findFinished(earlier, rows)) await rows.settle(row);
  }

  private async drop(rows: RequestRows, row: Row, reason: string): Promise<void> {
    await this.givenUp.report(rows.user, row, reason);
    await rows.store.delete(row.$s.h);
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

function isFilled(text: unknown): boolean {
  return typeof text === 'string' && text !== '';
}
