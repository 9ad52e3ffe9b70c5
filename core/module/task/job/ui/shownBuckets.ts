import type { TaskBucket } from 'core/module/task/TaskBucket';

/** The first bucket, those of the others in which something can be done, and a heading wherever another kind begins. */
export function shownBuckets(given: readonly TaskBucket[]): TaskBucket[] {
  for (const bucket of given) bucket.update();
  const hasTasks = ({ available, notAvailable }: TaskBucket) =>
    available.all.length + notAvailable.notStarted.length > 0;
  const [main, ...others] = given;
  const shown = others.filter(hasTasks);
  if (!main || (!shown.length && !hasTasks(main) && !main.cases.length)) return [];

  let isBelowCheckpoints = false;
  for (const { label } of shown) {
    const isCheckpoint = label.type === 'CheckPoint';
    if (isBelowCheckpoints || !label.type) label.divider = undefined;
    else label.divider = isCheckpoint ? 'CHECKPOINT_JOBS' : 'ZONE_JOBS';
    isBelowCheckpoints ||= isCheckpoint;
  }
  return [main, ...shown];
}
