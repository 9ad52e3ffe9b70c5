import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { BulkLog } from 'core/utils/log/BulkLog';
import { Log } from 'core/utils/log/Log';
import { service } from 'core/utils/service';
import { QueryFilter } from 'core/utils/storage/database/adapter/QueryFilter';
import { Time } from 'core/utils/time/Time';
import { LOG_STORE } from 'core/utils/tokens/LOG_STORE';

const PAUSE_MS = 120_000;
const HOUR_MS = 3_600_000;

/**
 * Keeps the log small: old entries go whenever the app comes back to the front, at a logout, and every hour on a phone
 * that hangs on a wall for months.
 */
@Injectable({ providedIn: 'root' })
export class LogHousekeeping {
  private readonly config = inject(Config);
  private readonly hooks = inject(HookService);
  private readonly bulk = inject(BulkLog);
  private readonly log = inject(Log);
  private readonly time = inject(Time);
  private hasRun = false;

  init(): void {
    const { HOOK } = this.hooks;
    for (const hook of [HOOK.APP_RESUMED, HOOK.LOGOUT]) this.hooks.register(hook, () => void this.run());
    setInterval(() => void this.run(), HOUR_MS);
  }

  private async run(): Promise<void> {
    if (this.time.tempLock('LogHousekeeping', PAUSE_MS)) return;
    const isFirst = !this.hasRun;
    this.hasRun = true;
    try {
      if (!isFirst) await this.bulk.flush(true);
      const oldest = new Date(Date.now() - this.config.stage.cleanupLogAfterHours * HOUR_MS);
      await service(LOG_STORE).delete(new QueryFilter({ where: { date: { $lte: oldest.toISOString() } } }));
    } catch (failure) {
      this.log.warn('Log clean-up failed', failure); // the next run tries again
    }
  }
}

/** Start-up step. */
export function startLogHousekeeping(): void {
  service(LogHousekeeping).init();
}
