/*
 * Sends saved form entries as a continuation of their job case. The entries come from the base
 * class, and this class only chooses the broker call.
 */
import { JobCaseBroker } from 'core/module/task/job/JobCaseBroker';
import { JobCaseFormTicketLineSpot } from 'core/module/task/job/JobCaseFormTicketLineSpot';
import { service } from 'core/utils/service';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

/** Entries that were saved, and wait for the server's id of the job case. */
export class JobCaseContinueTicketLineSpot extends JobCaseFormTicketLineSpot {
  constructor(parameters?: Partial<JobCaseContinueTicketLineSpot>, serialized?: boolean) {
    super(SerializerMapping.JobCaseContinueTicketLineSpot);
    this.construct(parameters, serialized);
  }

  protected send(jobCaseId: number | undefined): Promise<RequestTicket> {
    // With a spot given, the broker builds its unique marker from the spot and not from the id.
    return service(JobCaseBroker).continueCase(jobCaseId, undefined, this.data, this);
  }
}
