import { ClosedException } from 'core/utils/errors/$error';
import { Hook } from 'core/utils/Hook';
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
const GRACE_MS = 1000;

/** One walk over the queue, from the highest priority down. */
export class SyncPass {
  private isEnded = false;
  private quietUntil = 0;

  constructor(private readonly queue: UserQueue) {
    this.noteProgress();
  }

  async run(): Promise<void> {
    const { queue } = this;
    try {
      await queue.load();
    } catch (error) {
      // What this login has queued goes out all the same; the next pass looks for the rest.
      void service(Log).warn('Queue not loaded yet', error);
    }
    this.check();
    await queue.rows.catchUp();
    this.recount();
    if (!service(QueueProgress).record.all.total) return;

    void service(Log).file.debug('Sync started');
    service(HookService).execute(Hook.SYNC_SERVICE_START);
    for (const level of LEVELS) await this.visitFrom(level);
    this.recount();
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
  private async visitFrom(level: number): Promise<void> {
    const visited = new Set<QueuedRow>();
    for (;;) {
      this.check();
      const row = this.queue.rows.index.next(level, visited);
      if (!row) return;
      visited.add(row);
      this.noteProgress(row.isUpload);
      if (row.waitsFor) {
        await service(WaitingRequests).visit(this.queue, row);
      } else {
        await service(RequestSender).send(this.queue, row);
        service(QueueProgress).countDone(row.priority);
      }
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
    this.quietUntil = performance.now() + httpTimeout * (isUpload ? 2 : 1) + GRACE_MS;
  }
}
