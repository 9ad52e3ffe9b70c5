import { Injectable } from '@angular/core';
import type { ScannableRecord } from 'core/module/scannable/ScannableRecord';
import type { User } from 'core/module/user/User';
import { Broker } from 'core/utils/http/Broker';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

/** A stop of a walk as the server sends it. */
export interface TourPointCaseRecord {
  id: number;
  tourPoint: { id: number };
  scannable?: ScannableRecord;
  visited?: boolean;
  /** The time of the visit. */
  created?: string;
}

interface WalkRecord {
  id: number;
  tour_id: number;
  /** Of the tour. */
  name?: string;
  /** When it began. */
  created?: string;
  tourPointCases?: TourPointCaseRecord[];
}

/** A walk as it comes with its site. */
export interface TourCaseRecord extends WalkRecord {
  user?: Partial<User>;
  /** The last one has no end while the walk is paused. */
  breaks?: { start: string; end?: string | null }[];
}

/** A walk as it is found at the login. */
export interface UnfinishedTourCaseRecord extends WalkRecord {
  zone?: { id: number; name?: string };
}

/** How the server numbers a walk that is not over. */
const STARTED = 50;

@Injectable({ providedIn: 'root' })
export class TourCaseBroker extends Broker {
  getUnfinishedCases(userId: number, canceller?: PromiseLike<unknown>): Promise<UnfinishedTourCaseRecord[]> {
    return this.httpGet('tourcases?userId={userId}&status={status}', { ids: { userId, status: STARTED }, canceller });
  }

  pauseCase(tourCaseId: number): Promise<RequestTicket> {
    return this.change(tourCaseId, { operation: 'pause' }, 'TOUR_PAUSE');
  }

  abortCase(tourCaseId: number, reason?: string, notes?: string): Promise<RequestTicket> {
    return this.change(
      tourCaseId,
      { operation: 'abort', reason: reason || undefined, notes: notes || undefined },
      'ABORT_TOUR',
    );
  }

  private change(tourCaseId: number, data: object, type: string): Promise<RequestTicket> {
    return this.httpPut('tourcase/{tourCaseId}', { ids: { tourCaseId }, data, offline: true, description: { type } });
  }
}
