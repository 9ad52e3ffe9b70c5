import { Injectable, inject } from '@angular/core';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { SyncService } from 'core/utils/sync/SyncService';
import { Time } from 'core/utils/time/Time';

const PATIENCE_MS = 7000;
const PAUSE_MS = 300;
/** In the addresses of requests whose outcome the site would lack. */
const AWAITED = ['/jobcase/', '/tourcases', '/zonetimetrack/'];

/** Lets the server take what the guard has done before a site is loaded anew. */
@Injectable({ providedIn: 'root' })
export class ZoneSyncService {
  private readonly animation = inject(AnimationService);
  private readonly queue = inject(SyncService);
  private readonly time = inject(Time);

  /** Fails only when it is cancelled. */
  sync(canceller: PromiseLike<unknown>): Promise<void> {
    const wait = this.time
      .wait(() => this.isSynced(), PATIENCE_MS, PAUSE_MS)
      .catch(() => undefined) // it has waited long enough
      .finally(() => this.animation.changeSubtitle(null));
    return Promise.race([wait, canceller.then((reason) => Promise.reject(reason as Error))]);
  }

  private async isSynced(): Promise<boolean> {
    this.queue.startSyncing();
    const isSynced = !(await this.queue.isAnyWaitingFor(AWAITED));
    if (!isSynced) this.animation.changeSubtitle('ZONE_SYNC_ACTIVE');
    return isSynced;
  }
}
