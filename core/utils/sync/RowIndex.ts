import type { QueuedRow } from 'core/utils/sync/QueuedRow';

/** The waiting requests in the order in which they were queued. Counting them costs the same however many there are. */
export class RowIndex {
  private rows = new Map<string, QueuedRow>();
  private readonly byReqId = new Map<string, QueuedRow>();
  private readonly totals = new Map<number, number>();
  /** Those that may have to rest: the others need not be asked. */
  private readonly restless = new Set<QueuedRow>();

  get(hash: string): QueuedRow | undefined {
    return this.rows.get(hash);
  }

  /** The request with this id, if it is still on its way. */
  find(reqId: string): QueuedRow | undefined {
    return this.byReqId.get(reqId);
  }

  all(): IterableIterator<QueuedRow> {
    return this.rows.values();
  }

  add(row: QueuedRow): void {
    this.rows.set(row.hash, row);
    if (row.reqId) this.byReqId.set(row.reqId, row);
    this.totals.set(row.priority, (this.totals.get(row.priority) ?? 0) + 1);
    this.noteChange(row);
  }

  /** Rows of an earlier time come before those that were queued meanwhile. */
  addEarlier(earlier: QueuedRow[]): void {
    const later = [...this.rows];
    this.rows = new Map();
    for (const row of earlier) this.add(row);
    for (const [hash, row] of later) this.rows.set(hash, row);
  }

  remove(row: QueuedRow): void {
    if (!this.rows.delete(row.hash)) return;
    if (row.reqId && this.byReqId.get(row.reqId) === row) this.byReqId.delete(row.reqId);
    this.totals.set(row.priority, this.totals.get(row.priority)! - 1);
    this.restless.delete(row);
  }

  /** To be called when a row has failed, was settled, or is tried again. */
  noteChange(row: QueuedRow): void {
    if (row.options.failCount || row.isSettled || row.isUnknown) this.restless.add(row);
    else this.restless.delete(row);
  }

  /** How many rows of each priority are to be sent, now or after a delay. */
  count(): Map<number, number> {
    const counts = new Map(this.totals);
    for (const row of this.restless) {
      if (row.isResting()) counts.set(row.priority, counts.get(row.priority)! - 1);
    }
    return counts;
  }

  /** Whose turn it is: the highest priority first, and within one the order of the queue. */
  next(level: number, visited: ReadonlySet<QueuedRow>): QueuedRow | undefined {
    let first: QueuedRow | undefined;
    for (const row of this.rows.values()) {
      if (row.priority < level || (first && row.priority <= first.priority)) continue;
      if (!visited.has(row) && row.isReady()) first = row;
    }
    return first;
  }
}
