import { Injectable, inject } from '@angular/core';
import { ZoneTimeTrackDAO } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackDAO';
import type { User } from 'core/module/user/User';
import type { Zone } from 'core/module/zone/Zone';
import { PopupService } from 'core/utils/popup/PopupService';
import { ToastService } from 'core/utils/toast/ToastService';

/** Reminds whoever leaves a site of the time that still runs there. */
@Injectable({ providedIn: 'root' })
export class ZoneExit {
  private readonly popups = inject(PopupService);
  private readonly siteTimes = inject(ZoneTimeTrackDAO);
  private readonly toasts = inject(ToastService);

  /** Not while another popup keeps the question from being asked. */
  async mayLeave(zone: Zone | undefined, user: User | undefined): Promise<boolean> {
    if (!zone?.timeTrack || !user?.permissions?.zoneTimeTrack) return true;
    const answer = await this.popups.create({
      isConfirm: true,
      titleI18n: 'ZONE_TIME_TRACKING',
      templateI18n: 'ZONE_TIME_TRACK_STILL_ACTIVE',
      okTextI18n: 'STOP_TIME_TRACK_PROMPT',
      cancelTextI18n: 'DONT_STOP',
      priority: this.popups.PRIORITY.LOW,
      ignoreNewOnSamePriority: true,
    });
    if (answer?.confirmed === undefined) return false;
    if (answer.confirmed) {
      // A scan may have led to the next site meanwhile.
      if (this.siteTimes.isRunning(zone)) this.toasts.confirm(await this.siteTimes.stop(zone), 'ZONE_TIME_TRACK_STOP');
      else this.toasts.showShortToast('ZONE_TIME_TRACK_STOP'); // A checkpoint has stopped it meanwhile.
    }
    return true;
  }
}
