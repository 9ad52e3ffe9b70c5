import { Injectable, inject } from '@angular/core';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { Observer } from 'core/utils/model/Observer';
import { Priority } from 'core/utils/Priority';
import { SyncService } from 'core/utils/sync/SyncService';

const SHOW_PROGRESS_AFTER_MS = 1000;

/** What earlier sessions could not send. The server has to know it before it tells how things stand. */
@Injectable({ providedIn: 'root' })
export class UnsentRequests {
  private readonly animation = inject(AnimationService);
  private readonly queue = inject(SyncService);

  /** Pictures and the like may come later. Rejects when the canceller resolves. */
  async deliver(canceller: PromiseLike<unknown>): Promise<void> {
    let stop: (() => void) | undefined;
    try {
      await new Promise<void>((resolve, reject) => {
        const cancel = () => reject();
        canceller.then(cancel, cancel);
        const observer = new Observer({ notify: () => this.isDelivered() && resolve() });
        this.queue.addObserver(observer);
        stop = () => this.queue.removeObserver(observer);
        this.queue.startSyncing(true);
      });
    } finally {
      stop?.();
    }
  }

  private isDelivered(): boolean {
    const { done, total } = this.queue.getProgressWithMinPriority(Priority.MEDIUM);
    if (done === total) return true;
    this.animation.showProgress({
      localeTitle: 'SYNC_NEEDED_AT_START',
      localeSubtitle: 'SYNCING_PACKETS',
      done,
      total,
      delay: SHOW_PROGRESS_AFTER_MS,
    });
    return false;
  }
}
