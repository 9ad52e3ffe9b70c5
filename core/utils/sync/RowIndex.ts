import type { QueuedRow } from 'core/utils/sync/QueuedRow';

const NONE: ReadonlySet<QueuedRow> = new Set();

/** The waiting requests in the order in which they were queued. To add, count or find one costs the same with any number. */
export class RowIndex {
  private rows = new Map<string, QueuedRow>();
  private readonly byReqId = new Map<string, QueuedRow>();
  private readonly byMarker = new Map<string, QueuedRow>();
  private readonly byPriority = new Map<number, Map<string, QueuedRow>>();
  /** Placeholders by the id of the request that they wait for. */
  private readonly byParent = new Map<string, Set<QueuedRow>>();
  /** In the order of the queue, by what they belong to. */
  private readonly byMatter = new Map<string, Set<QueuedRow>>();
  /** Those that may have to rest: the others need not be asked. */
  private readonly restless = new Set<QueuedRow>();
  /** The server has taken the logout, and would take nothing more: what is left stays for the next login. */
  isOver = false;

  get(hash: string): QueuedRow | undefined {
    return this.rows.get(hash);
  }

  /** The request with this id, if it is still on its way. */
  find(reqId: string): QueuedRow | undefined {
    return this.byReqId.get(reqId);
  }

  /** The newest request with this marker. */
  newestOf(marker: string): QueuedRow | undefined {
    return this.byMarker.get(marker);
  }

  all(): IterableIterator<QueuedRow> {
    return this.rows.values();
  }

  add(row: QueuedRow): void {
    this.rows.set(row.hash, row);
    if (row.reqId) this.byReqId.set(row.reqId, row);
    if (row.marker) this.byMarker.set(row.marker, row);
    const equals = this.byPriority.get(row.priority) ?? new Map<string, QueuedRow>();
    this.byPriority.set(row.priority, equals.set(row.hash, row));
    const parent = row.waitsFor?.reqId;
    if (parent) this.byParent.set(parent, (this.byParent.get(parent) ?? new Set()).add(row));
    if (row.matter) this.byMatter.set(row.matter, (this.byMatter.get(row.matter) ?? new Set()).add(row));
    this.noteChange(row);
  }

  /** Rows of an earlier time come before those that were queued meanwhile. */
  addEarlier(earlier: QueuedRow[]): void {
    const later = [...this.rows.values()];
    this.rows = new Map();
    this.byPriority.clear();
    this.byMatter.clear();
    for (const row of [...earlier, ...later]) this.add(row);
  }

  remove(row: QueuedRow): void {
    if (!this.rows.delete(row.hash)) return;
    if (row.reqId && this.byReqId.get(row.reqId) === row) this.byReqId.delete(row.reqId);
    if (row.marker && this.byMarker.get(row.marker) === row) this.byMarker.delete(row.marker);
    this.byPriority.get(row.priority)!.delete(row.hash);
    this.restless.delete(row);
    this.byParent.get(row.waitsFor?.reqId ?? '')?.delete(row);
    this.byMatter.get(row.matter ?? '')?.delete(row);
  }

  /** To be called when a row has failed, was settled, or is tried again. */
  noteChange(row: QueuedRow): void {
    // One that has left meanwhile would be taken off the count of those that are to be sent.
    const isHere = this.rows.get(row.hash) === row;
    const isRestless = !!row.options.failCount || row.isSettled || row.isUnknown || row.isAside();
    if (isHere && isRestless) this.restless.add(row);
    else this.restless.delete(row);
  }

  /** How many rows of each priority are to be sent, now or after a delay. */
  count(): Map<number, number> {
    if (this.isOver) return new Map();
    const counts = new Map([...this.byPriority].map(([priority, { size }]) => [priority, size]));
    for (const row of this.resting()) counts.set(row.priority, counts.get(row.priority)! - 1);
    return counts;
  }

  /** Whose turn it is: the highest priority first, and within one the order of the queue. */
  next(level: number, visited: ReadonlySet<QueuedRow>): QueuedRow | undefined {
    if (this.isOver) return undefined;
    const priorities = [...this.byPriority.keys()].filter((priority) => priority >= level).sort((a, b) => b - a);
    for (const priority of priorities) {
      for (const row of this.byPriority.get(priority)!.values()) {
        if (this.canGo(row, visited) && !(row.endsSession && this.hasMoreToSend(row, visited))) return row;
      }
    }
    return undefined;
  }

  private canGo(row: QueuedRow, visited: ReadonlySet<QueuedRow>): boolean {
    if (visited.has(row) || !row.isReady() || this.isBehind(row)) return false;
    return !(row.isUpload && this.isUploading());
  }

  /** An earlier step of the same matter is still to go out. */
  private isBehind(row: QueuedRow): boolean {
    for (const other of this.byMatter.get(row.matter ?? '') ?? []) {
      if (other === row) return false;
      if (other.isAwaitedByOthers()) return true;
    }
    return false;
  }

  /**
   * Also photos, what waits for its position, and the steps of a walk that get its id only now: they come into the queue
   * behind the logout, and would find the session gone. What cannot go out now stays for the next login: a photo that got
   * stuck in a cellar must not keep anybody on duty. Only what a life may hang on is waited for, however often it fails.
   */
  private hasMoreToSend(logout: QueuedRow, visited: ReadonlySet<QueuedRow>): boolean {
    const others = [...this.rows.values()].filter((row) => !row.endsSession && !row.isUnimportant);
    const canGo = (row: QueuedRow) => this.canGo(row, row.letsOthersPass ? visited : NONE);
    return others.some((row) => canGo(row) || (row.isHeld() && logout.isPatient()));
  }

  hasInsistent(): boolean {
    return [...this.rows.values()].some((row) => row.options.isInsistent && !row.isSettled);
  }

  /** Whether a logout waits behind a feedback that is on its way: then all that goes before the logout may pass it. */
  isLogoutHeldUp(): boolean {
    const sending = [...this.rows.values()].filter((row) => row.isSending());
    return this.isLeaving() && sending.length > 0 && sending.every((row) => row.isUnimportant);
  }

  private isLeaving(): boolean {
    return [...this.rows.values()].some((row) => row.endsSession && !row.isSettled);
  }

  /**
   * The phone sends one file at a time: the next one would cut off a photo that takes long. It may cut off a feedback when
   * somebody wants to leave.
   */
  private isUploading(): boolean {
    const uploads = [...this.rows.values()].filter((row) => row.isUpload && row.isSending());
    return uploads.some((row) => !row.isUnimportant || !this.isLeaving());
  }

  /** What needs the reply to a resting request rests with it, and so do the next steps of its matter. */
  private resting(): Set<QueuedRow> {
    const resting = new Set([...this.restless].filter((row) => row.isResting()));
    // The walk also comes to the rows that it adds.
    for (const row of resting) {
      if (row.reqId && !row.isSettled) this.byParent.get(row.reqId)?.forEach((child) => resting.add(child));
      if (row.matter && row.isAwaitedByOthers()) {
        const steps = [...this.byMatter.get(row.matter)!];
        for (const next of steps.slice(steps.indexOf(row) + 1)) resting.add(next);
      }
    }
    return resting;
  }
}
