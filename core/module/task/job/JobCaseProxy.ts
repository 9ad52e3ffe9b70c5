import { Injectable, inject } from '@angular/core';
import type { FormBody } from 'core/module/task/form/formBody';
import type { JobCase } from 'core/module/task/job/JobCase';
import { JobCaseAbortTicketLineSpot } from 'core/module/task/job/JobCaseAbortTicketLineSpot';
import { JobCaseBroker } from 'core/module/task/job/JobCaseBroker';
import { JobCaseContinueTicketLineSpot } from 'core/module/task/job/JobCaseContinueTicketLineSpot';
import { JobCaseFinishTicketLineSpot } from 'core/module/task/job/JobCaseFinishTicketLineSpot';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

type SentCase = Pick<JobCase, 'id' | 'requestTicket' | 'task' | 'aborted'>;

/**
 * Tells the server what becomes of a job case. Its id of a case that was begun on this phone never comes here: what
 * follows waits in the queue until the first request was answered.
 */
@Injectable({ providedIn: 'root' })
export class JobCaseProxy {
  private readonly broker = inject(JobCaseBroker);

  continueCase({ id, requestTicket: ticket, task }: SentCase, data: FormBody): Promise<RequestTicket> {
    if (id === undefined) return new JobCaseContinueTicketLineSpot({ ticket, data }).onResolve();
    return this.broker.continueCase(id, task?.name, data);
  }

  finishCase({ id, requestTicket: ticket, task }: SentCase, data: FormBody): Promise<RequestTicket> {
    if (id === undefined) return new JobCaseFinishTicketLineSpot({ ticket, data }).onResolve();
    return this.broker.finishCase(id, task?.name, data);
  }

  abortCase({ id, requestTicket: ticket, task, aborted }: SentCase): Promise<RequestTicket> {
    const { reason, notes } = aborted ?? {};
    if (id === undefined) return new JobCaseAbortTicketLineSpot({ ticket, reason, note: notes }).onResolve();
    return this.broker.abortCase(id, task?.name, reason, notes);
  }
}
