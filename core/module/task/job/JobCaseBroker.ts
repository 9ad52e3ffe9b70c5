import { Injectable } from '@angular/core';
import type { FormBody } from 'core/module/task/form/formBody';
import { CreateJobCaseRM, type CreatedJobCase } from 'core/module/task/job/CreateJobCaseRM';
import type { PreviousJobCase } from 'core/module/task/job/JobRecord';
import { Broker } from 'core/utils/http/Broker';
import type { EntityReply } from 'core/utils/http/ResultResolverService';
import { matter } from 'core/utils/sync/matter';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import type { TicketLineSpot } from 'core/utils/sync/TicketLineSpot';

/** What is sent of a form, and where it was filled in. */
export interface JobCaseBody extends FormBody {
  tourId?: number;
  tourpointId?: number;
  checkpointId?: number;
  zoneId?: number;
}

interface NewJobCase {
  jobId?: number;
  /** Of the job. */
  name?: string;
  /** The server may not take it earlier, in ms since 1970. */
  allowedStart?: number;
  body: JobCaseBody;
  attachLocation?: boolean;
  /** Chosen by the caller, whose next requests wait for this one. */
  $reqId: string;
}

const MATTER = 'job case';
/** How many earlier forms are offered as a template. */
const LISTED = 5;

@Injectable({ providedIn: 'root' })
export class JobCaseBroker extends Broker {
  listFormCases(formId: number | undefined, canceller?: PromiseLike<unknown>): Promise<EntityReply<PreviousJobCase>> {
    const ids = { formId, results: LISTED };
    return this.httpGet('jobcases/result?query=form|=|{formId}&page=1&results={results}', { ids, canceller });
  }

  createPausedCase(jobCase: NewJobCase): Promise<RequestTicket<CreatedJobCase>> {
    return this.create('jobcase/{jobId}/start', 'SYNC_JOB_START', jobCase);
  }

  createFinishedCase(jobCase: NewJobCase): Promise<RequestTicket<CreatedJobCase>> {
    return this.create('jobcase/{jobId}/done', 'SYNC_JOB_DONE', jobCase);
  }

  // The id is missing as long as the request waits for that of the case.

  continueCase(id?: number, name?: string, data?: FormBody, spot?: TicketLineSpot): Promise<RequestTicket> {
    return this.write('jobcase/{jobCaseId}', 'SYNC_JOB_CONTINUE', { id, name, data, spot });
  }

  finishCase(id?: number, name?: string, data?: FormBody, spot?: TicketLineSpot): Promise<RequestTicket> {
    return this.write('jobcase/{jobCaseId}/done', 'SYNC_JOB_FINISH', { id, name, data, spot });
  }

  abortCase(
    jobCaseId?: number,
    details?: string,
    reason?: string,
    notes?: string,
    ticketLineSpot?: TicketLineSpot,
  ): Promise<RequestTicket> {
    return this.httpPut('jobcase/{jobCaseId}/undone', {
      ids: { jobCaseId },
      data: { reason, notes },
      offline: true,
      matter: matter(MATTER, jobCaseId, ticketLineSpot),
      description: { type: 'SYNC_JOB_CANCEL', details },
      attachLocation: false,
      ticketLineSpot,
    });
  }

  private create(
    route: string,
    type: string,
    { jobId, name, allowedStart, body, attachLocation, $reqId }: NewJobCase,
  ): Promise<RequestTicket<CreatedJobCase>> {
    return this.httpPost(route, {
      ids: { jobId },
      data: body,
      offline: true,
      matter: null, // what follows waits for its id
      description: { type, details: name },
      attachLocation,
      responseMapper: new CreateJobCaseRM(),
      $reqId,
      ...(allowedStart !== undefined && { firstTryTimestamp: allowedStart }),
    });
  }

  /** Each holds the whole form, so only the latest is sent: one that failed before would bring old entries back. */
  private write(
    route: string,
    type: string,
    { id, name, data, spot }: { id?: number; name?: string; data?: FormBody; spot?: TicketLineSpot },
  ): Promise<RequestTicket> {
    return this.httpPut(route, {
      ids: { jobCaseId: id },
      data,
      offline: true,
      matter: matter(MATTER, id, spot),
      description: { type, details: name },
      attachLocation: false,
      uniqueMarker: matter(MATTER, spot ? undefined : id, spot),
      ticketLineSpot: spot,
    });
  }
}
