import type { Task } from 'core/module/task/Task';
import type { TaskBucket } from 'core/module/task/TaskBucket';
import { jobBucketsOf } from 'core/module/zone/jobBucketsOf';
import type { Zone } from 'core/module/zone/Zone';

type Choice = (bucket: TaskBucket) => readonly Task[];

/** Of the site's jobs, its tours and its checkpoints' jobs, in this order; each task once. */
export function siteTasks({ jobs, tours, checkpoints }: Zone, choose: Choice): Task[] {
  const buckets = [jobs, tours, ...jobBucketsOf({ checkpoints })].filter((bucket) => !!bucket);
  const byId = new Map<unknown, Task>();
  for (const task of buckets.flatMap(choose)) if (task && !byId.has(task.id)) byId.set(task.id, task);
  return [...byId.values()];
}
