import type { FormCase } from 'core/module/task/form/FormCase';
import type { Job } from 'core/module/task/job/Job';
import { TaskCase } from 'core/module/task/TaskCase';
import type { Tour } from 'core/module/task/tour/Tour';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** One execution of a job. Without a form it only marks the job as done, or as not done. */
export class JobCase extends TaskCase {
  declare task?: Job;
  formCase?: FormCase;
  /** The entries whose place a template has taken, until the form is left. */
  replaced?: FormCase;
  /** During which it was begun, and at which of its points. */
  tour?: Tour;
  tourPoint?: TourPoint;
  /** Of the request that will create it: tells after a restart whether it is in the queue. */
  requestId?: string;

  constructor(parameters?: Partial<JobCase>, serialized?: boolean) {
    super(SerializerMapping.JobCase);
    this.construct(parameters, serialized);
  }
}
