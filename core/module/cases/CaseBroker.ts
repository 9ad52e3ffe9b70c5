import { Injectable } from '@angular/core';
import type { CasePart, CasePartRecords, CaseRecord } from 'core/module/cases/CaseRecord';
import { photoName } from 'core/utils/camera/photoName';
import { Broker } from 'core/utils/http/Broker';
import { Priority } from 'core/utils/Priority';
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

  getPart<P extends CasePart>(
    place: string,
    part: P,
    isAutomated: boolean,
    canceller?: PromiseLike<unknown>,
  ): Promise<CasePartRecords[P] | null> {
    return this.httpGet(`${place}/${part}`, { isAutomated, canceller });
  }

  /** A case can only be closed after its jobs: their steps keep one order. */
  change(place: string, step: CaseStep, name?: string): Promise<RequestTicket> {
    const [matter, jobId] = place.split('/job/');
    const type = jobId ? 'CASE_JOB_STATUS_CHANGE' : 'CASE_STATUS_CHANGE';
    const description = { type, details: name };
    return this.httpPost(`${place}/${step}`, { offline: true, matter, attachLocation: false, description });
  }

  /** A photo, by its path on the phone. */
  uploadImage(place: string, file: string, name?: string): Promise<RequestTicket> {
    return this.httpPost(`${place}/files`, {
      data: { file },
      offline: true,
      matter: null,
      priority: Priority.LOW,
      description: { type: 'CASE_UPLOAD', details: name },
      fileName: photoName(),
      uploadLocale: 'UPLOADING_FILE',
    });
  }
}
