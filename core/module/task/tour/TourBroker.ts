/*
 * Puts the management of tours into HTTP calls: a method names a path and passes ids, body and
 * canceller to a helper of `Broker`, whose promise it returns unchanged. The keys in `ids` have to
 * match the placeholders of the path. Nothing is cached or checked here.
 */
import { Injectable } from '@angular/core';
import type { TourRecord } from 'core/module/task/tour/TourRecord';
import { Broker } from 'core/utils/http/Broker';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';

type Canceller = PromiseLike<unknown>;

/** What a supervisor decides about a tour. */
export interface TourData {
  name?: string;
  description?: string;
  /**
   * Spelled as it is sent, because `data` goes into the request without any mapping.
   */
  make_flexible_order_required?: boolean;
  /** All the sites that it belongs to. */
  zoneId: (number | undefined)[];
}

/** Tours as supervisors set them up. */
@Injectable({ providedIn: 'root' })
export class TourBroker extends Broker {
  list(canceller?: Canceller): Promise<TourRecord[]> {
    return this.httpGet('tours', { canceller });
  }

  get(id: number | undefined, canceller?: Canceller): Promise<TourRecord> {
    return this.httpGet('tour/{id}', { ids: { id }, canceller });
  }

  /**
   * The reply is typed with no more than the new id; the whole record takes a call of `get`.
   */
  create(data: TourData, canceller?: Canceller): Promise<HTTPResponse<{ createId: number }>> {
    return this.httpPost('tours', { data, canceller });
  }

  edit(id: number | undefined, data: TourData, canceller?: Canceller): Promise<HTTPResponse<unknown>> {
    return this.httpPut('tour/{id}', { ids: { id }, data, canceller });
  }

  delete(tourId?: number, canceller?: Canceller): Promise<HTTPResponse<unknown>> {
    return this.httpDelete('tour/{tourId}', { ids: { tourId }, canceller });
  }

  /**
   * Both ids are in the path, so the link needs no body.
   */
  addZone(tourId?: number, zoneId?: number, canceller?: Canceller): Promise<HTTPResponse<unknown>> {
    return this.httpPost('tour/{tourId}/zone/{zoneId}', { ids: { tourId, zoneId }, canceller });
  }

  deleteZone(tourId?: number, zoneId?: number, canceller?: Canceller): Promise<HTTPResponse<unknown>> {
    return this.httpDelete('tour/{tourId}/zone/{zoneId}', { ids: { tourId, zoneId }, canceller });
  }
}
