/*
 * Turns a submitted form into a finish request: the inherited onResolve fills in the field ids,
 * then calls send with the id of the job case.
 */
import { JobCaseBroker } from 'core/module/task/job/JobCaseBroker';
import { JobCaseFormTicketLineSpot } from 'core/module/task/job/JobCaseFormTicketLineSpot';
import { service } from 'core/utils/service';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

/** A form that was submitted, and waits for the server's id of the job case. */
export class JobCaseFinishTicketLineSpot extends JobCaseFormTicketLineSpot {
  constructor(parameters?: Partial<JobCaseFinishTicketLineSpot>, serialized?: boolean) {
    super(SerializerMapping.JobCaseFinishTicketLineSpot);
    this.construct(parameters, serialized);
  }

  protected send(jobCaseId: number | undefined): Promise<RequestTicket> {
    // The name is left undefined here, while JobCaseProxy gives task?.name when the id is known.
    return service(JobCaseBroker).finishCase(jobCaseId, undefined, this.data, this);
  }
}
