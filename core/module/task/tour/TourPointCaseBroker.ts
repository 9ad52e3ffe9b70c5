/*
 * Sends the visit of a tour point, either plain or with a photo that stands in for the scan. Both
 * requests go out with `offline` set and share the matter of their walk, so what is said of one
 * walk belongs together. `idsOf` fits the ids of the visit to the route.
 */
import { Injectable } from '@angular/core';
import { Broker } from 'core/utils/http/Broker';
import type { SentPosition } from 'core/utils/http/location/sentForm';
import { matter } from 'core/utils/sync/matter';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import type { TicketLineSpot } from 'core/utils/sync/TicketLineSpot';

/** The ids are missing as long as the visit waits for those of its walk. */
interface Visit {
  tourCaseId?: number;
  tourPointCaseId?: number;
  /** Of the tour point. */
  name?: string;
  position?: SentPosition;
  attachLocation?: boolean;
  ticketLineSpot?: TicketLineSpot;
}

const ROUTE = 'tourcase/{nTourCaseId}/tourpointcase/{nTourPointCaseId}';

@Injectable({ providedIn: 'root' })
export class TourPointCaseBroker extends Broker {
  markCaseAsVisited(visit: Visit): Promise<RequestTicket> {
    const { name, position, ticketLineSpot } = visit;
    // A known position goes into the body, and then `attachLocation` stays undefined so that no
    // second location is asked for. Without one the body is empty and the visit's own
    // `attachLocation` decides.
    return this.httpPost(ROUTE, {
      ids: idsOf(visit),
      data: position ? { position } : {},
      offline: true,
      matter: matter('walk', visit.tourCaseId, ticketLineSpot),
      description: { type: 'TRACK_SCAN', details: name },
      attachLocation: position ? undefined : visit.attachLocation,
      ticketLineSpot,
    });
  }

  /** A photo in place of a scan, by its path on the phone. */
  uploadReplacementImage(file: string, visit: Visit): Promise<RequestTicket> {
    const { name, position, attachLocation, ticketLineSpot } = visit;
    return this.httpPost(`${ROUTE}/image`, {
      ids: idsOf(visit),
      data: { file, position },
      offline: true,
      matter: matter('walk', visit.tourCaseId, ticketLineSpot),
      description: { type: 'SCAN_REPLACEMENT', details: name },
      uploadLocale: 'UPLOADING_FILE',
      attachLocation,
      ticketLineSpot,
    });
  }
}

/**
 * The keys have to match the placeholders of `ROUTE`: tourCaseId 7 and tourPointCaseId 12 give
 * `tourcase/7/tourpointcase/12`.
 */
function idsOf({ tourCaseId: nTourCaseId, tourPointCaseId: nTourPointCaseId }: Visit) {
  return { nTourCaseId, nTourPointCaseId };
}
