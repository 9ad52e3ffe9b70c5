import type { Shift } from 'core/module/shifts/Shift';
import type { SwapRequest } from 'core/module/shifts/SwapRequest';
import type { UserApplication } from 'core/module/shifts/UserApplication';
import type { TaskCase } from 'core/module/task/TaskCase';
import type { User } from 'core/module/user/User';
import { readText } from 'core/utils/filters/readMoment';
import { dayjs } from 'core/utils/helpers/dayjs';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** Day and hour are not kept: the phone may come into another time zone. */
export interface ShiftTime {
  /** What the server sent, in UTC. */
  iso?: string;
  /** In ms since 1970. */
  stamp?: number;
  /** In ms from the last `tick`; negative once it has passed. */
  diff?: number;
}

const notSet = (): ShiftTime => ({ iso: undefined, stamp: undefined, diff: undefined });

/** On the phone's clock, "2024-05-06". */
export function dayOf(time: ShiftTime): string {
  return format(time, 'YYYY-MM-DD');
}

/** On the phone's clock, "14:00". */
export function hourOf(time: ShiftTime): string {
  return format(time, 'HH:mm');
}

/** Not to the nearest minute: a shift until 23:59:59 ends on that day. */
function format({ iso }: ShiftTime, pattern: string): string {
  return readText(iso)?.local().format(pattern) ?? '';
}

/** A shift may be begun so much earlier. */
export const PREMATURE_START_MS = 15 * 60 * 1000;

/** A shift on one day. */
export class ShiftCase extends Model {
  id?: number;
  notes?: string;
  shift?: Shift;
  start = notSet();
  end = notSet();
  /** The running work time counts for it. */
  started?: boolean;
  canBeStarted?: boolean;
  assignedTo?: Partial<User>[];
  applications?: UserApplication[];
  /** The current user's, also where the list leaves it out. */
  ownApplication?: UserApplication;
  swapRequest?: SwapRequest;

  constructor(parameters?: Partial<ShiftCase>, serialized?: boolean) {
    super(SerializerMapping.ShiftCase);
    this.construct(parameters, serialized);
  }

  isAssignedTo({ id }: Pick<User, 'id'>): boolean {
    return !!this.assignedTo?.some((user) => user.id === id);
  }

  /** Whether a task was done for this shift: a little earlier or later counts, too. */
  isRelevantTaskCase({ timestamp }: Pick<TaskCase, 'timestamp'>): boolean {
    const done = dayjs.utc(timestamp).valueOf();
    return done > this.start.stamp! - PREMATURE_START_MS && done < this.end.stamp! + PREMATURE_START_MS;
  }

  /** Compares the shift with the clock. */
  tick(): void {
    const now = Date.now();
    const untilStart = (this.start.diff = (this.start.stamp ?? NaN) - now);
    const untilEnd = (this.end.diff = (this.end.stamp ?? NaN) - now);
    if (untilEnd < 0) this.canBeStarted = this.started = false;
    else if (untilStart < PREMATURE_START_MS) this.canBeStarted = true;
  }

  protected override setup(): void {
    this.tick();
  }
}
