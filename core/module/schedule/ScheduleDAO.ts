import { Injectable, inject } from '@angular/core';
import { Occurrence } from 'core/module/schedule/Occurrence';
import { OccurrenceNotification } from 'core/module/schedule/OccurrenceNotification';
import type { OccurrenceRecord } from 'core/module/schedule/OccurrenceRecord';
import { JobCase } from 'core/module/task/job/JobCase';
import { TourCase } from 'core/module/task/tour/TourCase';
import * as _ from 'core/utils/_';
import { HookService } from 'core/utils/HookService';
import { DAO } from 'core/utils/http/DAO';
import { service } from 'core/utils/service';
import { ScheduleType } from 'core/utils/timer/ScheduleType';
import { TimerService } from 'core/utils/timer/TimerService';

/** When the tasks are due. */
@Injectable({ providedIn: 'root' })
export class ScheduleDAO extends DAO {
  private readonly timers = inject(TimerService);

  /** Nothing when there are no windows. Those with an earlier reminder come first, those without any before them. */
  mapOccurrences(
    task: { id?: number; type?: string },
    records: readonly OccurrenceRecord[] = [],
  ): Occurrence[] | undefined {
    const CaseClass = task.type === 'jobs' ? JobCase : TourCase;
    const windows = records
      .filter(({ startDiff }) => _.isDefined(startDiff))
      .map(({ startDiff, endDiff, amount, dueCaseFrameId, notificationDiff, notification_id, actualAmount }) => {
        const notification = _.isDefined(notificationDiff)
          ? new OccurrenceNotification({ id: notification_id, start: notificationDiff })
          : undefined;
        const cases = _.isDefined(actualAmount)
          ? Array.from({ length: actualAmount }, () => new CaseClass())
          : undefined;
        return new Occurrence({ start: startDiff!, end: endDiff, amount, dueCaseFrameId, notification, cases });
      });
    return windows.length ? _.sortBy(windows, [({ notification }) => notification?.start ?? 0]) : undefined;
  }

  /** The countdowns of a site's tasks end with it. */
  invalidateZoneSchedule(): void {
    this.timers.remove(ScheduleType.ZONE);
  }
}

/** Start-up step. An expired session ends without leaving the site. */
export function startSchedules(): void {
  const hooks = service(HookService);
  for (const hook of [hooks.HOOK.ZONE_EXIT, hooks.HOOK.RESET_APP]) {
    hooks.register(hook, () => service(ScheduleDAO).invalidateZoneSchedule());
  }
}
