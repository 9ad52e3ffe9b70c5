import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { FileSystem } from 'core/utils/files/FileSystem';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { orCancelled } from 'core/utils/loading/orCancelled';
import { BulkLog } from 'core/utils/log/BulkLog';
import { FileLogger } from 'core/utils/log/FileLogger';
import { LogEntry } from 'core/utils/log/LogEntry';
import { exportLine } from 'core/utils/log/exportLine';
import { Device } from 'core/utils/platform/Device';
import { Stored } from 'core/utils/storage/database/adapter/IDBManager';
import { QueryFilter } from 'core/utils/storage/database/adapter/QueryFilter';
import { QueuedFiles } from 'core/utils/sync/QueuedFiles';
import { DATA_RETENTION_IN_DAYS } from 'core/utils/sync/StoredReplies';
import { Time } from 'core/utils/time/Time';
import { LOG_STORE } from 'core/utils/tokens/LOG_STORE';

const FILE_PREFIX = 'Feedback__';
const PAGE_SIZE = 500;
/** What is read when the user stops the export still gets into the archive. */
const LAST_PAGE_MS = 1000;
/** A feedback may be on its way without the queue. */
const KEPT_MS = DATA_RETENTION_IN_DAYS * 24 * 60 * 60 * 1000;

/** Packs the whole log for an upload. */
@Injectable({ providedIn: 'root' })
export class LogExport {
  private readonly animation = inject(AnimationService);
  private readonly bulk = inject(BulkLog);
  private readonly files = inject(FileSystem);
  private readonly locker = inject(AsyncActionLocker);
  private readonly queued = inject(QueuedFiles);
  private readonly store = inject(LOG_STORE);
  private readonly time = inject(Time);

  /** Resolves with the archive's native URL. When it is cancelled, the archive holds what was read until then. */
  async zipLog(canceller?: PromiseLike<unknown>): Promise<string> {
    let isCancelled = false;
    const cancel = () => (isCancelled = true);
    canceller?.then(cancel, cancel);

    await this.removeOldArchives().catch(() => undefined); // the next export tries again
    await this.bulk.flush(true);
    const file = new FileLogger(nameAt(Date.now()));
    const total = await this.store.getSize();
    let done = 0;
    await this.store.iterate(
      (page: Stored<LogEntry>[]) => {
        if (isCancelled) return false;
        file.writeLog((done ? '\n' : '') + page.map(exportLine).join('\n'));
        done += page.length;
        this.animation.showProgress({ localeTitle: 'CREATE_FEEDBACK', done, total });
        return true;
      },
      new QueryFilter({ limit: PAGE_SIZE }),
    );
    return file.zipLog();
  }

  /** With a wait display, where the user can stop it: also when the phone's database or files do not answer. */
  zipLogAnimated(): Promise<string | undefined> {
    const zip = (canceller: Promise<void>) =>
      orCancelled(this.zipLog(canceller), canceller.then(this.time.delayResolve(LAST_PAGE_MS)));
    return this.locker.load(zip, { stopProgressOnSuccess: true });
  }

  /** Whoever was away for a month still has his feedback in the queue: without its archive it could not be sent. */
  private async removeOldArchives(): Promise<void> {
    const firstKept = nameAt(Date.now() - KEPT_MS);
    for (const { name, nativeURL } of await this.files.listFiles(this.files.getStandardDirectory('dataDirectory')!)) {
      const isOld = name.startsWith(FILE_PREFIX) && name < firstKept;
      if (isOld && !this.queued.isNeeded(name)) await this.files.removeFile(nativeURL);
    }
  }
}

/** In the order of time. */
function nameAt(time: number): string {
  return `${FILE_PREFIX}${Device.uuid}__${_.formatMoment(time, 'YYYY-MM-DD__HH-mm-ss')}`;
}
