import type { TaskBucket } from 'core/module/task/TaskBucket';
import type { Zone } from 'core/module/zone/Zone';

/** The jobs of a site and of its checkpoints. */
export function jobBucketsOf({ jobs, checkpoints }: Pick<Zone, 'jobs' | 'checkpoints'>): TaskBucket[] {
  const buckets = [jobs, ...checkpoints.map((checkpoint) => checkpoint.jobs)];
  return buckets.filter((bucket): bucket is TaskBucket => typeof bucket === 'object');
}
