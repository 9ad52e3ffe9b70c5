import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { TimeBreak } from 'core/module/timetrack/TimeBreak';
import { TimeTrack } from 'core/module/timetrack/TimeTrack';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

const SECOND = 1000;

/** Clocked time with its breaks: the work time of a user, or the time spent on a site. */
export class WorkTimeTrack extends TimeTrack {
  /** The last break is still open. */
  paused = false;
  /** In the order in which they were taken; not set without any. */
  breaks?: TimeBreak[];
  /** In ms; an open break counts up to now. */
  breakDuration?: number;
  /** In ms, to the full second. */
  durationWithoutBreaks?: number;
  /** The shifts that are worked in this time. */
  shiftCases?: ShiftCase[];

  constructor(parameters?: Partial<WorkTimeTrack>, serialized?: boolean) {
    super(SerializerMapping.WorkTimeTrack);
    this.construct(parameters, serialized);
  }

  /** Nothing here runs by itself: who shows the durations asks for new ones first. */
  updateWorkTimeDuration(): void {
    if (!this.breaks?.length) this.breaks = undefined;
    this.paused = !!this.breaks && !this.breaks.at(-1)!.end;
    this.update();
    if (this.breaks) this.breakDuration = this.breaks.reduce((sum, pause) => sum + lengthOf(pause), 0);
    const worked = this.duration! - (this.breakDuration ?? 0);
    this.durationWithoutBreaks = Math.round(worked / SECOND) * SECOND;
  }

  protected override setup(): void {
    super.setup();
    this.updateWorkTimeDuration();
  }

  protected override onReload(): void {
    this.updateWorkTimeDuration();
  }
}

function lengthOf({ start, end, duration }: TimeBreak): number {
  return end ? (duration ?? 0) : Date.now() - Date.parse(start);
}
