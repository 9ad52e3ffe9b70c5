import { Injectable } from '@angular/core';
import type { Job } from 'core/module/task/job/Job';
import type { JobCase } from 'core/module/task/job/JobCase';
import type { TaskBucket } from 'core/module/task/TaskBucket';
import type { Tour } from 'core/module/task/tour/Tour';
import { currentZone } from 'core/module/zone/currentZone';
import { jobBucketsOf } from 'core/module/zone/jobBucketsOf';
import type { Zone } from 'core/module/zone/Zone';
import * as _ from 'core/utils/_';
import { service } from 'core/utils/service';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';

interface OpenCase {
  jobCase: JobCase;
  job: { id?: number };
}

/** Keeps the forms that were begun and not finished beside their jobs, wherever these are listed. */
@Injectable({ providedIn: 'root' })
export class JobCaseListManager {
  add(jobCases: JobCase | JobCase[], zone = currentZone()): void {
    for (const jobCase of [jobCases].flat()) {
      for (const bucket of bucketsWith(jobCase.task, zone)) {
        if (_.containsModel(bucket.cases, jobCase)) continue;
        bucket.cases.push(jobCase);
        void service(CURRENT_ZONE).update(bucket);
      }
    }
  }

  /** By its hash: one that was restored is another object. */
  remove(jobCases: JobCase | JobCase[], zone = currentZone()): void {
    for (const jobCase of [jobCases].flat()) {
      for (const bucket of bucketsWith(jobCase.task, zone)) {
        if (!_.containsModel(bucket.cases, jobCase)) continue;
        bucket.cases = _.removeInstance(bucket.cases, jobCase);
        void service(CURRENT_ZONE).update(bucket);
      }
    }
  }

  /** For a site that is being mapped: the server tells only the id of the job. Gives those whose job is gone. */
  addOfZone(cases: readonly OpenCase[], zone: Zone): OpenCase[] {
    const buckets = bucketsOf(zone);
    return cases.filter(({ jobCase, job }) => {
      for (const bucket of buckets) {
        const found = bucket.tasks.find(({ id }) => id === job.id);
        if (!found) continue;
        jobCase.task ??= found as Job;
        bucket.cases.push(jobCase);
      }
      return !jobCase.task;
    });
  }
}

function bucketsWith(job: Job | undefined, zone: Zone | undefined): TaskBucket[] {
  if (!zone || !job) return [];
  return bucketsOf(zone).filter(({ tasks }) => tasks.some(({ id }) => id === job.id));
}

/** Also those of the places that the site's tours lead to. */
function bucketsOf(zone: Zone): TaskBucket[] {
  const tours = (zone.tours?.tasks ?? []) as Tour[];
  const ofTours = tours.flatMap(({ tourpoints }) =>
    tourpoints.flatMap(({ checkpoint }) => [checkpoint?.jobs, (checkpoint?.parent as Zone | undefined)?.jobs]),
  );
  const elsewhere = ofTours.filter((bucket): bucket is TaskBucket => typeof bucket === 'object');
  return [...new Set([...jobBucketsOf(zone), ...elsewhere])];
}
