import { Injectable } from '@angular/core';
import type { CaseRecord } from 'core/module/cases/CaseRecord';
import { Broker } from 'core/utils/http/Broker';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

/** What a user does with a case or a job. */
export type CaseStep = 'start' | 'pause' | 'resume' | 'done';

/** `place` is the route of a case, "case/7", or of one of its jobs, "case/7/job/12". */
@Injectable({ providedIn: 'root' })
export class CaseBroker extends Broker {
  /** Those that the user works on. */
  fetchCases(isAutomated: boolean, canceller?: PromiseLike<unknown>): Promise<CaseRecord[] | null> {
    return this.httpGet('cases?own=true', { isAutomated, canceller });
  }

  /** A case can only be closed after its jobs: their steps keep one order. */
  change(place: string, step: CaseStep, name?: string): Promise<RequestTicket> {
    const [matter, jobId] = place.split('/job/');
    const type = jobId ? 'CASE_JOB_STATUS_CHANGE' : 'CASE_STATUS_CHANGE';
    const description = { type, details: name };
    return this.httpPost(`${place}/${step}`, { offline: true, matter, attachLocation: false, description });
  }
}
