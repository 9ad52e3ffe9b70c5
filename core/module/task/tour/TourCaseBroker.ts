import { Injectable, inject } from '@angular/core';
import type { Place } from 'core/module/scannable/CheckPoint';
import { Http } from 'core/utils/http/Http';
import { resultOf } from 'core/utils/http/resultOf';
import { UrlBuilder } from 'core/utils/http/UrlBuilder';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

interface UnfinishedTourRecord {
  id: number;
  tour_id: number;
  name?: string;
  created?: string;
  zone?: Place;
}

/** How the server numbers a walk that is not over. */
const STARTED = 50;

@Injectable({ providedIn: 'root' })
export class TourCaseBroker {
  private readonly http = inject(Http);
  private readonly urls = inject(UrlBuilder);

  async getUnfinishedCases(userId: number, canceller?: PromiseLike<unknown>): Promise<UnfinishedTourRecord[]> {
    const url = this.urls.get('tourcases?userId={userId}&status={status}', { userId, status: STARTED });
    return resultOf(await this.http.get<UnfinishedTourRecord[]>(url, { canceller }));
  }

  pauseCase(tourCaseId: number): Promise<RequestTicket> {
    return this.change(tourCaseId, { operation: 'pause' }, 'TOUR_PAUSE');
  }

  abortCase(tourCaseId: number, reason?: string, notes?: string): Promise<RequestTicket> {
    const body = { operation: 'abort', ...(reason && { reason }), ...(notes && { notes }) };
    return this.change(tourCaseId, body, 'ABORT_TOUR');
  }

  private change(tourCaseId: number, body: object, type: string): Promise<RequestTicket> {
    return this.http.put(this.urls.get('tourcase/{tourCaseId}', { tourCaseId }), body, {
      offline: true,
      description: { type },
    });
  }
}
