import { Injectable, inject } from '@angular/core';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { Log } from 'core/utils/log/Log';

/** The time that a guard spends on a site. */
@Injectable({ providedIn: 'root' })
export class ZoneTimeTrackService {
  private readonly log = inject(Log);

  /** For a checkpoint that was scanned and is set up for it. */
  manageByCheckPoint({ id, zoneTimeTrack }: CheckPoint): void {
    if (zoneTimeTrack.start || zoneTimeTrack.stop) this.log.warn('Checkpoints do not clock the time on site yet', id);
  }
}
