import type { OccurrenceNotification } from 'core/module/schedule/OccurrenceNotification';
import type { TaskCase } from 'core/module/task/TaskCase';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import type { TimerSnapshot } from 'core/utils/timer/TimerSnapshot';

/** What is reported in the first seconds of a window waits a little: the server's clock may not be there yet. */
const SYNC_DELAY_SEC = 5;

/** A window of time in which a task is due. */
export class Occurrence extends Model {
  /** In ms from the task's `timestamp`; negative for a window that was open by then. */
  start?: number;
  end?: number;
  /** How often the task is to be done in it. */
  amount?: number;
  dueCaseFrameId?: number;
  /** Done in it, the newest first. */
  cases?: TaskCase[];
  timer?: TimerSnapshot;
  notification?: OccurrenceNotification;

  constructor(parameters?: Partial<Occurrence>, serialized?: boolean) {
    super(SerializerMapping.Occurrence);
    this.construct(parameters, serialized);
  }

  /** When a report of now may reach the server, in ms since 1970; nothing when it may at once. */
  calculateAllowedSyncTimestamp(): number | undefined {
    const untilStart = this.timer?.start.sec;
    if (untilStart === undefined || untilStart > 0 || untilStart <= -SYNC_DELAY_SEC) return undefined;
    return Date.now() + (untilStart + SYNC_DELAY_SEC) * 1000;
  }
}
