import { Injectable } from '@angular/core';
import type { ScannableRecord } from 'core/module/scannable/ScannableRecord';
import { CreateTourCaseResponseMapper } from 'core/module/task/tour/CreateTourCaseResponseMapper';
import type { User } from 'core/module/user/User';
import { Broker } from 'core/utils/http/Broker';
import { matter } from 'core/utils/sync/matter';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import type { TicketLineSpot } from 'core/utils/sync/TicketLineSpot';

/** A stop of a walk as the server sends it. */
export interface TourPointCaseRecord {
  id?: number;
  tourPoint: { id: number };
  scannable?: ScannableRecord;
  visited?: boolean;
  /** The time of the visit. */
  created?: string;
}

interface WalkRecord {
  /** Missing when only this phone knows of the walk yet. */
  id?: number;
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
  /** Set by the app when it was begun on this phone: its next steps wait behind those that are still to be sent. */
  requestTicket?: RequestTicket;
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

  /** The server may not take it before `allowedStart`, in ms since 1970. */
  createCase(tourId?: number, zoneId?: number, allowedStart?: number): Promise<RequestTicket> {
    return this.httpPost('tourcases', {
      data: { tourId, zoneId },
      offline: true,
      matter: null, // the steps of a new walk wait for its id
      description: { type: 'START_TOUR' },
      responseMapper: new CreateTourCaseResponseMapper(),
      ...(allowedStart !== undefined && { firstTryTimestamp: allowedStart }),
    });
  }

  // The id is missing as long as the request waits for that of the case.

  pauseCase(tourCaseId: number | undefined, ticketLineSpot?: TicketLineSpot): Promise<RequestTicket> {
    return this.change(tourCaseId, { operation: 'pause' }, 'TOUR_PAUSE', ticketLineSpot);
  }

  resumeCase(tourCaseId: number | undefined, ticketLineSpot?: TicketLineSpot): Promise<RequestTicket> {
    return this.change(tourCaseId, { operation: 'resume' }, 'CONTINUE_TOUR', ticketLineSpot);
  }

  abortCase(
    tourCaseId: number | undefined,
    reason?: string,
    notes?: string,
    ticketLineSpot?: TicketLineSpot,
  ): Promise<RequestTicket> {
    const data = { operation: 'abort', reason: reason || undefined, notes: notes || undefined };
    return this.change(tourCaseId, data, 'ABORT_TOUR', ticketLineSpot);
  }

  private change(
    nTourCaseId: number | undefined,
    data: object,
    type: string,
    ticketLineSpot?: TicketLineSpot,
  ): Promise<RequestTicket> {
    const description = { type };
    return this.httpPut('tourcase/{nTourCaseId}', {
      ids: { nTourCaseId },
      data,
      offline: true,
      matter: matter('walk', nTourCaseId, ticketLineSpot),
      description,
      ticketLineSpot,
    });
  }
}
