import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { TaskCase } from 'core/module/task/TaskCase';
import { markVisitable } from 'core/module/task/tour/markVisitable';
import type { Tour } from 'core/module/task/tour/Tour';
import type { TourPointCase } from 'core/module/task/tour/TourPointCase';
import { TimeBreak } from 'core/module/timetrack/TimeBreak';
import * as _ from 'core/utils/_';
import { dayjs } from 'core/utils/helpers/dayjs';
import { service } from 'core/utils/service';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { Time } from 'core/utils/time/Time';

/** How the pace of a walk fits the times of its tour. */
export interface Speedometer {
  speedup?: boolean;
  slowdown?: boolean;
  deviation?: number;
  minExceeded?: boolean;
  maxExceeded?: boolean;
}

/** One walk of a tour. `editTimestamp` is when it began. */
export class TourCase extends TaskCase {
  declare task?: Tour;
  /** In the order of the tour; not set where only the outcome of a walk is known. */
  tourPointCases?: TourPointCase[];
  /** Its beacon or geofence was reached, but others come first. */
  withinRange?: TourPointCase;
  /** Visited, or scanned again, last. */
  currentTourPointCase?: TourPointCase;
  /** In ms, without the breaks that are over, as of the last `updateDuration`. */
  duration?: number = 0;
  /** In ms; an open break does not count yet. */
  breakDuration = 0;
  /** One for each pause; the last one is open while the walk is paused. */
  breaks?: TimeBreak[];
  visitedTourPointCasesLength = 0;
  speedometer: Speedometer = {
    speedup: undefined,
    slowdown: undefined,
    deviation: undefined,
    minExceeded: undefined,
    maxExceeded: undefined,
  };
  /** The user was told that the walk is complete. Not stored, like the next one. */
  userWasWarnedAbout?: boolean;
  /** In ms since 1970; fixed once it was asked for. */
  private startedAt?: number;

  constructor(parameters?: Partial<TourCase>, serialized?: boolean) {
    super(SerializerMapping.TourCase);
    for (const field of ['userWasWarnedAbout', 'startedAt']) Object.defineProperty(this, field, { enumerable: false });
    this.construct(parameters, serialized);
  }

  setAsVisited(tourPointCase: TourPointCase): void {
    tourPointCase.editTimestamp = _.isoDate();
    this.currentTourPointCase = tourPointCase;
    tourPointCase.visited = true;
    this.countVisited();
    this.markCorrectSequence();
  }

  getCheckpointByClassifier(classifier: string): CheckPoint | undefined {
    return this.tourPointCases
      ?.map(({ tourPoint }) => tourPoint?.checkpoint)
      .find((checkpoint) => checkpoint?.classifier === classifier);
  }

  /** The first one at this checkpoint that is still to be visited, also when others come before it. */
  getNextTourPointCaseByCheckpointId(id: number | undefined): TourPointCase | undefined {
    return this.tourPointCases?.find((one) => !one.visited && isAt(one, id));
  }

  /** The latest visit there. Where the tour passes a checkpoint twice, the points are visited in its order. */
  getVisitedTourPointCaseByCheckpointId(id: number | undefined): TourPointCase | undefined {
    return this.tourPointCases?.filter((one) => one.visited && isAt(one, id)).at(-1);
  }

  isCompleted(): boolean {
    return !!this.tourPointCases && this.visitedTourPointCasesLength >= this.tourPointCases.length;
  }

  updateDuration(): void {
    this.startedAt ??= dayjs.utc(this.editTimestamp ?? this.timestamp).valueOf();
    this.duration = Date.now() - this.startedAt - this.breakDuration;
  }

  pause(): void {
    (this.breaks ??= []).push(new TimeBreak());
  }

  resume(): void {
    const last = this.breaks?.at(-1);
    // One that is over keeps its end: the walk went on since.
    if (last && !last.end) last.stop();
    this.updateBreakDuration();
  }

  protected override setup(): void {
    super.setup();
    this.update();
  }

  protected override onReload(): void {
    super.onReload();
    this.duration = undefined;
    this.speedometer.deviation = undefined;
    if (this.tourPointCases) void this.updateRestored();
  }

  /** Tour and points are put in their places in the turn in which the case is built. */
  private async updateRestored(): Promise<void> {
    await service(Time).delay();
    if (this.task) this.update();
  }

  private update(): void {
    if (!this.tourPointCases) return;
    this.updateLastVisitedTourPoint();
    this.countVisited();
    this.markCorrectSequence();
    this.updateBreakDuration();
  }

  private countVisited(): void {
    this.visitedTourPointCasesLength = this.tourPointCases?.filter(({ visited }) => visited).length ?? 0;
  }

  private markCorrectSequence(): void {
    markVisitable(this.tourPointCases ?? [], this.task?.requiredFlexibleOrder);
  }

  /** Of several at the same instant the first in the order of the tour. */
  private updateLastVisitedTourPoint(): void {
    const visits = this.tourPointCases!.filter(({ visited, editTimestamp }) => visited && editTimestamp);
    if (!visits.length) return;
    this.currentTourPointCase = visits.reduce((last, one) => (one.editTimestamp! > last.editTimestamp! ? one : last));
  }

  private updateBreakDuration(): void {
    if (this.breaks) this.breakDuration = this.breaks.reduce((sum, { duration }) => sum + (duration ?? 0), 0);
  }
}

function isAt({ tourPoint }: TourPointCase, checkpointId: number | undefined): boolean {
  return checkpointId !== undefined && tourPoint?.checkpoint?.id === checkpointId;
}
