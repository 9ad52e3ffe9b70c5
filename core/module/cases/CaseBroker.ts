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

  changeCase(place: string, step: CaseStep, name?: string): Promise<RequestTicket> {
    const description = { type: 'CASE_STATUS_CHANGE', details: name };
    return this.change(place, step, description);
  }

  changeJob(place: string, step: CaseStep, name?: string): Promise<RequestTicket> {
    const description = { type: 'CASE_JOB_STATUS_CHANGE', details: name };
    return this.change(place, step, description);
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

  /** A case can only be closed after its jobs. */
  private change(
    place: string,
    step: CaseStep,
    description: { type: string; details?: string },
  ): Promise<RequestTicket> {
    const [matter] = place.split('/job/');
    return this.httpPost(`${place}/${step}`, { offline: true, matter, attachLocation: false, description });
  }
}
