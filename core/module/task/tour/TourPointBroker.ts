/*
 * Turns calls about tour points into HTTP requests. Listing, creating, changing, deleting and
 * reordering take an optional canceller and go out as plain requests. The two marks for a
 * checkpoint go out with `offline` set and resolve with a `RequestTicket` instead, so their
 * callers get a ticket and not the server's reply. Nothing is kept here between calls.
 */
import { Injectable } from '@angular/core';
import type { ScannableRecord } from 'core/module/scannable/ScannableRecord';
import type { TourPointRecord } from 'core/module/task/tour/TourRecord';
import { Broker } from 'core/utils/http/Broker';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { matter } from 'core/utils/sync/matter';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

type Canceller = PromiseLike<unknown>;

/** What a supervisor decides about a tour point. */
export interface TourPointData {
  name?: string;
  description?: string;
  flexibleOrder: boolean;
  /** The replies call `prev` "previous". */
  directions: { next?: string; prev?: string };
}

interface TourPointIds {
  tourId?: number;
  tpId?: number;
}

/** The checkpoint can be reported at its site, too: what is said of it reaches the server in its order. */
interface MarkedPoint extends TourPointIds {
  checkpointId?: number;
}

/**
 * The placeholders are matched by name with the keys of `ids`, so renaming a field of
 * `TourPointIds` means renaming it here too.
 */
const ROUTE = 'tourpoint/{tpId}?tourId={tourId}';

@Injectable({ providedIn: 'root' })
export class TourPointBroker extends Broker {
  list(
    id: number | undefined,
    canceller?: Canceller,
  ): Promise<(TourPointRecord & { scannable?: ScannableRecord | null })[]> {
    return this.httpGet('tourpoints?tourId={id}', { ids: { id }, canceller });
  }

  create(
    data: TourPointData & { tourId?: number; checkpointId?: number },
    canceller?: Canceller,
  ): Promise<HTTPResponse<unknown>> {
    return this.httpPost('tourpoints', { data, canceller });
  }

  edit(ids: TourPointIds, data: TourPointData, canceller?: Canceller): Promise<HTTPResponse<unknown>> {
    return this.httpPut(ROUTE, { ids: { ...ids }, data, canceller });
  }

  delete(ids: TourPointIds, canceller?: Canceller): Promise<HTTPResponse<unknown>> {
    return this.httpDelete(ROUTE, { ids: { ...ids }, canceller });
  }

  /** Takes all points of the tour, in their new order. */
  reorder(
    tourId: number | undefined,
    tourpoints: (number | undefined)[],
    canceller?: Canceller,
  ): Promise<HTTPResponse<unknown>> {
    return this.httpPut('tourpoints/reorder?tourId={tourId}', { ids: { tourId }, data: { tourpoints }, canceller });
  }

  /**
   * `checkpointId` is taken out of the ids because the route has no place for it; it only names
   * the matter. With tourId 3, tpId 5 and checkpointId 9 the request goes to
   * `tourpoint/5?tourId=3` under the matter of checkpoint 9, the same one that
   * `markForReplacement` uses.
   */
  markAsWorking({ checkpointId, ...ids }: MarkedPoint): Promise<RequestTicket> {
    return this.httpPut(ROUTE, {
      ids,
      data: { markedForReplacement: false },
      offline: true,
      matter: matter('checkpoint', checkpointId),
      description: null,
    });
  }

  /**
   * The notes travel twice: in `data` for the server, and as `details` of the description that
   * goes with the request.
   */
  markForReplacement({ checkpointId, ...ids }: MarkedPoint, notes?: string): Promise<RequestTicket> {
    return this.httpPut(ROUTE, {
      ids,
      data: { markedForReplacement: true, notes },
      offline: true,
      matter: matter('checkpoint', checkpointId),
      description: { type: 'CHECKPOINT_REPORTED', details: notes },
    });
  }
}
