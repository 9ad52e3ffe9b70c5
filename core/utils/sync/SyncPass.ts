import { ClosedException } from 'core/utils/errors/$error';
import { HookService } from 'core/utils/HookService';
import { Config } from 'core/utils/config/Config';
import { Log } from 'core/utils/log/Log';
import { Priority } from 'core/utils/Priority';
import { service } from 'core/utils/service';
import { QueueProgress } from 'core/utils/sync/QueueProgress';
import type { QueuedRow } from 'core/utils/sync/QueuedRow';
import { RequestSender } from 'core/utils/sync/RequestSender';
import type { UserQueue } from 'core/utils/sync/UserQueue';
import { WaitingRequests } from 'core/utils/sync/WaitingRequests';

const LEVELS = Object.values(Priority);
const URGENT_LEVELS: number[] = [Priority.VERY_HIGH, Priority.HIGH];
const GRACE_MS = 1000;

/** One walk over the queue, from the highest priority down. */
export class SyncPass {
  private isEnded = false;
  private quietUntil = 0;
  /** By the database, or by something on its way. */
  private isHeldUp = false;
  /** The walks over what is sent beside it: an alarm waits for nothing, a sign of life only for alarms. */
  private readonly urgent = new Map<number, Promise<void>>();

  constructor(private readonly queue: UserQueue) {
    this.noteProgress();
  }

  async run(): Promise<void> {
    if (!this.queue.isLoaded) await this.besideUrgent(() => this.load());
    this.recount();
    if (!service(QueueProgress).record.all.total) return;

    // Without a connection every few seconds: a line of its own for each would keep the phone's memory at work.
    service(Log).file.bulk('Sync', 'started');
    const hooks = service(HookService);
    hooks.execute(hooks.HOOK.SYNC_SERVICE_START);
    for (const level of LEVELS) {
      await this.walk(level, (row) =>
        row.priority >= Priority.VERY_HIGH ? this.visit(row) : this.besideUrgent(() => this.visit(row)),
      );
    }
    this.recount();
  }

  /** An alarm does not wait until a photo has crawled through the network of a cellar. */
  sendUrgent(): void {
    if (!this.isHeldUp) return;
    const levels = this.queue.rows.index.isLogoutHeldUp() ? [...URGENT_LEVELS, Priority.LOW] : URGENT_LEVELS;
    for (const level of levels) {
      if (this.urgent.has(level)) continue;
      const walk = this.walk(level, (row) => this.visit(row))
        .catch((reason: unknown) => service(Log).debug('Nothing urgent sent', reason)) // the pass comes back to it
        .finally(() => this.urgent.delete(level));
      this.urgent.set(level, walk);
    }
  }

  /** Another pass takes its place; the request on its way runs to its end. */
  end(): void {
    this.isEnded = true;
  }

  /** No sign of life for longer than a request may take, as after a night in which the phone slept. */
  isStuck(): boolean {
    return performance.now() > this.quietUntil;
  }

  /** Rows of the level and above, also those that are queued meanwhile. */
  private async walk(level: number, visit: (row: QueuedRow) => Promise<void>): Promise<void> {
    const visited = new Set<QueuedRow>();
    for (;;) {
      this.check();
      const row = this.queue.rows.index.next(level, visited);
      if (!row) return;
      visited.add(row);
      await visit(row);
    }
  }

  private load(): Promise<void> {
    this.sendUrgent();
    // What this login has queued goes out all the same; the next pass looks for the rest.
    return this.queue.load().catch((error: unknown) => void service(Log).warn('Queue not loaded yet', error));
  }

  /** For what may take its time: meanwhile what is urgent passes it. */
  private async besideUrgent(work: () => Promise<void>): Promise<void> {
    this.isHeldUp = true;
    try {
      await work();
    } finally {
      // An alarm may also have to pass a sign of life that gets no answer.
      while (this.urgent.size) await Promise.all(this.urgent.values());
      this.isHeldUp = false;
    }
  }

  private async visit(row: QueuedRow): Promise<void> {
    this.noteProgress(row.isUpload);
    const start = (row.sendingSince = performance.now());
    try {
      if (row.waitsFor) return await service(WaitingRequests).visit(this.queue, row);
      await service(RequestSender).send(this.queue, row);
      service(QueueProgress).countDone(row.priority);
      if (this.queue.rows.index.isOver) this.recount();
    } finally {
      if (row.sendingSince === start) row.sendingSince = undefined;
    }
  }

  private recount(): void {
    this.check();
    service(QueueProgress).recount(this.queue.rows.index.count());
  }

  private check(): void {
    if (this.isEnded) throw new ClosedException();
    this.queue.check();
  }

  private noteProgress(isUpload = false): void {
    const { httpTimeout } = service(Config).stage;
    const quietMs = httpTimeout * (isUpload ? 2 : 1) + GRACE_MS;
    this.quietUntil = Math.max(this.quietUntil, performance.now() + quietMs);
  }
}
