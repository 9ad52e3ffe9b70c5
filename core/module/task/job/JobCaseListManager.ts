import { Injectable, inject } from '@angular/core';
import type { Job } from 'core/module/task/job/Job';
import type { JobCase } from 'core/module/task/job/JobCase';
import type { TaskBucket } from 'core/module/task/TaskBucket';
import type { Tour } from 'core/module/task/tour/Tour';
import { jobBucketsOf } from 'core/module/zone/jobBucketsOf';
import type { Zone } from 'core/module/zone/Zone';
import { Log } from 'core/utils/log/Log';

interface OpenCase {
  jobCase: JobCase;
  job: { id?: number };
}

/** Keeps the forms that were begun and not finished beside their jobs, wherever these are listed. */
@Injectable({ providedIn: 'root' })
export class JobCaseListManager {
  private readonly log = inject(Log);

  /** The server tells only the id of the job. */
  addOfZone(cases: readonly OpenCase[], zone: Zone): void {
    const buckets = bucketsOf(zone);
    for (const { jobCase, job } of cases) {
      for (const bucket of buckets) {
        const found = bucket.tasks.find(({ id }) => id === job.id);
        if (!found) continue;
        jobCase.task ??= found as Job;
        bucket.cases.push(jobCase);
      }
      if (!jobCase.task) this.log.error(`No job ${job.id} for its open form ${jobCase.id}`);
    }
  }
}

/** Also those of the places that the site's tours lead to. */
function bucketsOf(zone: Zone): Set<TaskBucket> {
  const tours = (zone.tours?.tasks ?? []) as Tour[];
  const ofTours = tours.flatMap(({ tourpoints }) =>
    tourpoints.flatMap(({ checkpoint }) => [checkpoint?.jobs, (checkpoint?.parent as Zone | undefined)?.jobs]),
  );
  const elsewhere = ofTours.filter((bucket): bucket is TaskBucket => typeof bucket === 'object');
  return new Set([...jobBucketsOf(zone), ...elsewhere]);
}
