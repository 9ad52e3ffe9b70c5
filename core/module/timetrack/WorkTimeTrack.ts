import type { Shift } from 'core/module/shifts/Shift';
import { TimeBreak } from 'core/module/timetrack/TimeBreak';
import { TimeTrack } from 'core/module/timetrack/TimeTrack';
import { dayjs } from 'core/utils/helpers/dayjs';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

const SECOND = 1000;

/** For the running time a `ShiftCase`. */
interface WorkedShift {
  id?: number;
  shift?: Pick<Shift, 'name'>;
  started?: boolean;
}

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
  shiftCases?: WorkedShift[];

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

  /** The durations follow at the next `updateWorkTimeDuration`, as after `resume`. */
  pause(): void {
    this.updateWorkTimeDuration();
    if (this.paused) throw new Error('Already paused');
    (this.breaks ??= []).push(new TimeBreak());
    this.paused = true;
  }

  resume(): void {
    this.updateWorkTimeDuration();
    if (!this.paused) throw new Error('Not paused');
    this.breaks!.at(-1)!.stop();
    this.paused = false;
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
  return end ? (duration ?? 0) : Date.now() - dayjs.utc(start).valueOf();
}
