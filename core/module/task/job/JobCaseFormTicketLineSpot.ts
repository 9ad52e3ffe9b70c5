/*
 * Completes the form data with field ids from the answer to the first request, then leaves the
 * sending itself to the subclass.
 */
import type { FormBody } from 'core/module/task/form/formBody';
import type { CreatedJobCase } from 'core/module/task/job/CreateJobCaseRM';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { TicketLineSpot } from 'core/utils/sync/TicketLineSpot';

/** Base of the entries of a form that wait for the server's ids of it. */
export abstract class JobCaseFormTicketLineSpot extends TicketLineSpot {
  data?: FormBody;

  onResolve(created?: CreatedJobCase): Promise<RequestTicket> {
    const known = new Map(created?.formCase?.formFieldCases?.map((one) => [one.formfieldId, one.formfieldCaseId]));
    // Matched by formfieldId. A field that has its id keeps it; without an answer the map is
    // empty, and send gets undefined.
    for (const field of this.data?.formFields ?? []) field.formfieldCaseId ??= known.get(field.id!);
    return this.send(created?.id);
  }

  protected abstract send(jobCaseId: number | undefined): Promise<RequestTicket>;
}
