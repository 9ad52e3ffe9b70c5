import { Injectable, inject } from '@angular/core';
import { Log } from 'core/utils/log/Log';
import type { Observer } from 'core/utils/model/Observer';
import { Progress } from 'core/utils/model/Progress';

/** By priority, and under `all` for the whole queue. */
export type ProgressRecord = { all: Progress } & Record<number, Progress | undefined>;

/** How far the queue is, for the screens that wait for it. */
@Injectable({ providedIn: 'root' })
export class QueueProgress {
  private readonly log = inject(Log);
  private observers: Observer[] = [];
  record: ProgressRecord = { all: new Progress() };

  /** Begins anew: nothing of what is left is done. */
  recount(counts: ReadonlyMap<number, number>): void {
    const before = this.record.all.total;
    const record: ProgressRecord = { all: new Progress() };
    for (const [priority, total] of counts) {
      if (total) record[priority] = new Progress({ total });
      record.all.total += total;
    }
    const now = record.all.total;
    if (now !== before) this.log.file.debug(now ? `Queued ${requests(now)}` : `Synced ${requests(before)}`);
    this.record = record;
    this.notify();
  }

  countDone(priority: number): void {
    this.record.all.done++;
    const progress = this.record[priority];
    if (progress) progress.done++;
    this.notify();
  }

  /** The sums over the priorities from the given one upwards. */
  from(lowest: number): Progress {
    const sum = new Progress();
    for (const [priority, progress] of Object.entries(this.record)) {
      if (!progress || !(Number(priority) >= lowest)) continue; // `all` is no number
      sum.total += progress.total;
      sum.done += progress.done;
    }
    return sum;
  }

  add(observer: Observer): void {
    this.observers.push(observer);
  }

  remove(observer: Observer): void {
    this.observers = this.observers.filter(({ $s }) => $s.h !== observer.$s.h);
  }

  reset(): void {
    this.observers = [];
    this.record = { all: new Progress() };
  }

  private notify(): void {
    for (const observer of [...this.observers]) {
      try {
        observer.notify?.();
      } catch (error) {
        this.log.error('Whoever watches the queue has failed', error); // the queue and the others go on
      }
    }
  }
}

function requests(count: number): string {
  return `${count} request${count === 1 ? '' : 's'}`;
}
