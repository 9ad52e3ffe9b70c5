import { TaskBucket } from 'core/module/task/TaskBucket';
import type { Task } from 'core/module/task/Task';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import type { TourPointCase } from 'core/module/task/tour/TourPointCase';

const isFilled = (text: string | undefined) => !!text?.trim();

export function hasDescription(tourPoint: TourPoint | undefined): boolean {
  return isFilled(tourPoint?.description);
}

export function hasDirections(tourPoint: TourPoint | undefined): boolean {
  const { next, previous } = tourPoint?.directions ?? {};
  return isFilled(next) || isFilled(previous);
}

export function jobsAt({ checkpoint }: TourPoint): Task[] {
  return checkpoint?.jobs instanceof TaskBucket ? checkpoint.jobs.tasks : [];
}

/** There is something to be read when its entry is opened. */
export function hasInfo({ scanReplacementImage, tourPoint }: TourPointCase): boolean {
  if (scanReplacementImage) return true;
  return !!tourPoint && (hasDescription(tourPoint) || hasDirections(tourPoint) || !!jobsAt(tourPoint).length);
}
