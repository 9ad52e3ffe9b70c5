/*
 * Sends the abort of a job case once the reply to its creation has brought the id. Reason and note
 * are kept as fields until then.
 */
import type { CreatedJobCase } from 'core/module/task/job/CreateJobCaseRM';
import { JobCaseBroker } from 'core/module/task/job/JobCaseBroker';
import { service } from 'core/utils/service';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { TicketLineSpot } from 'core/utils/sync/TicketLineSpot';

/** The end of a job case that waits for the server's id of it. */
export class JobCaseAbortTicketLineSpot extends TicketLineSpot {
  reason?: string;
  note?: string;

  constructor(parameters?: Partial<JobCaseAbortTicketLineSpot>, serialized?: boolean) {
    super(SerializerMapping.JobCaseAbortTicketLineSpot);
    this.construct(parameters, serialized);
  }

  onResolve(created?: CreatedJobCase): Promise<RequestTicket> {
    // The job's name is not kept here, so the request has no details. Passing this spot lets the
    // broker derive the matter from it as well.
    return service(JobCaseBroker).abortCase(created?.id, undefined, this.reason, this.note, this);
  }
}
