import { Injectable } from '@angular/core';
import type { JobCase } from 'core/module/task/job/JobCase';
import { OpenCase } from 'core/module/zone/OpenCase';

/** The form that is being filled in. */
@Injectable({ providedIn: 'root' })
export class JobCaseSessionStorage extends OpenCase<JobCase> {
  constructor() {
    super('jobcase');
  }
}
