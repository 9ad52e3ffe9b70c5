import { Injectable, inject } from '@angular/core';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { ZoneTimeTrackDAO } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackDAO';
import { currentZone } from 'core/module/zone/currentZone';
import { IsNilException } from 'core/utils/errors/$error';
import { Log } from 'core/utils/log/Log';
import { TagReadings } from 'core/utils/nfc/TagReadings';
import { ToastService } from 'core/utils/toast/ToastService';

/** The time that a guard spends on a site. */
@Injectable({ providedIn: 'root' })
export class ZoneTimeTrackService {
  private readonly log = inject(Log);
  private readonly readings = inject(TagReadings);
  private readonly times = inject(ZoneTimeTrackDAO);
  private readonly toasts = inject(ToastService);

  /** For a checkpoint that was scanned: one that may start and stop does the one or the other. */
  manageByCheckPoint({ classifier, parent, zoneTimeTrack }: CheckPoint): void {
    const zone = currentZone();
    if (!zone) throw new IsNilException('zone not set');
    if (parent?.id !== undefined && parent.id !== zone.id) return; // a walk may lead to another site
    if (this.readings.isRepetition(classifier, this)) return;
    const isRunning = !!zone.timeTrack;
    if (!(isRunning ? zoneTimeTrack.stop : zoneTimeTrack.start)) return;
    const told = isRunning ? 'ZONE_TIME_TRACKING_DEACTIVATED' : 'ZONE_TIME_TRACKING_ACTIVATED';
    (isRunning ? this.times.stop() : this.times.start()).then(
      (ticket) => this.toasts.confirm(ticket, told),
      (error: unknown) => {
        this.log.error('The time on site is not queued', error);
        this.toasts.showLongToast('UNEXPECTED_ERROR');
      },
    );
  }
}
