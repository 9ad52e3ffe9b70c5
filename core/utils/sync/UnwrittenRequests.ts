import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { RequestRows } from 'core/utils/sync/RequestRows';
import { Unwritten } from 'core/utils/sync/Unwritten';
import { Time } from 'core/utils/time/Time';

/** For a configuration without a value of its own. */
export const RESYNC_MS = 20_000;

/**
 * Requests that found no room on the phone, by user. Whoever has left the phone meanwhile gets them stored all the
 * same, so that they wait for him also when the app ends.
 */
@Injectable({ providedIn: 'root' })
export class UnwrittenRequests {
  private readonly config = inject(Config);
  private readonly time = inject(Time);
  private readonly byUser = new Map<number, Unwritten>();
  private isWriting = false;

  of(userId: number): Unwritten {
    let unwritten = this.byUser.get(userId);
    if (!unwritten) this.byUser.set(userId, (unwritten = new Unwritten(userId)));
    return unwritten;
  }

  /** His own queue is closed when he has left. */
  async writeOf(id: number): Promise<void> {
    await new RequestRows({ id }, this.of(id)).catchUp();
  }

  /** Goes on until everything is stored, also while a pass crawls through photos. */
  async write(current: () => RequestRows | undefined): Promise<void> {
    if (this.isWriting) return;
    this.isWriting = true;
    while ([...this.byUser.values()].some(({ isEmpty }) => !isEmpty)) {
      await this.time.delay(this.config.stage.resyncTime || RESYNC_MS);
      for (const [id, unwritten] of this.byUser) {
        if (unwritten.isEmpty) continue;
        const rows = current();
        await (rows?.user.id === id ? rows.catchUp() : this.writeOf(id));
      }
    }
    this.isWriting = false;
  }
}
