import { Injectable, inject } from '@angular/core';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { Log } from 'core/utils/log/Log';

/** Starts and stops the work time where the guard need not open it. */
@Injectable({ providedIn: 'root' })
export class WorkTimeTrackService {
  private readonly log = inject(Log);

  /** For a checkpoint that was scanned and is set up for it. */
  manageByCheckPoint({ id, workTimeTrack }: CheckPoint): void {
    if (workTimeTrack.start || workTimeTrack.stop) this.log.warn('Checkpoints do not clock the work time yet', id);
  }
}
