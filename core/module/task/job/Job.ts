import type { Form } from 'core/module/task/form/Form';
import { JobCase } from 'core/module/task/job/JobCase';
import { Task } from 'core/module/task/Task';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** Something to be done at a site or a checkpoint: marked as done, or carried out with a form. */
export class Job extends Task {
  form?: Form;
  /** Nobody leaves its checkpoint before it is done. */
  required?: boolean;

  constructor(parameters?: Partial<Job>, serialized?: boolean) {
    super(SerializerMapping.Job);
    this.construct(parameters, serialized);
  }

  override newCase(fields?: Partial<JobCase>): JobCase {
    return new JobCase(fields);
  }
}
